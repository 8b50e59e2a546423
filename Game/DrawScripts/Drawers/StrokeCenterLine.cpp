#include "Game/DrawScripts/Drawers/StrokeCenterLine.h"

#include "Game/DrawScripts/Drawers/CatmullRomJob.h"

namespace quenrel {

namespace {

constexpr size_t kUsualPoints = 4096;
constexpr size_t kSteadyReach = 2, kCalmReach = 3;  // neighbours on each side
constexpr float kSame = 1e-6f;                      // closer than this, two points are one

// As far towards the target as allowed.
Vec2 Moved(Vec2 from, Vec2 to, float most) {
    const Vec2 way = to - from;
    const float length2 = way.LengthSquared();
    return length2 > most * most ? from + way * (most / std::sqrt(length2)) : to;
}

// How many neighbours a point has on both sides, of those that count.
size_t Reach(size_t index, size_t size, size_t most) { return std::min({most, index, size - 1 - index}); }

// Where a parabola through the point and its neighbours, by least squares, has it.
Vec2 Parabola(std::span<const Vec2> points, size_t index) {
    const Vec2* p = &points[index];
    if (Reach(index, points.size(), kSteadyReach) < kSteadyReach) return p[0];
    return (p[0] * 17 + (p[-1] + p[1]) * 12 - (p[-2] + p[2]) * 3) * (1 / 35.0f);
}

// The mean of a point and its neighbours, the near ones counting most.
Vec2 Mean(std::span<const Vec2> points, size_t index) {
    const Vec2* p = &points[index];
    switch (Reach(index, points.size(), kCalmReach)) {
        case 3:
            return (p[0] * 20 + (p[-1] + p[1]) * 15 + (p[-2] + p[2]) * 6 + p[-3] + p[3]) * (1 / 64.0f);
        case 2:
            return (p[0] * 6 + (p[-1] + p[1]) * 4 + p[-2] + p[2]) * (1 / 16.0f);
        case 1:
            return (p[0] * 2 + p[-1] + p[1]) * (1 / 4.0f);
        default:
            return p[0];
    }
}

}  // namespace

StrokeCenterLine::StrokeCenterLine() {
    _steady.reserve(kUsualPoints);
    _even.reserve(kUsualPoints);
    _points.reserve(kUsualPoints);
}

void StrokeCenterLine::Clear() {
    _segmentsDone = 0;
    _done = {};
    _points.clear();
}

size_t StrokeCenterLine::Build(std::span<const Vec2> control, size_t settled, const Steps& steps) {
    if (steps != _steps) Clear();
    _steps = steps;
    // The last final point may have been moved onto the line's end, and those before it lean towards it.
    constexpr size_t kLeaning = kCalmReach + 1;
    const size_t unchanged = _done.points > kLeaning ? _done.points - kLeaning : 0;
    _even.resize(_done.points);
    if (_done.points > 0) _even.back() = _done.lastPoint;
    Steady(control);
    // A segment bends until the point after its end is there and steady.
    const size_t bending = steps.tremor > 0 ? 2 + kSteadyReach : 2;
    for (; _segmentsDone + bending < settled; ++_segmentsDone) AddSegment(_done, _segmentsDone);
    Walk walk = _done;
    for (size_t i = _segmentsDone; i + 1 < control.size(); ++i) AddSegment(walk, i);
    Finish(walk);

    _points.resize(_even.size());
    for (size_t i = unchanged; i < _even.size(); ++i) _points[i] = Moved(_even[i], Mean(_even, i), steps.tremor);
    return unchanged;
}

// Near where they were, on the smoothest way through their neighbours.
void StrokeCenterLine::Steady(std::span<const Vec2> control) {
    _steady.resize(control.size());
    for (size_t i = _segmentsDone > 0 ? _segmentsDone - 1 : 0; i < control.size(); ++i) {
        _steady[i] = Moved(control[i], Parabola(control, i), _steps.tremor);
    }
}

void StrokeCenterLine::AddSegment(Walk& walk, size_t segment) {
    SampleCatmullRom(_steady, segment, _steps.curveStep, _steps.maxSubdiv, [&](Vec2 p, bool isControl) {
        if (!IsFinite(p)) return;
        const auto isCloser = [p](Vec2 to, float distance) { return (p - to).LengthSquared() < distance * distance; };
        if (!isControl && walk.samples > 0 && isCloser(walk.lastSample, _steps.minSampleDistance)) return;
        ++walk.samples;
        walk.lastSample = p;
        if (_steps.step <= 0) return AddPoint(walk, p);
        if (walk.kept == 0 || !isCloser(walk.lastKept, _steps.minDistance)) Keep(walk, p);
    });
}

void StrokeCenterLine::Keep(Walk& walk, Vec2 sample) {
    if (walk.kept++ == 0) {
        AddPoint(walk, sample);
        walk.untilNext = _steps.step;
    } else if (const Vec2 way = sample - walk.lastKept; way.LengthSquared() >= kSame * kSame) {
        const float length = way.Length();
        float walked = walk.untilNext;
        for (; walked <= length; walked += _steps.step) {
            const Vec2 p = walk.lastKept + way * (walked / length);
            if ((p - walk.lastPoint).LengthSquared() > kSame * kSame) AddPoint(walk, p);
        }
        walk.untilNext = walked - length;
    }
    walk.lastKept = sample;
}

void StrokeCenterLine::AddPoint(Walk& walk, Vec2 point) {
    _even.push_back(point);
    walk.lastPoint = point;
    ++walk.points;
}

// The line ends where the pointer is, not at its last even step.
void StrokeCenterLine::Finish(Walk& walk) {
    if (_steps.step <= 0 || walk.kept == 0) return;
    if (walk.lastSample != walk.lastKept) Keep(walk, walk.lastSample);
    if (_even.size() > 1 && (walk.lastKept - walk.lastPoint).LengthSquared() <= kSame * kSame) {
        _even.back() = walk.lastKept;
    } else {
        AddPoint(walk, walk.lastKept);
    }
}

}  // namespace quenrel
