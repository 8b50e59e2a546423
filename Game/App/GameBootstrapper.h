/*
 * Holds the state machine it is given and enters BootstrapState when the runner's start hook is
 * called; Construct must come before OnStarted, which uses the pointer.
 */
#pragma once

#include "Game/App/BootstrapState.h"
#include "Game/Infrastructure/Runtime/RoutineRunnerImpl.h"
#include "Game/Infrastructure/States/StateMachine.h"

namespace quenrel {

// Enters the first state once everything stands.
class GameBootstrapper : public RoutineRunnerImpl {
public:
    void Construct(StateMachine* stateMachine) { _stateMachine = stateMachine; }
    void OnStarted() override { _stateMachine->Enter<BootstrapState>(); }

private:
    StateMachine* _stateMachine = nullptr;
};

}  // namespace quenrel
