#include "Game/DrawScripts/DrawScriptsTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/DrawScripts/Brushes/BrushDropdownPanelView.h"
#include "Game/DrawScripts/Drawers/DotCursorController.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Drawers/PixelLineDrawer.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RealtimeLineMeshDrawer.h"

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
