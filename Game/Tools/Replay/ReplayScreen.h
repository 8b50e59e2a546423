// What the screens that review drawings have in common: a recording plays as children would see it, with a slider that
// follows and scrubs it, and the player's name stands where it does in a match.
#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/DrawScripts/Brushes/LineTypeSettingsService.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlaybackService.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Multiplayer/Ghosts/RemoteDrawingDisplay.h"
#include "Game/Tools/Frame/PaperFrame.h"
#include "Game/Tools/Quality/UploadedDrawing.h"
#include "Game/Tools/Replay/Showing.h"

namespace quenrel {

class ReplayScreen : public Component {
public:
    static constexpr float kUsualSpeed = 3;
    float speed = kUsualSpeed;  // how much faster than in a match
    // Each may be none.
    Ref<PaperFrame> paper;
    Ref<CameraController> mainCamera;  // moved as in the game
    Ref<InputRouter> inputRouter;
    Ref<Slider> progressSlider;
    Ref<Label> statusText;
    Ref<Node> names;                                 // the player's name as others see it:
    Ref<Label> nameLabel, nameText, playerNameText;  // in a match, on its result, and where a ghost is reported
    FIELDS(speed, paper, mainCamera, inputRouter, progressSlider, statusText, names, nameLabel, nameText,
           playerNameText)

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

protected:
    void StartDisplay(UploadedDrawingRef record);
    void StopDisplay();
    // The replay has come to its end, without a jump.
    virtual void OnAllShown() = 0;
    void SetSliderValueSilently(float value);
    static void SetInteractable(const Ref<Button>& button, bool interactable);

private:
    void OnSliderChanged(float value);
    double SecondsInAll() const;
    void GoTo(double seconds);  // into all showings
    void Show(const Showing& showing, double ghostTime);
    void SetScene(const Showing& showing);
    void ClearScene();
    RemoteDrawingDisplay& MakeDisplay();
    void ShowName(const std::string& name);

    AssetProvider _assetProvider{nullptr};
    LineTypeSettingsService _lineTypeSettingsService{&_assetProvider};
    FinalDrawingAnimationPlaybackService _playback;

    UploadedDrawingRef _record;
    std::vector<UploadedDrawingRef> _others;  // ghosts that have drawn the other parts
    std::vector<Showing> _showings;
    double _seconds = 0;
    bool _isPlaying = false;

    // What is on the paper now.
    const Showing* _shown = nullptr;
    Ref<Node> _scene;
    Ref<RemoteDrawingDisplay> _ghost;
    double _ghostTime = 0;
};

}  // namespace quenrel
