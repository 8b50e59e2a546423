/*
 * Turns a stroke's control points into an evenly spaced, slightly softened line, and does so again
 * cheaply while the stroke grows. Build samples a curve through the points, thins the samples,
 * walks along them in equal steps into _even and writes the softened result to _points. Segments
 * that can no longer change are walked once, their state kept in _done; the rest is walked anew on
 * a copy of it.
 */
#include "Game/DrawScripts/StrokeCenterLine.h"

#include "Game/DrawScripts/CatmullRomJob.h"

namespace quenrel {

namespace {

constexpr size_t kUsualPoints = 4096;
constexpr float kSame = 1e-6f;  // closer than this, two points are one
constexpr float kSoftening = 0.45f;
constexpr float kSharpCorner = 0.15f;  // cosine of the turn; sharper corners are meant
constexpr float kLongestMove = 0.35f;  // of the shorter neighbouring stretch

}  // namespace

StrokeCenterLine::StrokeCenterLine() {
    _even.reserve(kUsualPoints);
    _points.reserve(kUsualPoints);
}

// _even needs no emptying: the next Build cuts it to _done.points, which is 0 by then.
void StrokeCenterLine::Clear() {
    _segmentsDone = 0;
    _done = {};
    _points.clear();
}

size_t StrokeCenterLine::Build(std::span<const Vec2> control, size_t settled, const Steps& steps) {
    if (steps != _steps) Clear();
    _steps = steps;
    // The last final point may have been moved onto the line's end, and the one before it leans towards it.
    const size_t unchanged = _done.points > 2 ? _done.points - 2 : 0;
    // Cuts off the provisional tail of the last Build, so that the walk can go on from the last
    // settled point.
    _even.resize(_done.points);
    if (_done.points > 0) _even.back() = _done.lastPoint;
    // A segment bends until the point after its end is there.
    for (; _segmentsDone + 2 < settled; ++_segmentsDone) AddSegment(_done, control, _segmentsDone);
    Walk walk = _done;
    for (size_t i = _segmentsDone; i + 1 < control.size(); ++i) AddSegment(walk, control, i);
    Finish(walk);

    _points.resize(_even.size());
    for (size_t i = unchanged; i < _even.size(); ++i) _points[i] = Softened(i);
    return unchanged;
}

void StrokeCenterLine::AddSegment(Walk& walk, std::span<const Vec2> control, size_t segment) {
    SampleCatmullRom(control, segment, _steps.curveStep, _steps.maxSubdiv, [&](Vec2 p, bool isControl) {
        if (!IsFinite(p)) return;
        const auto isCloser = [p](Vec2 to, float distance) { return (p - to).LengthSquared() < distance * distance; };
        // Control points are exempt, so this thinning can't drop a point that the player drew.
        if (!isControl && walk.samples > 0 && isCloser(walk.lastSample, _steps.minSampleDistance)) return;
        ++walk.samples;
        walk.lastSample = p;
        if (_steps.step <= 0) return AddPoint(walk, p);
        if (walk.kept == 0 || !isCloser(walk.lastKept, _steps.minDistance)) Keep(walk, p);
    });
}

// untilNext carries the rest of a step over to the next stretch. With a step of 1, a first stretch
// of 2.5 gets points at 1 and 2 and leaves 0.5, so the next stretch has its first point 0.5 in.
// The step must be above 0, or the loop wouldn't end.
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
    // The last sample may have been dropped as too near the one before, but the line has to reach
    // it.
    if (walk.lastSample != walk.lastKept) Keep(walk, walk.lastSample);
    if (_even.size() > 1 && (walk.lastKept - walk.lastPoint).LengthSquared() <= kSame * kSame) {
        _even.back() = walk.lastKept;
    } else {
        AddPoint(walk, walk.lastKept);
    }
}

Vec2 StrokeCenterLine::Softened(size_t index) const {
    const Vec2 m = _even[index];
    if (_steps.step <= 0 || index == 0 || index + 1 == _even.size()) return m;
    const Vec2 before = _even[index - 1], after = _even[index + 1];
    const Vec2 in = m - before, out = after - m;
    const float in2 = in.LengthSquared(), out2 = out.LengthSquared();
    if (in2 < 1e-10f || out2 < 1e-10f) return m;
    const float turn = std::min(Dot(in, out) / std::sqrt(in2 * out2), 1.0f);
    if (turn <= kSharpCorner) return m;
    const float strength = kSoftening * (turn - kSharpCorner) / (1 - kSharpCorner);
    const Vec2 move = ((before + m + after) / 3 - m) * strength;
    // Keeps a point from sliding past its nearer neighbour. On a straight line with stretches of 1
    // and 10 the move would be 3 * 0.45 = 1.35; it is cut to 0.35.
    const float longest2 = kLongestMove * kLongestMove * std::min(in2, out2), move2 = move.LengthSquared();
    return move2 > longest2 ? m + move * std::sqrt(longest2 / move2) : m + move;
}

}  // namespace quenrel
