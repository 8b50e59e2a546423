#pragma once

#include "Engine/Base/Event.h"

namespace quenrel {

enum class PerformanceLevel { Low, Medium, High, Ultra };

// How much this device can do. Worked out when it is first asked for.
struct DevicePerformanceManager {
    struct Profile {
        int MaxSubdiv;  // subdivisions of a stroke's segment
        int MaxPointsPerStroke;
        float StepMultiplier;    // on the distance between a stroke's points
        int UpdateEveryNPoints;  // a live stroke is drawn anew after so many points
        float MaxUpdateDelay;    // or so many seconds
        int TargetFrameRate;
    };
    static const Profile& Active();
    static PerformanceLevel ActiveLevel();
    static Event<PerformanceLevel>& ProfileChanged();

    static bool IsForcedForTesting();
    static void ForceLevelForTesting(PerformanceLevel level);
    static void ClearForcedTestingProfile();
    static void Reinitialize();
};

}  // namespace quenrel
