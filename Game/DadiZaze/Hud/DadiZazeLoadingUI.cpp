/*
 * Steps one label through the words before a battle: loading, then an error or a two-word
 * countdown. Say sets text and colour, and the scale and shake helpers move the container, each
 * killing its running tween first so that two never drive it at once. A failed load is remembered
 * until loading starts again, and a countdown asked for meanwhile raises OnLoadFailed instead.
 * Once _closing is set it stays set, and the public calls that change the word do nothing.
 */
#include "Game/DadiZaze/Hud/DadiZazeLoadingUI.h"

#include "Engine/Tween/Tween.h"
#include "Game/DadiZaze/Hud/BattleColors.h"
#include "Game/DadiZaze/Hud/BattleTexts.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace {

constexpr float kErrorSeconds = 2;
constexpr float kWordScale = 1.2f, kWordGrowSeconds = 0.6f, kWordSeconds = 0.5f;

}  // namespace

void DadiZazeLoadingUI::Construct(ILocalizationService* localizationService,
                                  ILocalizedTextApplier* localizedTextApplier) {
    _localizationService = localizationService;
    _localizedTextApplier = localizedTextApplier;
}

void DadiZazeLoadingUI::StartLoadingAnimation() {
    if (_closing) return;
    _isLoadingFailed = false;
    // Stops a countdown or a delayed hide left from the previous attempt, which would otherwise
    // shrink the new word.
    StopAllRoutines();
    Say(LocKeys::DadiZaze::Loading, "Loading…", BattleColors::kYellow);
    ScaleIn(1, _scaleInTime);
}

void DadiZazeLoadingUI::ShowLoadingError() {
    if (_closing) return;
    _isLoadingFailed = true;
    StopAllRoutines();
    Say(LocKeys::DadiZaze::FailedToLoad, "Failed to load!", BattleColors::kRed);
    // Without a server the error comes before the word has grown.
    if (_statusContainer) _statusContainer->SetLocalScale({1, 1, 1});
    // This also kills the grow tween, which would otherwise overwrite the full scale just set.
    Shake();
    StartRoutine(HideAfterDelay());
}

void DadiZazeLoadingUI::StartCountdown() {
    if (_closing) return;
    if (_isLoadingFailed) return OnLoadFailed.Raise();
    StopRoutine(_countdownCo);
    _countdownCo = StartRoutine(Countdown());
}

void DadiZazeLoadingUI::Hide() {
    if (!std::exchange(_closing, true)) GetNode().Destroy();
}

void DadiZazeLoadingUI::SetText(const std::string& text) {
    if (_closing || !_statusText) return;
    _localizedTextApplier ? _localizedTextApplier->SetRaw(_statusText.Get(), text) : _statusText->SetText(text);
}

void DadiZazeLoadingUI::OnDisabled() {
    _closing = true;
    StopAllRoutines();
    if (_statusContainer) KillTweens(_statusContainer.Get());
}

// With the default times this takes about 0.3 + 1.0 + 1.0 = 2.3 s, each word being 0.5 + 0.2 +
// 0.3.
Routine DadiZazeLoadingUI::Countdown() {
    if (_statusText) _statusText->SetColor(BattleColors::kBrightGreen);
    co_await ScaleOut();
    co_await ShowWord(LocKeys::DadiZaze::CountdownReady, "Ready?");
    co_await ShowWord(LocKeys::DadiZaze::CountdownDraw, "Draw!");
    if (_statusContainer) _statusContainer->SetActive(false);
    // Raised last, since a listener may well hide this screen.
    OnCountdownComplete.Raise();
}

Routine DadiZazeLoadingUI::ShowWord(const char* key, const char* fallback) {
    Say(key, fallback, BattleColors::kBrightGreen);
    ScaleIn(kWordScale, kWordGrowSeconds);
    // Shorter than the 0.6 s of growth, so the shake cuts in before the word has settled.
    co_await Seconds{kWordSeconds};
    Shake();
    co_await Seconds{0.5f * _shakeTime};
    co_await ScaleOut();
}

// Only the word goes; the component and the failure flag stay.
Routine DadiZazeLoadingUI::HideAfterDelay() {
    co_await Seconds{kErrorSeconds};
    co_await ScaleOut();
}

void DadiZazeLoadingUI::Say(const char* key, const char* fallback, Color color) {
    WriteLocalized(_statusText.Get(), _localizedTextApplier, _localizationService, key, fallback);
    if (_statusText) _statusText->SetColor(color);
}

void DadiZazeLoadingUI::ScaleIn(float scale, float seconds) {
    if (!_statusContainer) return;
    KillTweens(_statusContainer.Get());
    _statusContainer->SetLocalScale({});
    // The countdown leaves the container inactive, so a later word has to switch it on again.
    _statusContainer->SetActive(true);
    ScaleTo(*_statusContainer, scale, seconds).Ease(Easing::OutBack);
}

// What comes next needn't wait for the very end.
Routine DadiZazeLoadingUI::ScaleOut() {
    if (_statusContainer) {
        KillTweens(_statusContainer.Get());
        ScaleTo(*_statusContainer, 0, _scaleOutTime).Ease(Easing::InBack);
    }
    // With the default 0.4 s this waits 0.3 s. It waits without a container too, which keeps the
    // countdown's timing.
    co_await Seconds{0.75f * _scaleOutTime};
}

void DadiZazeLoadingUI::Shake() {
    if (!_statusContainer) return;
    KillTweens(_statusContainer.Get());
    ShakePosition(*_statusContainer, _shakeTime, {_shakeStrength, _shakeStrength, 0});
}

}  // namespace quenrel
