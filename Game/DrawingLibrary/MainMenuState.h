#pragma once

#include "Game/Infrastructure/ISceneLoader.h"
#include "Game/Infrastructure/IState.h"

namespace quenrel {

class MainMenuState : public IState, public IGameInvitePollingAllowedState {
public:
    explicit MainMenuState(ISceneLoader* sceneLoader) : _sceneLoader(sceneLoader) {}

    void Enter() override { RunSafe(_sceneLoader->LoadAsync(SceneEnum::MainMenu), "[MainMenuState]"); }
    void Exit() override {}

private:
    ISceneLoader* _sceneLoader;
};

}  // namespace quenrel
