/*
 * Adds to the drawing HUD what a match needs: the players' rows, a status line, and buttons for
 * emoji and a report. The owner calls in to change what is shown, and presses and the end of the
 * countdown go out as events. The status texts are played by _statusAnim, while two flags here
 * decide whether a countdown may begin. _rowsTween holds the one animation that shows or hides the
 * rows, so a new one has to kill the old. Parts of the screen may be missing and are checked
 * before use, and once the HUD is closing, calls for the rows, the status line and the emoji count
 * do nothing.
 */
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"

#include "Engine/UI/Motion.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace {

constexpr Color kLoadingColor{1, 0.92f, 0.35f, 1}, kErrorColor{1, 0, 0, 1};
constexpr Color kReadyColor{127 / 255.0f, 1, 0, 1}, kDrawColor{0, 1, 0, 1};
constexpr float kRowSeconds = 0.3f;

// InBack swells a little before it shrinks to nothing, the reverse of the OutBack with which the
// rows appear.
Tween Shrink(Node& node) { return ScaleTo(node, 0, kRowSeconds).Ease(Easing::InBack); }

}  // namespace

void MultiplayerDrawHUD::OnCreated() {
    DrawHUD::OnCreated();
    // The handler keeps a reference to the event, so only members of this HUD may be passed. It
    // asks for _isClosing at each press, as the buttons can still be hit while they shrink away.
    const auto passOn = [this](const Ref<Button>& button, Event<>& event) {
        if (!button) return;
        button->Clicked.Subscribe(this, [this, &event] {
            if (!_isClosing) event.Raise();
        });
    };
    passOn(_reportButton, OnReportButtonPressed);
    passOn(_emojiButton, EmojiButtonPressed);
    passOn(_noEmojiLeftButton, EmojiButtonPressed);
}

// Without the first service the texts are the English fallbacks, and without the second the number
// of emoji left is written as it is.
void MultiplayerDrawHUD::Init(ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier) {
    Construct(localizationService, localizedTextApplier);
    if (_emojiButton) _emojiButton->SetInteractable(false);
    ConfigureBrushDropdown(false, {}, nullptr);  // no brush to show while the drawing loads
}

// The rows are among the tools, and leave with them.
void MultiplayerDrawHUD::OnClosing(Tween& leave) {
    _rowsTween.Kill();
    // This kills a running countdown without completing it, so OnCountdownComplete isn't raised
    // and no match begins on a screen that is leaving.
    if (_statusAnim) _statusAnim->Hide(true);
    // Joined to `leave`, these two shrink along with the rest of the HUD.
    for (const Ref<Button>& button : {_reportButton, _emojiButton}) {
        if (button) leave.Join(Shrink(button->GetNode()));
    }
}

// --- the status line ----------------------------------------------------------------------------------------------

std::string MultiplayerDrawHUD::Text(const char* key, const char* fallback) const {
    return _localizationService ? _localizationService->Get(key, fallback) : fallback;
}

void MultiplayerDrawHUD::StartLoadingAnimation() {
    if (_isClosing) return;
    // PlayLoading kills a running countdown, whose callback then no longer resets the flag. Left
    // set, it would make StartCountdown return at once from then on.
    _isCountdownRunning = _isLoadingFailed = false;
    if (_statusAnim) _statusAnim->PlayLoading(Text(LocKeys::Multiplayer::Loading, "Loading..."), kLoadingColor);
}

void MultiplayerDrawHUD::StopStatusAnimation() {
    if (_isClosing) return;
    _isCountdownRunning = _isLoadingFailed = false;
    if (!_statusAnim) return;
    // The node stays active at scale 0, and the label is emptied below so that nothing old is left
    // in it.
    _statusAnim->Hide(false);
    _statusAnim->SetTextRaw("", kWhite);
}

