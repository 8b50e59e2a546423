/*
 * Registers the components of the solo drawing screen, its dialogs and its result with
 * ComponentTypes, each under the name by which a template may ask for it.
 */
#include "Game/SoloDrawing/SoloDrawingTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/SoloDrawing/Controls/ColorPickerDialog.h"
#include "Game/SoloDrawing/Controls/DrawHUD.h"
#include "Game/SoloDrawing/Controls/ExitDrawingDialog.h"
#include "Game/SoloDrawing/Flow/DrawCompleteHUD.h"
#include "Game/SoloDrawing/Result/Firework.h"
#include "Game/SoloDrawing/Result/MultiplayerMainPlayerStatsUI.h"

namespace quenrel {

void AddSoloDrawingTypes() {
    // The text stands apart from the type: renaming a class leaves the old text in force, so this
    // text and the templates that say it have to change together.
    ComponentTypes::Add<DrawHUD>("DrawHUD");
    ComponentTypes::Add<HoldToConfirmButton>("HoldToConfirmButton");
    ComponentTypes::Add<BrushPreviewButtonView>("BrushPreviewButtonView");
    ComponentTypes::Add<EyedropperDragHandle>("EyedropperDragHandle");
    // No include above is its own; the declaration comes in through another header, so dropping
    // one can break this line.
    ComponentTypes::Add<StepDots>("StepDots");

    ComponentTypes::Add<ColorWheelPicker>("ColorWheelPicker");
    ComponentTypes::Add<ColorPickerDialog>("ColorPickerDialog");
    ComponentTypes::Add<ExitDrawingDialog>("ExitDrawingDialog");

    ComponentTypes::Add<DrawCompleteHUD>("DrawCompleteHUD");
    ComponentTypes::Add<MultiplayerMainPlayerStatsUI>("MultiplayerMainPlayerStatsUI");
    ComponentTypes::Add<PictureRoom>("PictureRoom");
    ComponentTypes::Add<ResultLayout>("ResultLayout");
    ComponentTypes::Add<ExperienceOrbs>("ExperienceOrbs");
    ComponentTypes::Add<Firework>("Firework");
}

}  // namespace quenrel
