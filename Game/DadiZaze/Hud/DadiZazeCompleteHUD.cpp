/*
 * Shows how a battle ended as one word that pops up, stays and shrinks away. Init picks word and
 * colour from the stats, writes the text with the services that Construct was given, and runs the
 * animation; at its end the battle's HUD is told to point to quitting. Close shrinks the whole
 * content and then destroys the node.
 */
#include "Game/DadiZaze/Hud/DadiZazeCompleteHUD.h"

#include "Engine/UI/Motion.h"
#include "Game/DadiZaze/Hud/BattleTexts.h"
#include "Game/DadiZaze/Hud/DadiZazeHUD.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace {

struct Word {
    const char* key;
    const char* fallback;
    Color color;
};

// Hit points are compared before IsWin is looked at, so 0 to 0 is a draw even when IsWin is true.
Word WordFor(const DadiZazeStats& stats) {
    if (stats.MyHp == stats.EnemyHp) return {LocKeys::DadiZaze::ResultDraw, "Draw!", BattleColors::kYellow};
    if (stats.IsWin) return {LocKeys::DadiZaze::ResultVictory, "Victory!", BattleColors::kGreen};
    return {LocKeys::DadiZaze::ResultDefeat, "Defeat!", BattleColors::kRed};
}

}  // namespace

void DadiZazeCompleteHUD::Construct(Camera* camera, ILocalizationService* localizationService,
                                    ILocalizedTextApplier* localizedTextApplier) {
    _localizationService = localizationService;
    _localizedTextApplier = localizedTextApplier;
    if (_canvas) _canvas->worldCamera = camera;
}

void DadiZazeCompleteHUD::Init(const DadiZazeResult& result) {
    if (!_resultText || !_resultContainer) return;
    const Word word = WordFor(result.stats);
    WriteLocalized(_resultText.Get(), _localizedTextApplier, _localizationService, word.key, word.fallback);
    _resultText->SetColor(word.color.WithAlpha(0));
    _resultContainer->SetActive(true);
    // Starts at nothing. Growing, settling, holding and shrinking take 0.5 + 0.3 + 2.5 + 0.4 = 3.7
    // s.
    _resultContainer->SetLocalScale({});
    MakeSequence()
        .Append(ScaleTo(*_resultContainer, 1.5f, 0.5f).Ease(Easing::OutBack))
        .Join(FadeTo(*_resultText, word.color.a, 0.5f))
        .Append(ScaleTo(*_resultContainer, 1, 0.3f).Ease(Easing::InOutSine))
        .AppendInterval(2.5f)
        .Append(ScaleTo(*_resultContainer, 0, 0.4f).Ease(Easing::InBack))
        .Join(FadeTo(*_resultText, 0, 0.4f).Ease(Easing::InBack))
        .OnComplete([hud = result.hud] {
            // A result may come without a HUD.
            if (hud) hud->PointToQuit();
        });
}

void DadiZazeCompleteHUD::Close() {
    // Without content there is nothing to shrink, so the node goes at once.
    if (!_content) return GetNode().Destroy();
    ScaleTo(*_content, 0, 0.25f).Ease(Easing::InBack).OnComplete([this] { GetNode().Destroy(); });
}

}  // namespace quenrel
