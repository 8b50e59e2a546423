/*
 * Loads scenes into whatever World is current and keeps no state itself.
 */
#pragma once

#include "Game/Infrastructure/Assets/ISceneLoader.h"

namespace quenrel {

class SceneLoader : public ISceneLoader {
public:
    Task<> LoadAsync(SceneEnum scene) override;
    Task<> LoadAsync(const std::string& sceneName) override;
};

}  // namespace quenrel
