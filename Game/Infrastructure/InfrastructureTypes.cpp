#include "Game/Infrastructure/InfrastructureTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Infrastructure/Banners/NotificationOverlay.h"
#include "Game/Infrastructure/Banners/NotificationView.h"
#include "Game/Infrastructure/Dialogs/ConfirmDialogView.h"
#include "Game/Infrastructure/Dialogs/DialogContainer.h"
#include "Game/Infrastructure/Widgets/BackButton.h"
#include "Game/Infrastructure/Widgets/CustomGridLayout.h"
#include "Game/Infrastructure/Widgets/DynamicGrid.h"
#include "Game/Infrastructure/Widgets/HeaderWithFiltersAnimator.h"
#include "Game/Infrastructure/Widgets/LoopLine.h"
#include "Game/Infrastructure/Widgets/SafeAreaFilter.h"
#include "Game/Infrastructure/Widgets/ScrollThumb.h"
#include "Game/Infrastructure/Widgets/ToggleSwitch.h"

namespace quenrel {

void AddInfrastructureTypes() {
    ComponentTypes::Add<NotificationOverlay>("NotificationOverlay");
    ComponentTypes::Add<NotificationPresenter>("NotificationPresenter");
    ComponentTypes::Add<NotificationView>("NotificationView");

    ComponentTypes::Add<DialogContainer>("DialogContainer");
    ComponentTypes::Add<ConfirmDialogView>("ConfirmDialogView");

    ComponentTypes::Add<BackButton>("BackButton");
    ComponentTypes::Add<CustomGridLayout>("CustomGridLayout");
    ComponentTypes::Add<DynamicGrid>("DynamicGrid");
    ComponentTypes::Add<GridLayoutElement>("GridLayoutElement");
    ComponentTypes::Add<HeaderWithFiltersAnimator>("HeaderWithFiltersAnimator");
    ComponentTypes::Add<LoopLine>("LoopLine");
    ComponentTypes::Add<SafeAreaFilter>("SafeAreaFilter");
    ComponentTypes::Add<ScrollThumb>("ScrollThumb");
    ComponentTypes::Add<ToggleSwitch>("ToggleSwitch");
}

}  // namespace quenrel
