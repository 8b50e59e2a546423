// What the game does only in a window on the player's desktop. Tests, the robot and benchmarks call none of it.
#pragma once

#include "Engine/Data/Files.h"
#include "Engine/Scene/Container.h"

namespace quenrel {

class SingleInstance;

struct OnTheDesktop {
    // The real pictures folder, notifications, memory and rumble in place of the scripted ones.
    static void InstallBindings(Container& services);
    // From now on links reach the running game: from browsers, and from later starts, which also bring it forward.
    static void TakeLinks(SingleInstance& instance);
    // No game is running: a timer has started the program with a file that the game left in the player's folder.
    static void Remind(const Path& file);
};

}  // namespace quenrel
