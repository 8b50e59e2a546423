#pragma once

#include "Engine/Scene/Template.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"
#include "Game/SoloDrawing/Flow/DrawCompletePayload.h"
#include "Game/SoloDrawing/Result/PictureRoom.h"

namespace quenrel {

class ILocalizationService;
class ILocalizedTextApplier;
class MultiplayerMainPlayerStatsUI;

// The screen around a finished drawing: how it went, what it earned, and the ways on.
class DrawCompleteHUD : public Component {
public:
    FIELDS(_buttons, _room, _leftColumn, _rightColumn, _menuButton, _shareButton, _playerStatsUI, _experienceOrb)

    Event<> MenuButtonClick, ShareButtonClick;

    void Construct(Camera* camera, ILocalizationService* localizationService,
                   ILocalizedTextApplier* localizedTextApplier);
    // The total is that from before this drawing: every orb that arrives adds one.
    void Init(const DrawCompletePayload& drawCompletePayload, int earnedExperience, int totalExperience);
    void SetButtonsInteractable(bool interactable);
    // From how far the camera shows the result: as usual, but farther where a wide drawing would lie below the boxes.
    static float CameraSizeFor(const std::vector<std::shared_ptr<DrawnLine>>& lines, float usualSize, Vec2 screen);

    void OnCreated() override;
    void OnStarted() override;

private:
    void CloseRoom(float drawingWidth);
    Routine SpawnExperienceOrbs(std::vector<std::shared_ptr<DrawnLine>> lines, int earnedExperience);
    void LaunchOrb(Vec3 from);

    Ref<Group> _buttons;
    Ref<PictureRoom> _room;
    Ref<Rectangle> _leftColumn, _rightColumn;
    Ref<Button> _menuButton, _shareButton;
    Ref<MultiplayerMainPlayerStatsUI> _playerStatsUI;
    TemplateRef _experienceOrb;
    Ref<Camera> _mainCamera;
    int _totalExperience = 0;
    ILocalizationService* _localizationService = nullptr;
    ILocalizedTextApplier* _localizedTextApplier = nullptr;
};

}  // namespace quenrel
