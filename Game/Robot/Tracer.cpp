/*
 * Plays a player's finger for the present step of a guided drawing. Trace waits for a step, copies
 * what it needs, flattens the splines into paths in the world and turns these into strokes by
 * kind: PixelWays for pixel brushes, rows and then edges for shapes, the path itself for lines.
 * Strokes are wobbled in world units; Draw then cuts them to their share and turns them into
 * pixels.
 */
#include "Game/Robot/Tracer.h"

#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/UI/Pointer.h"
#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Robot/PixelWays.h"

namespace quenrel {

namespace {

constexpr float kFlatness = 0.001f;                              // world units: a hand draws round
constexpr double kCameraGlide = 1.1;                             // seconds
constexpr float kLineSpeed = 1000, kFillSpeed = 3000;            // pixels a second
constexpr float kRowHeight = 0.6f;                               // of a brush's width
constexpr std::array<float, 3> kAcrossBrush = {-0.4f, 0, 0.4f};  // where a brush must be inside the shape

using Way = std::vector<Vec2>;
using Span = std::pair<float, float>;

// Where a row runs through the shape, from left to right.
std::vector<Span> SpansAt(const Way& shape, float y) {
    std::vector<float> crossings;
    for (size_t i = 0; i < shape.size(); ++i) {
        const Vec2 a = shape[i], b = shape[(i + 1) % shape.size()];
        // Both ends are tested with the same <=, so an outline that passes through a corner on the
        // row counts once, and level edges, which would divide by zero, don't count.
        if ((a.y <= y) != (b.y <= y)) crossings.push_back(Lerp(a.x, b.x, (y - a.y) / (b.y - a.y)));
    }
    std::ranges::sort(crossings);
    std::vector<Span> spans;
    // A closed outline crosses a row an even number of times, so the sorted crossings pair up: 0,
    // 1, 3, 4 gives 0 to 1 and 3 to 4.
    for (size_t i = 0; i + 1 < crossings.size(); i += 2) spans.emplace_back(crossings[i], crossings[i + 1]);
    return spans;
}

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

// Along the inside of the edge, where the brush just touches it.
std::vector<Way> EdgeStrokes(const Way& shape, float width) {
    constexpr float kStep = 0.06f;
    float area = 0;
    for (size_t i = 0; i < shape.size(); ++i) area += Cross(shape[i], shape[(i + 1) % shape.size()]);
    std::vector<Way> strokes(1);
    for (size_t i = 0; i < shape.size(); ++i) {
        const Vec2 a = shape[i], b = shape[(i + 1) % shape.size()];
        const Vec2 inwards = (b - a).Normalized().Perpendicular() * (area > 0 ? width / 2 : -width / 2);
        const int steps = static_cast<int>(Distance(a, b) / kStep) + 1;
        for (int step = 0; step < steps; ++step) {
            const Vec2 p = Lerp(a, b, static_cast<float>(step) / static_cast<float>(steps)) + inwards;
            // The point lies half a width from its own edge, and 0.49 leaves room for rounding.
            // Points nearer than that to another edge, as in a corner, are left out; once such a
            // point is over a quarter of the width from the last one kept, the stroke ends.
            if (DistanceTo(shape, p) > 0.49f * width) {
                strokes.back().push_back(p);
            } else if (!strokes.back().empty() && Distance(strokes.back().back(), p) > width / 4) {
                strokes.emplace_back();
            }
        }
    }
    std::erase_if(strokes, [](const Way& stroke) { return stroke.size() < 3; });
    return strokes;
}

// Rows that a brush of this width can take without leaving the shape, joined to one stroke where they lie together.
std::vector<Way> FillStrokes(const Way& shape, float width) {
    const auto [low, high] = std::ranges::minmax(shape, {}, &Vec2::y);
    std::vector<Way> strokes;
    std::vector<Span> before;
    // Half a width below the top, or the middle of a shape lower than the brush. From 0 to 2 with
    // a width of 1, the rows are at 1.5, 0.9 and 0.3; the last stays empty, since its lowest
    // probe, at -0.1, is outside.
    const float first = std::max(high.y - width / 2, high.y - (high.y - low.y) / 2);
    bool leftwards = false;
    for (float y = first; y > low.y; y -= kRowHeight * width) {
        std::vector<Span> row{{-1e6f, 1e6f}};
        for (const float off : kAcrossBrush) row = Common(row, SpansAt(shape, y + off * width));
        for (const auto& [left, right] : row) {
            const float inset = std::min(width / 2, (right - left) / 2);
            Way across{{left + inset, y}, {right - inset, y}};
            if (leftwards) std::swap(across[0], across[1]);
            // Joined only if one span follows one span and they overlap; then strokes.back() is
            // sure to hold the row before.
            const bool goesOn = row.size() == 1 && before.size() == 1 && !Common(row, before).empty();
            if (!goesOn) strokes.emplace_back();
            strokes.back().insert(strokes.back().end(), across.begin(), across.end());
        }
        leftwards = !leftwards;
        before = row;
    }
    return strokes;
}

// A stroke can't begin on top of a tool: begin at the other end, or somewhere else on a closed line.
void BeginBesideTools(Way& stroke, bool isClosed, const Camera& camera) {
    const auto isCovered = [&](Vec2 point) { return Pointer::IsOverUi(camera.WorldToScreen(point)); };
    if (!isCovered(stroke.front())) return;
    if (!isClosed) return (void)std::ranges::reverse(stroke);
    // The last point is taken to repeat the first, so it goes before the rotation, and the new
    // first point is repeated after it: A, B, C, A with A covered becomes B, C, A, B. If all are
    // covered, the order stays.
    stroke.pop_back();
    std::ranges::rotate(stroke, std::ranges::find_if_not(stroke, isCovered));
    stroke.push_back(stroke.front());
}

// A child's hand strays to either side of its way, a few times along each line, by up to so many world units.
void Wobble(Way& stroke, float wobble) {
    // The shift depends on the place alone, so neighbours move alike and a closed line stays
    // closed. Each axis gives at most wobble / sqrt(2), both together at most wobble.
    for (Vec2& p : stroke) p += Vec2(std::sin(3 * (p.x + p.y)), std::sin(4 * (p.y - p.x))) * (wobble / std::sqrt(2.0f));
}

void Draw(Robot& robot, const Way& stroke, float share, const Camera& camera, float speed) {
    float length = 0;
    for (size_t i = 1; i < stroke.size(); ++i) length += Distance(stroke[i - 1], stroke[i]);
    float left = length * share;
    std::vector<Vec2> pixels{camera.WorldToScreen(stroke.front())};
    for (size_t i = 1; i < stroke.size() && left > 0; ++i) {
        const float way = Distance(stroke[i - 1], stroke[i]);
        // The last segment is cut where the share runs out: with segments of 6 and 4 and a share
        // of 0.8, the second is drawn to its half. Points on the same spot are skipped, as their
        // distance is a divisor.
        if (way > 0) pixels.push_back(camera.WorldToScreen(Lerp(stroke[i - 1], stroke[i], std::min(1.0f, left / way))));
        left -= way;
    }
    robot.Draw(Robot::Tool::Finger, pixels, speed);
}

const Step* PresentStep() {
    auto* session = World::Current().Find<GuidedDrawingSession>();
    const Step* step = session && session->StepManager() ? session->StepManager()->CurrentStep() : nullptr;
    return step && step->StepHost ? step : nullptr;
}

}  // namespace

void Trace(Robot& robot, float exactness, float wobble) {
    for (const double end = Time::Now() + 10; !PresentStep() && Time::Now() < end;) robot.Step();
    robot.Sleep(kCameraGlide);  // to the hint
    // Asked anew, since the step may have ended during the sleep.
    const Step* step = PresentStep();
    if (!step) throw RobotError("nothing is being drawn");
    // Copies, since a match's time may run out in the middle of a stroke and take the step and its scene along.
    const Ref<Camera> camera = Camera::Main();
    const HintSettings brush = step->StepHost->settings;
    const std::vector<Spline> splines = step->StepHost->GetReferenceSplines()->splines;
    const bool isShape = step->StepHost->ReferenceKind() == HintReferenceKind::Mesh;
    std::vector<Way> paths;
    for (const Spline& spline : splines) {
        Way& path = paths.emplace_back();
        for (const Vec3 point : spline.Flatten(kFlatness))
            path.push_back(step->StepHost->GetNode().WorldPoint(point).XY());
    }
    const auto fill = [&](std::vector<Way> strokes) {
        for (Way& stroke : strokes) {
            Wobble(stroke, wobble);
            if (camera) Draw(robot, stroke, exactness, *camera, kFillSpeed);
        }
    };
    if (brush.LineType() == LineDrawnType::Pixel) return fill(PixelWays(paths, brush.pixelBrushSize).strokes);

    const float width = brush.lineWidth * kInkWidthMul;
    for (size_t i = 0; i < paths.size() && camera; ++i) {
        Way& path = paths[i];
        if (isShape) {
            // The rows can leave notches and gaps along the outline, which the strokes along the
            // edge then cover.
            fill(FillStrokes(path, width));
            fill(EdgeStrokes(path, width));
        } else {
            // Wobbled first, so that the test for tools sees the points that are drawn.
            Wobble(path, wobble);
            BeginBesideTools(path, splines[i].IsClosed(), *camera);
            Draw(robot, path, exactness, *camera, kLineSpeed);
        }
    }
}

}  // namespace quenrel
