/*
 * Registers the drawing library's component classes with ComponentTypes, each under a name spelled
 * like its class.
 */
#include "Game/DrawingLibrary/DrawingLibraryTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/DrawingLibrary/Menu/GroupContentMediator.h"
#include "Game/DrawingLibrary/Menu/MainMenuMediator.h"
#include "Game/DrawingLibrary/Replay/DrawingReplay.h"
#include "Game/DrawingLibrary/Sketchbook/DrawingDetailDialog.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookHUD.h"
#include "Game/DrawingLibrary/Tiles/DrawingOfTheDayView.h"
#include "Game/DrawingLibrary/Tiles/PreviewGroupView.h"
#include "Game/DrawingLibrary/Tiles/SavedDrawingPreviewItemView.h"

namespace quenrel {

// The names are plain strings that the compiler doesn't compare with the classes, so a renamed
// class keeps its old name here until the string is changed too. MainMenuVirtualizedGrid,
// PreviewItemView and SketchbookVirtualizedGrid have no include of their own; they come in through
// the headers above.
void AddDrawingLibraryTypes() {
    ComponentTypes::Add<MainMenuMediator>("MainMenuMediator");
    ComponentTypes::Add<MainMenuVirtualizedGrid>("MainMenuVirtualizedGrid");
    ComponentTypes::Add<PreviewGroupView>("PreviewGroupView");
    ComponentTypes::Add<GroupContentMediator>("GroupContentMediator");
    ComponentTypes::Add<PreviewItemView>("PreviewItemView");
    ComponentTypes::Add<DrawingOfTheDayView>("DrawingOfTheDayView");
    ComponentTypes::Add<SketchbookHUD>("SketchbookHUD");
    ComponentTypes::Add<SketchbookVirtualizedGrid>("SketchbookVirtualizedGrid");
    ComponentTypes::Add<SavedDrawingPreviewItemView>("SavedDrawingPreviewItemView");
    ComponentTypes::Add<DrawingDetailDialog>("DrawingDetailDialog");
    ComponentTypes::Add<DrawingReplay>("DrawingReplay");
}

}  // namespace quenrel
