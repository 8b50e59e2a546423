// What a ghost draws, in which order, how fast, and how long it rests in between.
#pragma once

#include <algorithm>
#include <map>
#include <numeric>
#include <vector>

#include "Game/DrawScripts/Strokes/LineDataForSave.h"

namespace quenrel {

struct LinePlaybackInfo {
    static constexpr float MinSecPerPoint = 0.002f, MaxSecPerPoint = 0.2f;

    LineDataForSave Data;      // as it was stored
    std::vector<Vec3> Points;  // as they are drawn: two or more
    float SecPerPoint = 0;

    int PointCount() const { return static_cast<int>(Points.size()); }
    bool HasExplicitDuration() const { return Data.DurationMs > 0; }
    // As recorded; 0 for what is missing or negative.
    float DesiredDurationSec() const { return ToSeconds(Data.DurationMs); }
    float StartSec() const { return ToSeconds(Data.StartMs); }
    float EndSec() const { return ToSeconds(Data.EndMs); }
    float DurationSec() const { return std::max(EndSec() - StartSec(), 0.0f); }

    // At the present speed.
    float CurrentDuration() const { return Limited(SecPerPoint) * static_cast<float>(PointCount()); }
    // Sets the speed that comes closest.
    void FitInto(float seconds) { SecPerPoint = Limited(seconds / static_cast<float>(PointCount())); }

private:
    static float ToSeconds(int ms) { return static_cast<float>(std::max(ms, 0)) / 1000; }
    static float Limited(float secPerPoint) { return std::clamp(secPerPoint, MinSecPerPoint, MaxSecPerPoint); }
};

// All pauses are seconds, finite and not negative.
struct ReplaySchedule {
    std::map<int, std::vector<LinePlaybackInfo>> LinesByStep;  // no step is empty; none: nothing to replay
    std::vector<float> LinePauses;  // after each stroke but the last of its step, through all steps
    std::vector<float> StepPauses;  // after each step but the last; the one before the last step is 0
    float InitialDelaySec = 0;

    float SumOfPauses() const {
        return std::accumulate(LinePauses.begin(), LinePauses.end(), 0.0f) +
               std::accumulate(StepPauses.begin(), StepPauses.end(), 0.0f);
    }
};

}  // namespace quenrel
