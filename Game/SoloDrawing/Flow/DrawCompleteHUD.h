#pragma once

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"
#include "Game/SoloDrawing/Flow/DrawCompletePayload.h"
#include "Game/SoloDrawing/Result/ExperienceOrbs.h"
#include "Game/SoloDrawing/Result/ResultLayout.h"

namespace quenrel {

class ILocalizationService;
class ILocalizedTextApplier;
class MultiplayerMainPlayerStatsUI;

// The screen around a finished drawing: how it went, what it earned, and the ways on.
class DrawCompleteHUD : public Component {
public:
    FIELDS(_buttons, _layout, _menuButton, _shareButton, _playerStatsUI, _experienceOrbs)

    Event<> MenuButtonClick, ShareButtonClick;

    void Construct(Camera* camera, ILocalizationService* localizationService,
                   ILocalizedTextApplier* localizedTextApplier);
    // The total is that from before this drawing: every orb that arrives adds one.
    void Init(const DrawCompletePayload& drawing, int earnedExperience, int totalExperience);
    void SetButtonsInteractable(bool interactable);

    void OnCreated() override;
    void OnStarted() override;

private:
    Ref<Group> _buttons;
    Ref<ResultLayout> _layout;
    Ref<Button> _menuButton, _shareButton;
    Ref<MultiplayerMainPlayerStatsUI> _playerStatsUI;
    Ref<ExperienceOrbs> _experienceOrbs;
    Ref<Camera> _mainCamera;
};

}  // namespace quenrel
