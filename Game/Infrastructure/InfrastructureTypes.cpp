#include "Game/Infrastructure/InfrastructureTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Infrastructure/BackButton.h"
#include "Game/Infrastructure/ConfirmDialogView.h"
#include "Game/Infrastructure/CustomGridLayout.h"
#include "Game/Infrastructure/DialogContainer.h"
#include "Game/Infrastructure/DynamicGrid.h"
#include "Game/Infrastructure/HeaderWithFiltersAnimator.h"
#include "Game/Infrastructure/NotificationOverlay.h"
#include "Game/Infrastructure/NotificationView.h"
#include "Game/Infrastructure/SafeAreaFilter.h"
#include "Game/Infrastructure/ToastPresenter.h"
#include "Game/Infrastructure/ToastView.h"
#include "Game/Infrastructure/ToggleSwitch.h"

namespace quenrel {

void AddInfrastructureTypes() {
    ComponentTypes::Add<NotificationOverlay>("NotificationOverlay");
    ComponentTypes::Add<NotificationPresenter>("NotificationPresenter");
    ComponentTypes::Add<NotificationView>("NotificationView");
    ComponentTypes::Add<ToastPresenter>("ToastPresenter");
    ComponentTypes::Add<ToastView>("ToastView");

    ComponentTypes::Add<DialogContainer>("DialogContainer");
    ComponentTypes::Add<ConfirmDialogView>("ConfirmDialogView");

    ComponentTypes::Add<BackButton>("BackButton");
    ComponentTypes::Add<CustomGridLayout>("CustomGridLayout");
    ComponentTypes::Add<DynamicGrid>("DynamicGrid");
    ComponentTypes::Add<GridLayoutElement>("GridLayoutElement");
    ComponentTypes::Add<HeaderWithFiltersAnimator>("HeaderWithFiltersAnimator");
    ComponentTypes::Add<SafeAreaFilter>("SafeAreaFilter");
    ComponentTypes::Add<ToggleSwitch>("ToggleSwitch");
}

}  // namespace quenrel
