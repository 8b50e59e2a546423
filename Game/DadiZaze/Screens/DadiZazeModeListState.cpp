/*
 * Shows the list of levels and turns the player's choice into the next state. Enter starts
 * ShowLevels, which loads the backdrop scene, then makes the mediator, subscribes to it and fills
 * it with levels. Exit ends the visit, so a load that finishes late stops before it builds a list.
 */
#include "Game/DadiZaze/Screens/DadiZazeModeListState.h"

#include "Engine/Graphics/Camera.h"
#include "Game/DadiZaze/Battle/IDadiZazeServices.h"
#include "Game/DadiZaze/Hud/DadiZazeModeListMediator.h"
#include "Game/DadiZaze/Rules/IDadiZazeLevelDataService.h"
#include "Game/DadiZaze/Screens/DadiZazeBootstrapState.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/States/StateMachine.h"

namespace quenrel {

void DadiZazeModeListState::Enter() { RunSafe(ShowLevels(_visit.Enter()), "[DadiZazeModeListState]"); }

void DadiZazeModeListState::Exit() {
    _visit.Exit();
    if (_mediator) {
        _mediator->ExitClicked.UnsubscribeAll(this);
        _mediator->ModeSelected.UnsubscribeAll(this);
    }
    _mediator = nullptr;  // goes with its scene
}

Task<> DadiZazeModeListState::ShowLevels(CancelToken left) {
    try {
        co_await _sceneLoader->LoadAsync(SceneEnum::GroupPreview);
    } catch (const std::exception& error) {  // only the backdrop: the list has the way on
        if (!left.IsCancelled()) LogError(std::string("DadiZazeModeListState: ") + error.what());
    }
    // Without this check a list would be made and _mediator set after Exit had already cleaned up,
    // leaving subscriptions that nobody takes off.
    if (left.IsCancelled()) co_return;
    _mediator = _uiFactory->CreateDadiZazeModeListMediator();
    if (!_mediator) {
        LogError("DadiZazeModeListState: mediator is null");
        // With no list there is no exit button either, so the state goes back to the menu by
        // itself.
        co_return OnExit();
    }
    _mediator->Construct(Camera::Main(), _routineRunner, _localizationService, _localizedTextApplier);
    _mediator->ExitClicked.Subscribe(this, &DadiZazeModeListState::OnExit);
    _mediator->ModeSelected.Subscribe(this, &DadiZazeModeListState::OnModeSelected);
    _levels->Load();  // a quick child is here before the game's start has come to that
    _mediator->DisplayModes(_levels->GetAllLevels());
}

void DadiZazeModeListState::OnExit() { _stateMachine->Enter<MainMenuState>(); }

void DadiZazeModeListState::OnModeSelected(const DadiZazeLevelConfig* level) {
    _stateMachine->Enter<DadiZazeBootstrapState>(level);
}

}  // namespace quenrel
