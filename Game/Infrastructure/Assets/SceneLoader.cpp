/*
 * Turns a SceneEnum into its name, so both overloads end in one LoadScene call on the current
 * World.
 */
#include "Game/Infrastructure/Assets/SceneLoader.h"

#include "Engine/Base/Enums.h"
#include "Engine/Scene/World.h"

namespace quenrel {

Task<> SceneLoader::LoadAsync(SceneEnum scene) { return LoadAsync(std::string(EnumName(scene))); }

Task<> SceneLoader::LoadAsync(const std::string& sceneName) { return World::Current().LoadScene(sceneName); }

}  // namespace quenrel
