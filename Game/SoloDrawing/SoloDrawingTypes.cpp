#include "Game/SoloDrawing/SoloDrawingTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Multiplayer/MultiplayerMainPlayerStatsUI.h"
#include "Game/SoloDrawing/ColorPickerDialog.h"
#include "Game/SoloDrawing/DrawCompleteHUD.h"
#include "Game/SoloDrawing/DrawHUD.h"
#include "Game/SoloDrawing/ExitDrawingDialog.h"
#include "Game/SoloDrawing/Firework.h"

namespace quenrel {

void AddSoloDrawingTypes() {
    ComponentTypes::Add<DrawHUD>("DrawHUD");
    ComponentTypes::Add<HoldToConfirmButton>("HoldToConfirmButton");
    ComponentTypes::Add<BrushPreviewButtonView>("BrushPreviewButtonView");
    ComponentTypes::Add<EyedropperDragHandle>("EyedropperDragHandle");
    ComponentTypes::Add<StepDots>("StepDots");

    ComponentTypes::Add<ColorWheelPicker>("ColorWheelPicker");
    ComponentTypes::Add<ColorPickerDialog>("ColorPickerDialog");
    ComponentTypes::Add<ExitDrawingDialog>("ExitDrawingDialog");

    ComponentTypes::Add<DrawCompleteHUD>("DrawCompleteHUD");
    ComponentTypes::Add<MultiplayerMainPlayerStatsUI>("MultiplayerMainPlayerStatsUI");
    ComponentTypes::Add<PictureRoom>("PictureRoom");
    ComponentTypes::Add<Firework>("Firework");
}

}  // namespace quenrel
