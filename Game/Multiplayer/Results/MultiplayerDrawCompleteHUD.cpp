/*
 * Shows a match result on widgets that a template has wired up. Construct comes first, since it
 * stores the camera and the text applier that later calls use, and hides what isn't due yet. After
 * that the state frames the picture, fills the panels and plays the word. Where a widget is
 * checked for null, a template without it loses just that part.
 */
#include "Game/Multiplayer/Results/MultiplayerDrawCompleteHUD.h"

#include "Engine/UI/Motion.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace Keys = LocKeys::Multiplayer;

void MultiplayerDrawCompleteHUD::Construct(Camera* camera, ILocalizationService* loc, ILocalizedTextApplier* applier) {
    _mainCamera = camera;
    _localizedTextApplier = applier;
    if (_playerStatsUI) _playerStatsUI->Construct(loc, applier);
    for (const auto& panel : _opponentStatsUIs) panel->Construct(loc, applier);
    // The tap is passed on as MenuButtonClick, so listeners needn't know the button.
    if (_menuButton) _menuButton->Clicked.Subscribe(this, [this] { MenuButtonClick.Raise(); });
    ResetUI();
}

void MultiplayerDrawCompleteHUD::ResetUI() {
    if (_experienceOrbs) _experienceOrbs->Stop();
    if (_resultContainer) _resultContainer->GetNode().SetActive(false);
    if (_playerStatsUI) _playerStatsUI->GetNode().SetActive(false);
    for (const auto& panel : _opponentStatsUIs) panel->GetNode().SetActive(false);
    ShowBlockingOverlay(false);
    SetMenuInteractable(true);
}

void MultiplayerDrawCompleteHUD::OnStarted() {
    if (_menuButton) PopIn(_menuButton->GetNode(), ResultLayout::kCloseSeconds);
}

void MultiplayerDrawCompleteHUD::FramePicture(const std::vector<Bounds>& strokes, float usualSize) {
    if (_layout) _layout->CloseAround(ResultLayout::PictureOf(strokes, usualSize), _mainCamera.Get(), usualSize);
}

// --- how everybody did --------------------------------------------------------------------------------------------

void MultiplayerDrawCompleteHUD::SetMyStats(float accuracy, int seconds, int lineCount, int totalExpBefore) {
    if (!_playerStatsUI) return;
    _playerStatsUI->SetRaw(accuracy, seconds, lineCount);
    _playerStatsUI->SetTotalExperience(totalExpBefore);
    _playerStatsUI->Show();
}

void MultiplayerDrawCompleteHUD::SetOpponentStats(int slot, const std::string& name, float accuracy, int seconds) {
    // A slot without a panel is ignored: with three panels, -1 and 3 both end here. The signed
    // size keeps the comparison with a negative slot right.
    if (slot < 0 || slot >= std::ssize(_opponentStatsUIs)) return;
    MultiplayerPlayerStatsUI& panel = *_opponentStatsUIs[static_cast<size_t>(slot)];
    // Slots count from 0 but players from 1, so a blank name in slot 0 becomes "Player 1".
    panel.SetName(name, slot + 1);
    panel.SetRaw(accuracy, seconds);
    panel.Show();
}

void MultiplayerDrawCompleteHUD::AnimateExperience(const std::vector<std::shared_ptr<DrawnLine>>& lines, int earnedExp,
                                                   int totalExpBefore) {
    // The orbs fly from the lines to the player's panel, so without either there is nothing to
    // animate.
    if (lines.empty() || !_experienceOrbs || !_playerStatsUI) return;
    // Repeats what SetMyStats does, so the orbs have a visible panel with the old total even if
    // that wasn't called.
    _playerStatsUI->GetNode().SetActive(true);
    _playerStatsUI->SetTotalExperience(totalExpBefore);
    _experienceOrbs->Fly(lines, _mainCamera.Get(), earnedExp, totalExpBefore);
}

// --- the word -----------------------------------------------------------------------------------------------------

void MultiplayerDrawCompleteHUD::ShowResult(MatchResult result) {
    // The outcomes differ only in key, English fallback and colour; the animation is shared.
    const auto show = [this](const char* key, const char* fallback, Color color) {
        _localizedTextApplier->Set(_resultText.Get(), key, fallback);
        PlayResultAnimation(color);
    };
    switch (result) {
        case MatchResult::Victory:
            return show(Keys::ResultVictory, "Victory", _victoryColor);
        case MatchResult::Defeat:
            return show(Keys::ResultDefeat, "Defeat", _defeatColor);
        case MatchResult::Draw:
            return show(Keys::ResultDraw, "Draw", _drawColor);
    }
}

void MultiplayerDrawCompleteHUD::ShowPlace(int place) {
    // The number is wrapped separately so that it keeps its direction inside right-to-left text.
    // Place 2 reads "2 place" in the fallback.
    _localizedTextApplier->SetFormat(_resultText.Get(), Keys::PlaceTemplate, "{place} place",
                                     {{"place", _localizedTextApplier->WrapLtrIfNeeded(std::to_string(place))}});
    PlayResultAnimation(_drawColor);
}

void MultiplayerDrawCompleteHUD::PlayResultAnimation(Color color) {
    if (!_resultText || !_resultContainer) return;
    // A word still playing has to stop first, or two sequences would pull at the same scale and
    // alpha.
    _resultAnimation.Kill();
    _resultText->SetColor(color);
    _resultContainer->alpha = 0;
    Node& word = _resultContainer->GetNode();
    word.SetActive(true);
    word.SetLocalScale({0, 0, 0});
    // Join runs beside the Append before it, so only the Appends and the interval count: 0.5 +
    // 0.28 + 2.8 + 0.45 = 4.03 seconds. The word overshoots to 1.5, settles at 1, holds and
    // shrinks. At the end its node is still active, but at scale and alpha 0.
    _resultAnimation = MakeSequence()
                           .Append(ScaleTo(word, 1.5f, 0.5f).Ease(Easing::OutBack))
                           .Join(FadeTo(*_resultContainer, 1, 0.5f))
                           .Append(ScaleTo(word, 1, 0.28f).Ease(Easing::InOutSine))
                           .AppendInterval(2.8f)
                           .Append(ScaleTo(word, 0, 0.45f).Ease(Easing::InBack))
                           .Join(FadeTo(*_resultContainer, 0, 0.4f).Ease(Easing::InBack))
                           .BoundTo(word);
}

// --- leaving ------------------------------------------------------------------------------------------------------

void MultiplayerDrawCompleteHUD::LetMenuShine(bool shines) {
    Card* card = _menuButton ? _menuButton->GetNode().Get<Card>() : nullptr;
    // `_menuPaint` has a value exactly while the button is dull, so asking for the present state
    // returns here. Without this a second `false` would save the paper colour over the real paint.
    if (!card || shines == !_menuPaint) return;
    if (shines) {
        card->paint = *std::exchange(_menuPaint, std::nullopt);
        PopIn(_menuButton->GetNode());
    } else {
        _menuPaint = std::exchange(card->paint, kPaper);
    }
}

void MultiplayerDrawCompleteHUD::SetMenuInteractable(bool interactable) {
    if (_menuButton) _menuButton->SetInteractable(interactable);
}

void MultiplayerDrawCompleteHUD::ShowBlockingOverlay(bool isShown) {
    if (_blockingOverlay) _blockingOverlay->SetActive(isShown);
    // Hiding leaves the text alone, so the reset in Construct needs no label.
    if (isShown) _localizedTextApplier->Set(_blockingOverlayText.Get(), LocKeys::Common::Loading, "Loading…");
}

}  // namespace quenrel
