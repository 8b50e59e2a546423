#include "Game/DrawingLibrary/DrawingLibraryTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/DrawingLibrary/DrawingOfTheDayView.h"
#include "Game/DrawingLibrary/GroupContentMediator.h"
#include "Game/DrawingLibrary/MainMenuMediator.h"
#include "Game/DrawingLibrary/PreviewGroupView.h"

namespace quenrel {

void AddDrawingLibraryTypes() {
    ComponentTypes::Add<MainMenuMediator>("MainMenuMediator");
    ComponentTypes::Add<MainMenuVirtualizedGrid>("MainMenuVirtualizedGrid");
    ComponentTypes::Add<PreviewGroupView>("PreviewGroupView");
    ComponentTypes::Add<GroupContentMediator>("GroupContentMediator");
    ComponentTypes::Add<PreviewItemView>("PreviewItemView");
    ComponentTypes::Add<DrawingOfTheDayView>("DrawingOfTheDayView");
}

}  // namespace quenrel
