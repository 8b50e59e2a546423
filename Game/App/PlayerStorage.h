#pragma once

#include "Game/App/BootstrapState.h"
#include "Game/DrawingLibrary/Menu/GroupPreviewState.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/IImageGenerator.h"
#include "Game/Infrastructure/Assets/IPathProvider.h"
#include "Game/Infrastructure/States/StateMachine.h"

namespace quenrel {

// The start opens the player's folder only once the first screen has settled. All screens but the menu and its groups
// may read the sketchbook, save or share: whoever gets there sooner opens it, so that nobody finds an empty sketchbook
// that isn't, and no drawing is lost.
class PlayerStorage {
public:
    PlayerStorage(StateMachine* stateMachine, IPathProvider* paths, IImageGenerator* images,
                  IDrawingSaveService* drawings)
        : _stateMachine(stateMachine), _paths(paths), _images(images), _drawings(drawings) {
        _stateMachine->ActiveStateChanged.Subscribe(this, &PlayerStorage::OnActiveStateChanged);
    }
    ~PlayerStorage() { _stateMachine->ActiveStateChanged.UnsubscribeAll(this); }

private:
    void OnActiveStateChanged(IExitableState*, std::type_index type) {
        if (type == typeid(BootstrapState) || type == typeid(MainMenuState) || type == typeid(GroupPreviewState))
            return;
        _stateMachine->ActiveStateChanged.UnsubscribeAll(this);
        _paths->Initialize();
        _images->Initialize(_paths);
        _drawings->Initialize();
    }

    StateMachine* _stateMachine;
    IPathProvider* _paths;
    IImageGenerator* _images;
    IDrawingSaveService* _drawings;
};

}  // namespace quenrel
