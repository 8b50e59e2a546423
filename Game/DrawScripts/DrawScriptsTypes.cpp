#include "Game/DrawScripts/DrawScriptsTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/DrawScripts/BrushDropdownPanelView.h"
#include "Game/DrawScripts/CameraController.h"
#include "Game/DrawScripts/DotCursorController.h"
#include "Game/DrawScripts/InputRouter.h"
#include "Game/DrawScripts/LineMeshDrawer.h"
#include "Game/DrawScripts/PixelLineDrawer.h"
#include "Game/DrawScripts/RealtimeLineMeshDrawer.h"

namespace quenrel {

void AddDrawScriptsTypes() {
    ComponentTypes::Add<InputRouter>("InputRouter");
    ComponentTypes::Add<CameraController>("CameraController");
    ComponentTypes::Add<DotCursorController>("DotCursorController");
    ComponentTypes::Add<LineMeshDrawer>("LineMeshDrawer");
    ComponentTypes::Add<PixelLineDrawer>("PixelLineDrawer");
    ComponentTypes::Add<RealtimeLineMeshDrawer>("RealtimeLineMeshDrawer");
    ComponentTypes::Add<BrushDropdownPanelView>("BrushDropdownPanelView");
    ComponentTypes::Add<BrushDropdownItemView>("BrushDropdownItemView");
}

}  // namespace quenrel
