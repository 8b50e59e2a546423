/*
 * Measures and walks cubic curves by length instead of by their parameter. The constructor drops
 * knots that aren't finite, then adds up short chords into _lengths, a running total that the
 * lookups rely on. At and TangentAt have Find turn a share into a curve and a parameter by
 * searching that total. Flatten needs no lengths and steps evenly through the parameter.
 */
#include "Engine/Spline/Spline.h"

#include <algorithm>
#include <cmath>

namespace quenrel {

namespace {

constexpr int kSamples = 32;  // of the length, between two knots
constexpr int kMostPoints = 1000;

struct Curve {
    Vec3 a, b, c, d;

    Vec3 At(float t) const {
        const float s = 1 - t;
        return a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t);
    }
    Vec3 SlopeAt(float t) const {
        const float s = 1 - t;
        return (b - a) * (s * s) + (c - b) * (2 * s * t) + (d - c) * (t * t);
    }
};

// How many straight pieces stay within the tolerance.
int PiecesFor(const Curve& curve, float tolerance) {
    // The curve stays within the hull of its four points, so with both handles this near to the
    // chord a single piece will do.
    const float farthest = std::max(SquaredDistanceToSegment(curve.b, curve.a, curve.d),
                                    SquaredDistanceToSegment(curve.c, curve.a, curve.d));
    if (farthest <= tolerance * tolerance) return 1;
    // A chord strays from the curve by at most 0.75 * bend / pieces², solved here for the pieces.
    // A quarter of the unit circle has a bend of about 0.46, so a tolerance of 0.01 gives
    // sqrt(34.5) = 5.9, thus 6.
    const float bend = std::max((curve.a - curve.b * 2 + curve.c).Length(), (curve.b - curve.c * 2 + curve.d).Length());
    const float pieces = std::ceil(std::sqrt(0.75f * bend / tolerance));
    // Compared before the cast, since a tolerance of 0 can make this infinite, which no int can
    // hold.
    return pieces < kMostPoints ? std::max(1, static_cast<int>(pieces)) : kMostPoints;
}

Curve CurveAfter(std::span<const Knot> knots, size_t index) {
    const Knot& from = knots[index];
    const Knot& to = knots[(index + 1) % knots.size()];
    return {from.position, from.position + from.tangentOut, to.position + to.tangentIn, to.position};
}

}  // namespace

Spline::Spline(std::vector<Knot> knots, bool closed) : _knots(std::move(knots)), _closed(closed) {
    std::erase_if(_knots, [](const Knot& knot) {
        return !IsFinite(knot.position) || !IsFinite(knot.tangentIn) || !IsFinite(knot.tangentOut);
    });
    // Has to come before CurveCount, where an open spline without knots would wrap around below 0.
    if (_knots.empty()) return;
    const size_t curves = CurveCount();
    _lengths.reserve(curves * kSamples + 1);
    _lengths.push_back(0);
    for (size_t i = 0; i < curves; ++i) {
        const Curve curve = CurveAfter(_knots, i);
        Vec3 last = curve.a;
        for (int sample = 1; sample <= kSamples; ++sample) {
            const Vec3 next = curve.At(static_cast<float>(sample) / kSamples);
            _lengths.push_back(_lengths.back() + Distance(last, next));
            last = next;
        }
    }
}

Spline::Place Spline::Find(float share) const {
    const float length = Clamp01(share) * Length();
    // Leaving out both ends keeps sample and sample + 1 within the list: share 1 gives the last
    // curve at t = 1. Needs two entries, which the callers check first.
    const auto after = std::upper_bound(_lengths.begin() + 1, _lengths.end() - 1, length);
    const auto sample = static_cast<size_t>(after - _lengths.begin()) - 1;
    const float span = _lengths[sample + 1] - _lengths[sample];
    const float within = span > 0 ? Clamp01((length - _lengths[sample]) / span) : 0;
    return {sample / kSamples, (static_cast<float>(sample % kSamples) + within) / kSamples};
}

Vec3 Spline::At(float share) const {
    if (_lengths.size() < 2) return _knots.empty() ? Vec3() : _knots[0].position;
    const Place place = Find(share);
    return CurveAfter(_knots, place.curve).At(place.t);
}

Vec3 Spline::TangentAt(float share) const {
    if (_lengths.size() < 2) return {};
    const Place place = Find(share);
    const Curve curve = CurveAfter(_knots, place.curve);
    // A knot without handles has no slope of its own: look a little farther along.
    const Vec3 slope = curve.SlopeAt(place.t);
    if (slope.LengthSquared() > 1e-8f) return slope.Normalized();
    constexpr float kNear = 0.01f;
    // Stays on this curve: at t = 0 it looks from 0 to 0.01, at t = 1 from 0.99 to 1.
    return (curve.At(std::min(1.0f, place.t + kNear)) - curve.At(std::max(0.0f, place.t - kNear))).Normalized();
}

std::vector<Vec3> Spline::Flatten(float tolerance) const {
    std::vector<Vec3> points;
    if (_knots.empty()) return points;
    points.push_back(_knots[0].position);
    for (size_t i = 0; i < CurveCount(); ++i) {
        const Curve curve = CurveAfter(_knots, i);
        const int pieces = PiecesFor(curve, tolerance);
        for (int piece = 1; piece < pieces; ++piece) {
            points.push_back(curve.At(static_cast<float>(piece) / static_cast<float>(pieces)));
        }
        points.push_back(curve.d);
    }
    return points;
}

}  // namespace quenrel
