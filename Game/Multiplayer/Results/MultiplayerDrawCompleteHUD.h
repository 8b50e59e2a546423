#pragma once

#include <optional>

#include "Engine/Tween/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"
#include "Game/Multiplayer/Results/MatchResult.h"
#include "Game/Multiplayer/Results/MultiplayerPlayerStatsUI.h"
#include "Game/SoloDrawing/Result/ExperienceOrbs.h"
#include "Game/SoloDrawing/Result/MultiplayerMainPlayerStatsUI.h"
#include "Game/SoloDrawing/Result/ResultLayout.h"

namespace quenrel {

// The screen around the picture of a match, with ghosts or live: the player's stats on the left, a panel for each
// opponent on the right, and a word for how it ended. It shows what it is told; who has won is for the state to say.
class MultiplayerDrawCompleteHUD : public Component {
public:
    FIELDS(_layout, _menuButton, _blockingOverlay, _blockingOverlayText, _playerStatsUI, _opponentStatsUIs, _resultText,
           _resultContainer, _victoryColor, _defeatColor, _drawColor, _experienceOrbs)

    Event<> MenuButtonClick;

    // Before all else. Nothing shows but the menu button.
    void Construct(Camera* camera, ILocalizationService* loc, ILocalizedTextApplier* applier);
    // The room closes around these strokes, everybody's, and the camera backs away until all are seen between the
    // panels. `usualSize` is the camera's at the beginning of the match. Again, when it
    // turns out to be another picture.
    void FramePicture(const std::vector<Bounds>& strokes, float usualSize);

    void SetMyStats(float accuracy, int seconds, int lineCount, int totalExpBefore);
    void SetOpponentStats(int slot, const std::string& name, float accuracy, int seconds);  // slots 0 to 2
    void AnimateExperience(const std::vector<std::shared_ptr<DrawnLine>>& lines, int earnedExp, int totalExpBefore);
    // The word comes, stays for three seconds and goes.
    void ShowResult(MatchResult result);
    void ShowPlace(int place);

    // While there is something to wait for, the menu button is there, but doesn't call for a tap.
    void LetMenuShine(bool shines);
    void SetMenuInteractable(bool interactable);
    void ShowBlockingOverlay(bool isShown);

    void OnStarted() override;

private:
    void ResetUI();
    void PlayResultAnimation(Color color);

    Ref<ResultLayout> _layout;
    Ref<Button> _menuButton;
    Ref<Node> _blockingOverlay;
    Ref<Label> _blockingOverlayText;
    Ref<MultiplayerMainPlayerStatsUI> _playerStatsUI;
    std::vector<Ref<MultiplayerPlayerStatsUI>> _opponentStatsUIs;
    Ref<Label> _resultText;
    Ref<Group> _resultContainer;
    Color _victoryColor{0.2f, 0.85f, 0.3f, 1}, _defeatColor{1, 0.25f, 0.25f, 1}, _drawColor{1, 0.9f, 0.3f, 1};
    Ref<ExperienceOrbs> _experienceOrbs;

    ILocalizedTextApplier* _localizedTextApplier = nullptr;
    Ref<Camera> _mainCamera;
    std::optional<Color> _menuPaint;  // while the button doesn't shine
    Tween _resultAnimation;
};

}  // namespace quenrel