void MultiplayerDrawHUD::ShowLoadingError() {
    if (_isClosing) return;
    _isCountdownRunning = false;
    // Makes StartCountdown do nothing until StartLoadingAnimation or StopStatusAnimation clears
    // it.
    _isLoadingFailed = true;
    if (_statusAnim) _statusAnim->PlayError(Text(LocKeys::Multiplayer::LoadFailed, "Connection issue"), kErrorColor);
}

void MultiplayerDrawHUD::StartCountdown() {
    if (_isClosing || _isCountdownRunning || _isLoadingFailed) return;
    SetToolsInteractable(false);
    // Without a status line there is nothing to wait for, so the match begins at once, with the
    // tools switched off as they are in the other case.
    if (!_statusAnim) return OnCountdownComplete.Raise();
    _isCountdownRunning = true;
    _statusAnim->PlayCountdownReadyDraw(Text(LocKeys::Multiplayer::CountdownReady, "Ready?"), kReadyColor,
                                        Text(LocKeys::Multiplayer::CountdownDraw, "Draw!"), kDrawColor, [this] {
                                            // Cleared before the event, so that a handler may
                                            // already start the next countdown.
                                            _isCountdownRunning = false;
                                            OnCountdownComplete.Raise();
                                        });
}

// --- the players --------------------------------------------------------------------------------------------------

OpponentProgressWidget* MultiplayerDrawHUD::Opponent(int index) const {
    if (_isClosing || index < 0 || index >= std::ssize(_opponentWidgets)) return nullptr;
    return _opponentWidgets[index].Get();
}

std::vector<Node*> MultiplayerDrawHUD::ShownRows() const {
    std::vector<Node*> rows;
    if (_localProgressBar) rows.push_back(&_localProgressBar->GetNode());
    for (const Ref<OpponentProgressWidget>& widget : _opponentWidgets) {
        if (widget) rows.push_back(&widget->GetNode());
    }
    // Asks for the row's own switch, so a row counts as shown even while something above it is
    // switched off.
    std::erase_if(rows, [](const Node* row) { return !row->IsSelfActive(); });
    return rows;
}

void MultiplayerDrawHUD::ShowProgressBars(int opponentCount) {
    if (_isClosing) return;
    if (_localProgressBar) _localProgressBar->GetNode().SetActive(true);
    // Goes by the slots and not by the count: with three slots and two opponents, 0 and 1 are
    // switched on and 2 off, and a count above three shows three. Switching a row on also gives it
    // back its colours.
    for (int i = 0; i < std::ssize(_opponentWidgets); ++i) {
        if (OpponentProgressWidget* widget = Opponent(i)) widget->SetActive(i < opponentCount);
    }
    if (_reportButton) _reportButton->GetNode().SetActive(true);

    // The rows may still be on their way out. Unless that animation is killed, its end would
    // switch off the rows that are being shown now.
    _rowsTween.Kill();
    _rowsTween = MakeSequence().BoundTo(GetNode());
    // Works only after the switching above, because ShownRows leaves out what is inactive.
    for (Node* row : ShownRows()) {
        row->SetLocalScale({0, 0, 0});
        _rowsTween.Join(ScaleTo(*row, 1, kRowSeconds).Ease(Easing::OutBack));
    }
}

void MultiplayerDrawHUD::HideProgressBars() {
    if (_isClosing) return;
    _rowsTween.Kill();
    _rowsTween = MakeSequence().BoundTo(GetNode());
    for (Node* row : ShownRows()) _rowsTween.Join(Shrink(*row));
    // The rows stay active until they have shrunk, and are looked up anew at that point.
    // ShowProgressBars kills this animation, and with it this step.
    _rowsTween.OnComplete([this] {
        for (Node* row : ShownRows()) row->SetActive(false);
    });
}

void MultiplayerDrawHUD::SetLocalPlayerName(const std::string& name) {
    if (_localPlayerNameLabel && !_isClosing) _localPlayerNameLabel->SetText(name);
}

