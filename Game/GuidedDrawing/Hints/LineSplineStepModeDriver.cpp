/*
 * Draws the curves of a step as growing lines, each a road and dots that share one set of points.
 * Render stops the old hint, turns each curve that has knots into points in world space, rounds
 * and thins them, and starts a routine on the host that hands them to the two renderers bit by
 * bit. The lines stay in a list and are used again by index. The routines read that list while
 * they run, so they have to be stopped before the points are written anew.
 */
#include "Game/GuidedDrawing/Hints/LineSplineStepModeDriver.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Game/GuidedDrawing/Hints/HintRenderResourcesProvider.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"

namespace quenrel {

namespace {

constexpr float kPointsPerUnit = 12;
// At 12 points a unit this is reached at a length of 100 units; a longer curve gets wider steps
// instead of more points.
constexpr int kMaxSplineSteps = 1200;
constexpr size_t kMaxFinalPoints = 1600;
constexpr float kDrawSpeed = 15;                       // world units a second
// Below the minimum a line waits, so that it isn't changed for a point or two; above the maximum
// the rest is left to later frames.
constexpr int kDrawBatchMin = 16, kDrawBatchMax = 96;  // points that a line grows by in a frame
constexpr float kRoadWidth = 0.52f;                    // stays visible beside the stroke that follows it
constexpr float kDotWidth = 0.08f;
// What lies below the road can still be seen.
struct Colors {
    Color road, dots;
};
constexpr Colors kOnPaper{{0.267f, 0.608f, 1, 0.22f}, {0.227f, 0.471f, 0.784f, 1}};
constexpr Colors kOnBlack{{0.267f, 0.608f, 1, 0.4f}, {0.804f, 0.922f, 1, 1}};

void SampleSpline(const Spline& spline, const Mat4& toWorld, std::vector<Vec3>& points) {
    // A length of 5 gives 60 steps and so 61 points, both ends included. Even a curve without
    // length gets 2 steps, which keeps the division below valid and gives SmoothCorners something
    // to work on.
    const int steps = std::clamp(RoundHalfEven(spline.Length() * kPointsPerUnit), 2, kMaxSplineSteps);
    points.clear();
    for (int i = 0; i <= steps; ++i) {
        const Vec3 point = spline.At(static_cast<float>(i) / static_cast<float>(steps));
        points.push_back(toWorld.Point(Vec3(point.XY())));
    }
}

// Cuts every corner at a quarter of its sides; the ends stay.
void SmoothCorners(const std::vector<Vec3>& source, std::vector<Vec3>& smooth) {
    // From n points it makes 2n: 3 become 6, and 1201 become 2402. The source must not be empty.
    smooth.clear();
    smooth.push_back(source.front());
    for (size_t i = 1; i < source.size(); ++i) {
        smooth.push_back(Lerp(source[i - 1], source[i], 0.25f));
        smooth.push_back(Lerp(source[i - 1], source[i], 0.75f));
    }
    smooth.push_back(source.back());
}

// Keeps every n-th point, and the last.
void CapPoints(std::vector<Vec3>& points) {
    // Rounded up, so that what is kept fits the limit: 2402 points give a stride of 2, which keeps
    // 1201, and the last one is added to them. Up to 1600 points the stride is 1 and nothing
    // changes.
    const size_t stride = (points.size() + kMaxFinalPoints - 1) / kMaxFinalPoints;
    if (stride < 2) return;
    // Copied first, because the loop moves points forward within the same list and the rest is cut
    // off.
    const Vec3 last = points.back();
    size_t kept = 0;
    for (size_t i = 0; i < points.size(); i += stride) points[kept++] = points[i];
    points.resize(kept);
    // The stride may have kept the last point already; a second one in the same place would be a
    // piece of line without length.
    if ((points.back() - last).LengthSquared() >= 1e-10f) points.push_back(last);
}

float LengthOf(const std::vector<Vec3>& points) {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    return length;
}

}  // namespace

int LineSplineStepModeDriver::ReferenceId() const { return _host.referenceId; }
Mat4 LineSplineStepModeDriver::LocalToWorldMatrix() const { return _host.GetNode().ToWorld(); }
const SplineContainer* LineSplineStepModeDriver::GetReferenceSplines() const { return _host.GetReferenceSplines(); }

void LineSplineStepModeDriver::Render(int sortingOrder) {
    Hide();
    const SplineContainer* container = GetReferenceSplines();
    if (!container) {
        LogError("The step '" + _host.GetNode().Name() + "' has no splines to show.");
        return;
    }
    size_t index = 0;
    for (const Spline& spline : container->splines) {
        // Such a curve takes no index, so the lines in use follow one another without gaps.
        if (spline.Knots().empty()) continue;
        Line& line = GetOrCreateLine(index);
        SampleSpline(spline, LocalToWorldMatrix(), _rawPositions);
        SmoothCorners(_rawPositions, line.points);
        CapPoints(line.points);
        for (LineRenderer* part : {line.road.Get(), line.dots.Get()}) {
            part->SetSortingLayer(_host.settings.SortingLayerName());
            part->SetSortingOrder(sortingOrder);
            // A line that was used before still has its old points and would show them in full
            // until the first new ones arrive.
            part->SetPositionCount(0);
            part->GetNode().SetActive(true);
        }
        const Colors& colors = _host.settings.LineType() == LineDrawnType::NeonLine ? kOnBlack : kOnPaper;
        line.road->SetColor(colors.road, colors.road);
        line.dots->SetColor(colors.dots, colors.dots);
        // The routine gets the index and not the line, since a later curve may make the list grow
        // and move its lines.
        _host.StartRoutine(DrawLineGradually(index));
        ++index;
    }
}

void LineSplineStepModeDriver::Hide() {
    _host.StopAllRoutines();
    for (const Line& line : _lines) {
        for (LineRenderer* part : {line.road.Get(), line.dots.Get()}) {
            if (part) part->GetNode().SetActive(false);
        }
    }
}

void LineSplineStepModeDriver::Prewarm() {
    const SplineContainer* container = GetReferenceSplines();
    // Render skips curves without knots, so this makes at least as many lines as it needs.
    for (size_t i = 0; container && i < container->splines.size(); ++i) GetOrCreateLine(i);
}

LineSplineStepModeDriver::Line& LineSplineStepModeDriver::GetOrCreateLine(size_t index) {
    if (index >= _lines.size()) _lines.resize(index + 1);
    Line& line = _lines[index];
    if (line.road && line.dots) return line;
    const auto create = [this](const char* name, float width, std::shared_ptr<Material> material) {
        Node& node = Node::Create(name, &_host.GetNode());
        node.SetActive(false);
        auto& part = node.Add<LineRenderer>();
        // The points have been through the node's matrix already; in local space it would be
        // applied to them twice.
        part.SetWorldSpace(true);
        part.SetWidth(width, width);
        part.SetTextureMode(LineRenderer::TextureMode::Tile);
        part.SetMaterial(std::move(material));
        return Ref<LineRenderer>(part);
    };
    line.road = create("HintRoad", kRoadWidth, HintRenderResourcesProvider::GetLineMaterial());
    line.dots = create("HintDots", kDotWidth, HintRenderResourcesProvider::GetDotsMaterial());
    return line;
}

Routine LineSplineStepModeDriver::DrawLineGradually(size_t index) {
    // A line of 30 units takes 2 seconds. The lower limit keeps the division by the duration valid
    // when all points lie in one place.
    const float duration = std::max(LengthOf(_lines[index].points) / kDrawSpeed, 0.01f);
    const int count = static_cast<int>(_lines[index].points.size());
    int drawn = 0;
    for (float shown = 0; drawn < count; co_await NextFrame{}) {
        shown += Time::Delta() / duration;
        // Never less than what is drawn, so a line doesn't shrink. With 722 points in 2 seconds at
        // 60 frames a second about 6 fall due in a frame, and the line grows by some 18 in every
        // third.
        const int due = std::clamp(static_cast<int>(shown * static_cast<float>(count)), drawn, count);
        // This still goes through the wait in the loop's header. The last points are exempt, as
        // fewer than 16 may be left.
        if (due - drawn < kDrawBatchMin && due < count) continue;
        const Line& line = _lines[index];
        const int next = std::min(due, drawn + kDrawBatchMax);
        for (LineRenderer* part : {line.road.Get(), line.dots.Get()}) {
            if (!part) co_return;
            part->SetPositionCount(next);
            for (int i = drawn; i < next; ++i) part->SetPosition(i, line.points[static_cast<size_t>(i)]);
        }
        drawn = next;
    }
}

}  // namespace quenrel
