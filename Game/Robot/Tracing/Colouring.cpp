/*
 * Works out the strokes that colour an outline, and keeps no state between calls. LevelRows cuts
 * the outline at three heights for each row, keeps the spans that all three share and links them
 * to and fro. FillStrokes gets its slant by turning the outline, asking for level rows and turning
 * these back. EdgeStrokes follows the outline half a width inside it.
 */
#include "Game/Robot/Tracing/Colouring.h"

#include <algorithm>
#include <array>
#include <limits>

namespace quenrel {

namespace {

constexpr float kRowHeight = 0.6f;                               // of a brush's width
constexpr std::array<float, 3> kAcrossBrush = {-0.4f, 0, 0.4f};  // where a brush must be inside the shape

using Span = std::pair<float, float>;

// Where a row runs through the shape, from left to right.
std::vector<Span> SpansAt(const Way& shape, float y) {
    std::vector<float> crossings;
    for (size_t i = 0; i < shape.size(); ++i) {
        const Vec2 a = shape[i], b = shape[(i + 1) % shape.size()];
        if ((a.y <= y) != (b.y <= y)) crossings.push_back(Lerp(a.x, b.x, (y - a.y) / (b.y - a.y)));
    }
    std::ranges::sort(crossings);
    std::vector<Span> spans;
    for (size_t i = 0; i + 1 < crossings.size(); i += 2) spans.emplace_back(crossings[i], crossings[i + 1]);
    return spans;
}

// The parts that lie in both lists: 0 to 4 and 2 to 6 give 2 to 4. Spans that merely touch give
// nothing.
std::vector<Span> Common(const std::vector<Span>& a, const std::vector<Span>& b) {
    std::vector<Span> common;
    for (const Span& one : a) {
        for (const Span& other : b) {
            const Span both{std::max(one.first, other.first), std::min(one.second, other.second)};
            if (both.first < both.second) common.push_back(both);
        }
    }
    return common;
}

float DistanceTo(const Way& shape, Vec2 p) {
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i < shape.size(); ++i) {
        nearest = std::min(nearest, SquaredDistanceToSegment(p, shape[i], shape[(i + 1) % shape.size()]));
    }
    return std::sqrt(nearest);
}

// Rows that a brush of this width can take without leaving the shape, joined to one stroke where they lie together.
std::vector<Way> LevelRows(const Way& shape, float width) {
    const auto [low, high] = std::ranges::minmax(shape, {}, &Vec2::y);
    std::vector<Way> strokes;
    std::vector<Span> before;
    const float first = std::max(high.y - width / 2, high.y - (high.y - low.y) / 2);
    bool leftwards = false;
    for (float y = first; y > low.y; y -= kRowHeight * width) {
        std::vector<Span> row{{-1e6f, 1e6f}};
        for (const float off : kAcrossBrush) row = Common(row, SpansAt(shape, y + off * width));
        for (const auto& [left, right] : row) {
            // A span narrower than the brush gets both ends in its middle: 0 to 0.6 with a width
            // of 1 gives 0.3 twice.
            const float inset = std::min(width / 2, (right - left) / 2);
            Way across{{left + inset, y}, {right - inset, y}};
            if (leftwards) std::swap(across[0], across[1]);
            const bool goesOn = row.size() == 1 && before.size() == 1 && !Common(row, before).empty();
            if (!goesOn) strokes.emplace_back();
            strokes.back().insert(strokes.back().end(), across.begin(), across.end());
        }
        leftwards = !leftwards;
        // An empty row is remembered too, so that the next one begins a new stroke instead of
        // crossing the gap.
        before = row;
    }
    return strokes;
}

// Turns about the origin of the coordinates, not the middle of the way, so that strokes turned by
// the opposite angle land back on the shape they came from.
void Turn(Way& way, float radians) {
    for (Vec2& p : way) p = p * std::cos(radians) + p.Perpendicular() * std::sin(radians);
}

}  // namespace

std::vector<Way> EdgeStrokes(const Way& shape, float width) {
    constexpr float kStep = 0.06f;
    float area = 0;
    // Adds up to twice the signed area; only the sign is used, to tell which side of an edge is
    // inside, whichever way round the outline runs.
    for (size_t i = 0; i < shape.size(); ++i) area += Cross(shape[i], shape[(i + 1) % shape.size()]);
    std::vector<Way> strokes(1);
    for (size_t i = 0; i < shape.size(); ++i) {
        const Vec2 a = shape[i], b = shape[(i + 1) % shape.size()];
        const Vec2 inwards = (b - a).Normalized().Perpendicular() * (area > 0 ? width / 2 : -width / 2);
        // An edge of 1 unit gets 17 steps of about 0.059. Its end is left out, being the first
        // point of the next edge.
        const int steps = static_cast<int>(Distance(a, b) / kStep) + 1;
        for (int step = 0; step < steps; ++step) {
            const Vec2 p = Lerp(a, b, static_cast<float>(step) / static_cast<float>(steps)) + inwards;
            if (DistanceTo(shape, p) > 0.49f * width) {
                strokes.back().push_back(p);
            } else if (!strokes.back().empty() && Distance(strokes.back().back(), p) > width / 4) {
                strokes.emplace_back();
            }
        }
    }
    // This also removes the empty stroke that remains when the last points were left out, or when
    // the brush fits nowhere.
    std::erase_if(strokes, [](const Way& stroke) { return stroke.size() < 3; });
    return strokes;
}

std::vector<Way> FillStrokes(Way shape, float width, float slant) {
    Turn(shape, -slant);
    std::vector<Way> strokes = LevelRows(shape, width);
    for (Way& stroke : strokes) Turn(stroke, slant);
    return strokes;
}

}  // namespace quenrel
