// Curves that drawings are traced along: cubic Béziers through knots.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

struct Knot {
    Vec3 position;
    Vec3 tangentIn;  // relative to the position
    Vec3 tangentOut;
    bool operator==(const Knot&) const = default;
};

// Places on it are given as the share of its length, 0 to 1, so that a step of the same size is as long everywhere.
// At 1 a closed spline is at its first knot again. Knots that aren't finite are left out.
class Spline {
public:
    Spline() = default;
    Spline(std::vector<Knot> knots, bool closed);

    std::span<const Knot> Knots() const { return _knots; }
    bool IsClosed() const { return _closed; }
    float Length() const { return _lengths.empty() ? 0 : _lengths.back(); }
    Vec3 At(float share) const;
    Vec3 TangentAt(float share) const;  // of length 1
    // Points no farther from the curve than this, the first knot first; a closed spline ends where it began.
    std::vector<Vec3> Flatten(float tolerance) const;

private:
    struct Place {
        size_t curve;  // the one after this knot
        float t;
    };
    size_t CurveCount() const { return _closed ? _knots.size() : _knots.size() - 1; }
    Place Find(float share) const;

    std::vector<Knot> _knots;
    bool _closed = false;
    std::vector<float> _lengths;  // from the start to each sample
};

}  // namespace quenrel