void MultiplayerDrawHUD::SetOpponentName(int index, const std::string& name) {
    if (OpponentProgressWidget* widget = Opponent(index)) widget->SetName(name);
}

void MultiplayerDrawHUD::UpdateOpponentProgress(int index, float progress) {
    OpponentProgressWidget* widget = Opponent(index);
    if (widget && widget->GetNode().IsActive()) widget->SetProgress(progress);
}

void MultiplayerDrawHUD::MarkOpponentDisconnected(int index) {
    if (OpponentProgressWidget* widget = Opponent(index)) widget->MarkDisconnected();
}

void MultiplayerDrawHUD::MarkOpponentConnected(int index) {
    if (OpponentProgressWidget* widget = Opponent(index)) widget->MarkConnected();
}

void MultiplayerDrawHUD::UpdateDrawingProgress(float progress) {
    if (_isClosing) return;
    DrawHUD::UpdateDrawingProgress(progress);
    if (!_localProgressBar) return;
    // Updates can come faster than the bar slides, and two animations would pull it to different
    // values.
    KillTweens(_localProgressBar.Get());
    ValueTo(*_localProgressBar, progress, kRowSeconds);
}

// --- what may be touched ------------------------------------------------------------------------------------------

void MultiplayerDrawHUD::SetDrawingControlsInteractable(bool interactable) {
    if (_nextButton) _nextButton->SetInteractable(interactable);
    // A finger may be holding the button right now; the hold is dropped, so that it can't go
    // through on a button that is switched off.
    if (_nextButton && !interactable) _nextButton->CancelHold();
    if (_backButton) _backButton->SetInteractable(interactable);
    if (_lineWidthBar) _lineWidthBar->SetInteractable(interactable);
    if (_brushPreviewButton) _brushPreviewButton->SetInteractable(interactable);
}

void MultiplayerDrawHUD::SetColorPickerInteractable(bool interactable) {
    if (_openColorPickerButton) _openColorPickerButton->SetInteractable(interactable);
}

void MultiplayerDrawHUD::SetEyedropperInteractable(bool interactable) {
    if (!_eyedropperDragHandle) return;
    _eyedropperDragHandle->SetEnabled(interactable);
    // It is no button, but one that is switched off makes it look like its neighbours.
    Button& veil = _eyedropperDragHandle->GetNode().GetOrAdd<Button>();
    // Also called when switching on: it gives the handle its normal look back before the button is
    // removed below. While the handle is off the button stays, and GetOrAdd finds the same one if
    // it is switched off again.
    veil.SetInteractable(interactable);
    if (interactable) veil.Destroy();
}

void MultiplayerDrawHUD::SetToolsInteractable(bool interactable) {
    SetDrawingControlsInteractable(interactable);
    SetColorPickerInteractable(interactable);
    SetEyedropperInteractable(interactable);
}

// Not among the tools, so the menu stays as it was during the countdown.
void MultiplayerDrawHUD::SetMenuInteractable(bool interactable) {
    if (_menuButton) _menuButton->SetInteractable(interactable);
}

void MultiplayerDrawHUD::SetEmojiRemaining(int remaining, int /*max*/) {
    if (_isClosing) return;
    if (_emojiRemainingLabel) {
        // Less than none is shown as 0.
        const std::string number = std::to_string(std::max(remaining, 0));
        _emojiRemainingLabel->SetText(_localizedTextApplier ? _localizedTextApplier->WrapLtrIfNeeded(number) : number);
        _emojiRemainingLabel->GetNode().SetActive(true);
    }
    if (_emojiButton) _emojiButton->SetInteractable(remaining > 0);
    // Exactly one of the two takes presses: with 1 left it is the emoji button, with 0 the one
    // over it, which raises the same event.
    if (_noEmojiLeftButton) _noEmojiLeftButton->GetNode().SetActive(remaining <= 0);
}

}  // namespace quenrel
