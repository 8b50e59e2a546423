#pragma once

#include "Engine/Async/Routine.h"

namespace quenrel {

// Runs frame-stepped routines for objects that are no components. They go on across scenes and states until they end
// or are stopped.
class IRoutineRunner {
public:
    virtual ~IRoutineRunner() = default;
    virtual RoutineHandle StartRoutine(Routine routine) = 0;
    virtual void StopRoutine(RoutineHandle routine) = 0;
};

}  // namespace quenrel
