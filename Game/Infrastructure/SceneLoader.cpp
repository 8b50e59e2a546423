/*
 * Loads scenes by enum value or by name; the enum overload looks up the name and passes it to the
 * other, which asks the current world to load it.
 */
#include "Game/Infrastructure/SceneLoader.h"

#include <array>

#include "Engine/Scene/World.h"

namespace quenrel {

Task<> SceneLoader::LoadAsync(SceneEnum scene) {
    // Indexed by the value of SceneEnum, so both must keep the same order. The size is fixed: a
    // name left out would leave a null pointer at the end.
    static constexpr std::array<const char*, 12> kNames = {"Bootstrap",
                                                           "MainMenu",
                                                           "Game",
                                                           "Sketchbook",
                                                           "DrawingReplay",
                                                           "GroupPreview",
                                                           "MultiplayerGame",
                                                           "RealtimeMultiplayerGame",
                                                           "Room",
                                                           "Profile",
                                                           "DadiZaze",
                                                           "AvatarEditor"};
    // A value beyond the table throws std::out_of_range instead of reading past it.
    return LoadAsync(kNames.at(static_cast<size_t>(scene)));
}

Task<> SceneLoader::LoadAsync(const std::string& sceneName) { return World::Current().LoadScene(sceneName); }

}  // namespace quenrel
