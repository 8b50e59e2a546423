#pragma once

#include "Engine/Scene/Node.h"
#include "Game/Infrastructure/Runtime/IRoutineRunner.h"

namespace quenrel {

// Lives as long as the app, and so do the routines on it unless they end.
class RoutineRunnerImpl : public Component, public IRoutineRunner {
public:
    RoutineHandle StartRoutine(Routine routine) override { return Component::StartRoutine(std::move(routine)); }
    void StopRoutine(RoutineHandle routine) override { Component::StopRoutine(routine); }

    void OnCreated() override { GetNode().SurviveSceneLoads(); }
};

}  // namespace quenrel
