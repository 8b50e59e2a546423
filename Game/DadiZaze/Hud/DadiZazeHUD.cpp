/*
 * Shows names, hit points and the clock of a running battle, and plays the motion around them. The
 * pieces are scaled to nothing on creation and grow in on start; from then on the caller pushes in
 * new values, and a hit point change replaces the tweens of the one before. In a mirrored layout
 * OnCreated swaps the plate references, so Construct has to come after it or the names land on the
 * wrong plates. Close sets a flag that turns later updates into no-ops while the panel shrinks.
 */
#include "Game/DadiZaze/Hud/DadiZazeHUD.h"

#include <fmt/format.h>

#include "Engine/UI/Motion.h"
#include "Game/Achievement/Player/IProfileService.h"

namespace quenrel {

namespace {

constexpr float kIntroSeconds = 0.5f, kBarSeconds = 0.25f, kCloseSeconds = 0.3f;
constexpr float kCalmSeconds = 45;  // with less left, the clock begins to turn red
constexpr float kAccuracyPopSeconds = 0.3f, kAccuracyRiseSeconds = 1.2f, kAccuracyRise = 200;
constexpr float kHitNumberScale = 1.5f;

}  // namespace

void DadiZazeHUD::OnCreated() {
    if (Rectangle::IsMirrored()) KeepPlatesOverTheirOwners();
    for (Node* piece : Pieces()) piece->SetLocalScale({});
    if (_quitButton) _quitButton->Clicked.Subscribe(this, [this] { QuitButtonClick.Raise(); });
}

void DadiZazeHUD::OnStarted() {
    for (Node* piece : Pieces()) ScaleTo(*piece, 1, kIntroSeconds).Ease(Easing::OutBack);
}

// Parts that the template leaves unset are skipped, so each caller can loop without null checks.
std::vector<Node*> DadiZazeHUD::Pieces() const {
    std::vector<Node*> pieces;
    for (const Component* piece : std::initializer_list<const Component*>{_myHpBar.Get(), _enemyHpBar.Get(),
                                                                          _timerText.Get(), _quitButton.Get()}) {
        if (piece) pieces.push_back(&piece->GetNode());
    }
    return pieces;
}

// The player stands at the left in every language, so where the layout is mirrored the plates change roles.
void DadiZazeHUD::KeepPlatesOverTheirOwners() {
    std::swap(_myHpBar, _enemyHpBar);
    std::swap(_myHpFill, _enemyHpFill);
    std::swap(_myHpText, _enemyHpText);
    std::swap(_playerNameText, _enemyNameText);
    // After the swap each role sits on the other plate. Exchanging the paints as well lets the
    // player's bar keep the look it was given.
    Card* mine = _myHpBar ? _myHpBar->GetNode().Get<Card>() : nullptr;
    Card* theirs = _enemyHpBar ? _enemyHpBar->GetNode().Get<Card>() : nullptr;
    if (mine && theirs) std::swap(mine->paint, theirs->paint);
}

void DadiZazeHUD::Construct(IProfileService* profileService, INicknameService* nicknameService) {
    const std::string name = profileService ? profileService->Data().DisplayName : "";
    // A missing profile service and an empty display name both end up as "You".
    if (_playerNameText) _playerNameText->SetText(name.empty() ? "You" : name);
    if (_enemyNameText) {
        _enemyNameText->SetText(nicknameService ? nicknameService->GenerateOpponentNickname() : "Opponent");
    }
}

void DadiZazeHUD::UpdateHp(int myHp, int enemyHp, int hpMax) {
    if (_closing) return;
    ShowHp(_myHpBar.Get(), _myHpFill.Get(), _myHpText.Get(), myHp, hpMax);
    ShowHp(_enemyHpBar.Get(), _enemyHpFill.Get(), _enemyHpText.Get(), enemyHp, hpMax);
}

void DadiZazeHUD::ShowHp(Slider* bar, Graphic* fill, Label* text, int hp, int hpMax) const {
    // The maximum is raised to at least 1 so that nothing divides by zero. 250 of 1000 gives 0.25:
    // a quarter-full bar, a quarter of the way from red to the healthy colour.
    const float share = std::clamp(static_cast<float>(hp) / static_cast<float>(std::max(hpMax, 1)), 0.0f, 1.0f);
    // The number pops only when it changes, so repeated updates with the same value leave it at
    // rest.
    if (const std::string number = std::to_string(hp); text && text->GetText() != number) {
        text->SetText(number);
        KillTweens(&text->GetNode());
        text->GetNode().SetLocalScale({kHitNumberScale, kHitNumberScale, 1});
        ScaleTo(text->GetNode(), 1, kBarSeconds);
    }
    if (bar) {
        KillTweens(bar);
        ValueTo(*bar, share, kBarSeconds);
    }
    if (fill) {
        KillTweens(fill);
        ColorTo(*fill, Lerp(BattleColors::kRed, _healthyColor, share), kBarSeconds);
    }
}

void DadiZazeHUD::UpdateTimer(float timeLeft) {
    if (_closing || !_timerText) return;
    // The colour steps with the digits, so that the clock is painted ten times a second and not in every frame.
    const float shown = timeLeft > 0 ? std::round(timeLeft * 10) / 10 : 0;
    _timerText->SetText(fmt::format("{:.1f}", shown));
    // With 30 s left, 1 - 30 / 45 is about 0.33, a third of the way to red. At 45 s or more the
    // clamp keeps the healthy colour.
    _timerText->SetColor(Lerp(_healthyColor, BattleColors::kRed, std::clamp(1 - shown / kCalmSeconds, 0.0f, 1.0f)));
}

void DadiZazeHUD::ShowAccuracy(float accuracy01) {
    if (_closing || !_accuracyTextPrefab || !_content || !_accuracyTextPrefab->Has<Label>()) return;
    // Each call gets its own label, so quick hits overlap instead of cutting each other off. One
    // lives 0.3 + 1.2 = 1.5 s and then destroys itself.
    Label& text = *_accuracyTextPrefab->Instantiate<Label>(_content.Get());
    Node& node = text.GetNode();
    text.SetText(fmt::format("{}%", RoundHalfAwayFromZero(accuracy01 * 100)));
    text.SetColor(text.GetColor().WithAlpha(0));
    node.SetLocalScale({});
    MakeSequence()
        .Append(ScaleTo(node, 1, kAccuracyPopSeconds).Ease(Easing::OutBack))
        .Join(FadeTo(text, 1, kAccuracyPopSeconds))
        .Append(MoveYTo(*Rectangle::Of(node), kAccuracyRise, kAccuracyRiseSeconds).Ease(Easing::OutQuad))
        .Join(FadeTo(text, 0, kAccuracyRiseSeconds).Ease(Easing::InQuart))  // clear for most of its way
        .BoundTo(node)
        .OnComplete([&node] { node.Destroy(); });
}

void DadiZazeHUD::PointToQuit() {
    if (_closing || !_quitButton) return;
    Node& button = _quitButton->GetNode();
    if (Card* card = button.Get<Card>()) card->paint = _onwardColor;
    // The intro or an earlier pulse may still drive this scale, so it ends before the new pulse
    // starts. That one loops until Close kills it.
    KillTweens(&button, true);
    ScaleTo(button, 1.18f, 0.6f).Ease(Easing::InOutSine).Loops(-1, LoopMode::Yoyo);
}

void DadiZazeHUD::Close() {
    // A second call, perhaps from an impatient click, must not start another shrink.
    if (std::exchange(_closing, true)) return;
    if (!_content) return GetNode().Destroy();
    for (Node* piece : Pieces()) KillTweens(piece);
    ScaleTo(*_content, 0, kCloseSeconds).Ease(Easing::InBack).OnComplete([this] { GetNode().Destroy(); });
}

}  // namespace quenrel
