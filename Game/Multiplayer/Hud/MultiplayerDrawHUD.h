#pragma once

#include <string>
#include <vector>

#include "Game/Multiplayer/Hud/OpponentProgressWidget.h"
#include "Game/Multiplayer/Hud/StatusTextAnimator.h"
#include "Game/SoloDrawing/Controls/DrawHUD.h"

namespace quenrel {

// The screen of a match, against ghosts or live: the tools, which DrawingControls drives as ever, and beside them the
// players' rows, the status line, and the buttons for emoji and for a report. Lock leaves those two buttons alone.
class MultiplayerDrawHUD : public DrawHUD {
public:
    FIELDS_OF_BASE(DrawHUD, _reportButton, _localPlayerNameLabel, _localProgressBar, _opponentWidgets, _emojiButton,
                   _noEmojiLeftButton, _emojiRemainingLabel, _statusAnim)

    Event<> OnReportButtonPressed;
    Event<> OnCountdownComplete;
    Event<> EmojiButtonPressed;  // also when none is left, so that the player can be told why nothing opens

    // The emoji button is off until SetEmojiRemaining. Either service may be missing.
    void Init(ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier);

    void StartLoadingAnimation();
    void StopStatusAnimation();
    void ShowLoadingError();  // no countdown starts after it, until one of the two above is called
    // "Ready?", "Draw!". Switches off the drawing controls, colour picker and eyedropper; the owner switches them on.
    void StartCountdown();

    void ShowProgressBars(int opponentCount);  // the player's row, as many others, and the report button
    void HideProgressBars();
    void SetLocalPlayerName(const std::string& name);
    // By slot, from 0. One that the screen doesn't have is ignored.
    void SetOpponentName(int index, const std::string& name);
    void UpdateOpponentProgress(int index, float progress);  // only while its row is shown
    void MarkOpponentDisconnected(int index);
    void MarkOpponentConnected(int index);
    void UpdateDrawingProgress(float progress) override;

    void SetDrawingControlsInteractable(bool interactable);  // next, back, the width and the brush
    void SetColorPickerInteractable(bool interactable);
    void SetEyedropperInteractable(bool interactable);
    void SetToolsInteractable(bool interactable);  // the three above
    void SetMenuInteractable(bool interactable);
    void SetEmojiRemaining(int remaining, int max);

    void OnCreated() override;

private:
    void OnClosing(Tween& leave) override;
    std::string Text(const char* key, const char* fallback) const;
    OpponentProgressWidget* Opponent(int index) const;
    std::vector<Node*> ShownRows() const;

    Ref<Button> _reportButton, _emojiButton;
    Ref<Button> _noEmojiLeftButton;  // unseen, over the emoji button once that is spent
    Ref<Label> _localPlayerNameLabel, _emojiRemainingLabel;
    Ref<Slider> _localProgressBar;  // its node is the player's whole row
    std::vector<Ref<OpponentProgressWidget>> _opponentWidgets;
    Ref<StatusTextAnimator> _statusAnim;

    Tween _rowsTween;  // they come or go
    bool _isCountdownRunning = false, _isLoadingFailed = false;
};

}  // namespace quenrel
