// The whole game, in a window, off screen for the robot, or without a picture for tests.
#pragma once

#include <functional>

#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Container.h"

namespace quenrel {

class GameApp {
public:
    // `adapt` may put other services in place of the game's own before any is made.
    explicit GameApp(std::unique_ptr<IWindow> window, const std::function<void(Container&)>& adapt = {});

    // For who needs what ships, but no game.
    static void OpenResources();
    static void AddComponentTypes();

    Container services;  // outlives the loop: whatever ends with the loop may still call them
    FrameLoop loop;
};

}  // namespace quenrel
