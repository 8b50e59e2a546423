#pragma once

#include "Game/SoloDrawing/Easel/Easel.h"
#include "Game/SoloDrawing/Flow/DrawStartContext.h"

namespace quenrel {

class DrawHUD;

// A drawing that is ready to be drawn.
struct DrawLoopPayload : Easel {
    DrawStartContext Context;
    Ref<DrawHUD> Hud;
};

}  // namespace quenrel
