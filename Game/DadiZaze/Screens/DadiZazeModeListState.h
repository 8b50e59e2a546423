/*
 * Declares the state behind the level list, which leads either to the main menu or, with the
 * chosen level, to the bootstrap state. The list exists only once ShowLevels has got past its
 * scene load.
 */
#pragma once

#include "Engine/Base/Ref.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

class DadiZazeModeListMediator;
class IDadiZazeLevelDataService;
class IDadiZazeUIFactory;
class ILocalizationService;
class ILocalizedTextApplier;
class IRoutineRunner;
class ISceneLoader;
class StateMachine;
struct DadiZazeLevelConfig;

// The list of the battle's levels.
class DadiZazeModeListState : public IState, public IGameInvitePollingAllowedState {
public:
    DadiZazeModeListState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IDadiZazeUIFactory* uiFactory,
                          IRoutineRunner* routineRunner, IDadiZazeLevelDataService* levels,
                          ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier)
        : _stateMachine(stateMachine),
          _sceneLoader(sceneLoader),
          _uiFactory(uiFactory),
          _routineRunner(routineRunner),
          _levels(levels),
          _localizationService(localizationService),
          _localizedTextApplier(localizedTextApplier) {}

    void Enter() override;
    void Exit() override;

private:
    // The token belongs to the visit that started the call; it is looked at after the await,
    // because Exit can come in between.
    Task<> ShowLevels(CancelToken left);
    void OnExit();
    // The pointer is passed on as the next state's payload, so the level has to outlive this
    // screen.
    void OnModeSelected(const DadiZazeLevelConfig* level);

    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IDadiZazeUIFactory* _uiFactory;
    IRoutineRunner* _routineRunner;
    IDadiZazeLevelDataService* _levels;
    ILocalizationService* _localizationService;
    ILocalizedTextApplier* _localizedTextApplier;

    EnterVersion _visit;
    // Null until ShowLevels has made it and again after Exit, which may therefore run while the
    // scene is still loading.
    Ref<DadiZazeModeListMediator> _mediator;
};

}  // namespace quenrel
