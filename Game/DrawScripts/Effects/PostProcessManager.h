#pragma once

namespace quenrel {

class Camera;

struct PostProcessManager {
    // Black paper, on which neon lines shine.
    static void EnableNeonEffects(Camera* camera);
};

}  // namespace quenrel
