// For tests of the whole game: a new player's, without a picture, on test time, with a server in the process.
#pragma once

#include <gmock/gmock.h>

#include "Engine/Data/Sandbox.h"
#include "Engine/Platform/Robot.h"
#include "Game/App/GameApp.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Services/Device/DevicePerformanceManager.h"
#include "Game/Testing/TestNetwork.h"

namespace quenrel {

class RunningGame : public testing::Test {
protected:
    using Adapt = std::function<void(Container&)>;

    RunningGame() { DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High); }

    // Starts the game, or ends it and starts it again for the same player. No frame has passed yet.
    // `adapt` may put other services in place of the game's own.
    GameApp& Launch(const Adapt& adapt = {}) {
        game.reset();
        game = std::make_unique<GameApp>(nullptr, [&](Container& services) {
            services.Single<INetwork>([this](Container&) { return std::make_unique<TestNetwork>(server); });
            if (adapt) adapt(services);
        });
        return *game;
    }

    template <class Service>
    Service& Get() {
        return game->services.Get<Service>();
    }
    template <class State>
    bool IsIn() {
        return dynamic_cast<State*>(Get<StateMachine>().ActiveState()) != nullptr;
    }
    template <class T>
    static T& Widget(const std::string& name) {
        return *World::Current().FindNode(name)->Get<T>();
    }
    TestNetwork& Network() { return dynamic_cast<TestNetwork&>(Get<INetwork>()); }
    void Play(const std::string& script) { Robot(game->loop).Play(script); }

    TestServer server;
    std::unique_ptr<GameApp> game;
};

}  // namespace quenrel
