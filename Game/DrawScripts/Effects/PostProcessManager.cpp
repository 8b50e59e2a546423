/*
 * Switches a camera to a black background with glow; a null camera is logged and nothing changes.
 */
#include "Game/DrawScripts/Effects/PostProcessManager.h"

#include "Engine/Base/Log.h"
#include "Engine/Graphics/Camera.h"

namespace quenrel {

void PostProcessManager::EnableNeonEffects(Camera* camera) {
    if (!camera) return LogError("PostProcessManager: Camera is null.");
    camera->background = kBlack;
    camera->glow = true;
}

}  // namespace quenrel
