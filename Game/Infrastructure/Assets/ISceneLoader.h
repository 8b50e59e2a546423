#pragma once

#include <string>

#include "Engine/Async/Task.h"

namespace quenrel {

// The game's scenes; each is the file of that name in Resources/Scenes.
enum class SceneEnum {
    Bootstrap,
    MainMenu,
    Game,
    Sketchbook,
    DrawingReplay,
    GroupPreview,
    MultiplayerGame,
    RealtimeMultiplayerGame,
    Room,
    Profile,
    DadiZaze,
    AvatarEditor,
};

class ISceneLoader {
public:
    virtual ~ISceneLoader() = default;
    // Puts the scene in place of the current one; done once it is there. Fails for a scene that doesn't exist.
    virtual Task<> LoadAsync(SceneEnum scene) = 0;
    virtual Task<> LoadAsync(const std::string& sceneName) = 0;
};

}  // namespace quenrel
