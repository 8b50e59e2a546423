// How much this device can draw: one level for the run, found from its memory, cores and graphics memory on first use.
#pragma once

#include "Engine/Base/Event.h"

namespace quenrel {

enum class PerformanceLevel { Low = 0, Medium = 1, High = 2, Ultra = 3 };

struct DevicePerformanceManager {
    static PerformanceLevel ActiveLevel();

    // Budgets of a stroke at this level.
    static int MaxSubdiv();  // between two of the pointer's points
    static int MaxPointsPerStroke();
    static float StepMultiplier();    // on the distance between the line's points
    static int UpdateEveryNPoints();  // new points between two builds of a whole live stroke
    static float MaxUpdateDelay();    // seconds that a live stroke waits at most for one

    static Event<PerformanceLevel>& ProfileChanged();

    static bool IsForcedForTesting();
    static void ForceLevelForTesting(PerformanceLevel level);
    static void ClearForcedTestingProfile();
    static void Reinitialize();

    // The level for a machine like this; 0 or less is unknown.
    static PerformanceLevel ResolveAutoLevel(int memoryMegabytes, int cores, int videoMemoryMegabytes);
};

}  // namespace quenrel
