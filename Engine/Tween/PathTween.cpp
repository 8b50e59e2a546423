/*
 * Moves a node along a curve at a pace that doesn't depend on the spacing of the points. At the
 * tween's first step the node's position is put before the points and the curve is measured in
 * short straight steps. From then on each share is turned into a length, the length into a step by
 * searching that table, and the step into a place on the curve.
 */
#include "Engine/Tween/PathTween.h"

#include <algorithm>

namespace quenrel {

namespace {

class Path {
public:
    Path() = default;
    Path(std::vector<Vec3> points, int resolution) : _points(std::move(points)), _resolution(std::max(1, resolution)) {
        _lengths = {0};
        for (float step = 0; step < static_cast<float>(Pieces() * _resolution); ++step) {
            _lengths.push_back(_lengths.back() + (AtStep(step + 1) - AtStep(step)).Length());
        }
    }

    // With lengths 0, 2 and 6 a length of 3 lies a quarter into the second step, at step 1.25. A
    // share below 0, as some easings give, stays at the start.
    Vec3 At(float share) const {
        const float length = std::max(share, 0.0f) * _lengths.back();
        // The first entry that is greater, so it is never the first one, which is 0, and the
        // division below can't be by 0 even where points coincide.
        const auto after = std::ranges::upper_bound(_lengths, length);
        if (after == _lengths.end()) return _points.back();
        const auto before = after - 1;
        return AtStep(static_cast<float>(before - _lengths.begin()) + (length - *before) / (*after - *before));
    }

private:
    int Pieces() const { return static_cast<int>(_points.size()) - 1; }
    Vec3 Point(int index) const { return _points[static_cast<size_t>(std::clamp(index, 0, Pieces()))]; }
    // Beyond an end Point() repeats the end point, so the difference spans one piece there instead
    // of two and isn't halved.
    Vec3 Tangent(int index) const {
        const bool isEnd = index == 0 || index == Pieces();
        return (Point(index + 1) - Point(index - 1)) * (isEnd ? 1 : 0.5f);
    }
    Vec3 AtStep(float step) const {
        const float along = step / static_cast<float>(_resolution);
        // The very last step belongs to the last piece, with t = 1.
        const int piece = std::min(static_cast<int>(along), Pieces() - 1);
        const float t = along - static_cast<float>(piece), rest = 1 - t;
        return Lerp(Point(piece), Point(piece + 1), t * t * (3 - 2 * t)) +
               (Tangent(piece) * rest - Tangent(piece + 1) * t) * (t * rest);
    }

    std::vector<Vec3> _points;
    int _resolution = 1;
    std::vector<float> _lengths;  // from the start to each step
};

}  // namespace

Tween MoveAlong(Node& node, std::vector<Vec3> points, float seconds, int resolution) {
    auto show = [ref = Ref<Node>(node), points = std::move(points), resolution, path = Path()](float share,
                                                                                               bool isFirst) mutable {
        if (isFirst) {
            std::vector<Vec3> all = {ref->Position()};
            all.insert(all.end(), points.begin(), points.end());
            path = Path(std::move(all), resolution);
        }
        ref->SetPosition(path.At(share));
    };
    return detail::MakeTween(seconds, std::move(show)).BoundTo(node);
}

}  // namespace quenrel
