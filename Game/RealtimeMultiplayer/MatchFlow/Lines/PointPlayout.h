// Points arrive in batches, and a bad network holds batches back and then delivers them in a heap. This lets them out
// one by one, about as quickly as they were drawn. Nothing is held back on purpose: a reserve only comes of batches
// that were late, bridges the next delay, and is slowly used up when there is none.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

class PointPlayout {
public:
    static constexpr double kLongestWait = 0.2;  // seconds

    void Clear();  // for a new stroke; the sender's rhythm stays known
    void Add(std::span<const Vec2> batch, double now);
    std::optional<Vec2> TakeDue(double now);  // the oldest, once its time has come
    bool IsEmpty() const { return _next == _points.size(); }

private:
    struct Waiting {
        Vec2 point;
        double due;
    };

    std::vector<Waiting> _points;
    size_t _next = 0;
    std::optional<double> _lastArrival;
    double _busyUntil = 0;
    double _usualGap = 0.025;  // between two batches
};

}  // namespace quenrel
