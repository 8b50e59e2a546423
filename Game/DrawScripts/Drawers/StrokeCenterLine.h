// The line that a stroke is drawn along: smooth and evenly spaced, whatever the pointer's points were like.
//
// A curve is laid through the points, cleaned of clumps and walked at even steps. Then it is calmed: a mouse only knows
// whole pixels, and a hand trembles. A new point only bends the last stretch of all that, so only the last stretch is
// made again, and the result is to the last bit what it would be if everything was.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

class StrokeCenterLine {
public:
    struct Steps {
        float curveStep = 0;  // between samples of the curve
        int maxSubdiv = 1;    // most of them between two of the pointer's points
        float minSampleDistance = 0;
        float minDistance = 0;  // of what is left after cleaning
        float step = 0;         // between points of the line; 0: the curve's samples as they are
        float tremor = 0;       // how far a point may be moved to steady the line
        bool operator==(const Steps&) const = default;
    };

    StrokeCenterLine();
    void Clear();

    // Returns how many points at the start of the line are as they were after the last build: none when the steps have
    // changed. The first `settled` of the pointer's points stay as they are until Clear; others may still move.
    size_t Build(std::span<const Vec2> control, size_t settled, const Steps& steps);
    std::span<const Vec2> Points() const { return _points; }
    const Steps& CurrentSteps() const { return _steps; }

private:
    // How far the walk along the curve has come.
    struct Walk {
        size_t samples = 0, kept = 0, points = 0;
        Vec2 lastSample, lastKept, lastPoint;
        float untilNext = 0;
    };
    void Steady(std::span<const Vec2> control);
    void AddSegment(Walk& walk, size_t segment);
    void Keep(Walk& walk, Vec2 sample);
    void AddPoint(Walk& walk, Vec2 point);
    void Finish(Walk& walk);

    Steps _steps;
    size_t _segmentsDone = 0;  // those that no further point can bend
    Walk _done;
    std::vector<Vec2> _steady, _even;  // on the way to the line
    std::vector<Vec2> _points;
};

}  // namespace quenrel
