/*
 * Scores a drawn line against a figure by the share of points that lie within a radius of the
 * other shape. The figure's splines are sampled into dots in world space; accuracy asks how many
 * dots the line covers, and ShareOnFigure asks the reverse.
 */
#include "Game/DadiZaze/Rules/DotCoverageEvaluator.h"

#include "Engine/Scene/Node.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"

namespace quenrel {

namespace {

std::vector<Vec3> DotsOf(const SplineContainer* figure, int steps) {
    std::vector<Vec3> dots;
    if (!figure) return dots;
    for (const Spline& spline : figure->splines) {
        // Both ends are included: 10 steps give 11 dots per spline, and 0 steps give just the
        // start.
        for (int i = 0; i <= steps; ++i) {
            const Vec3 dot = spline.At(static_cast<float>(i) / static_cast<float>(std::max(steps, 1)));
            dots.emplace_back(figure->GetNode().WorldPoint(dot).XY());
        }
    }
    return dots;
}

float SquaredDistanceToLine(Vec3 point, std::span<const Vec3> line) {
    // Needs at least one point, which the caller checks. Starting from the first lets a single tap
    // count as a line.
    float nearest = (point - line.front()).LengthSquared();
    for (size_t i = 1; i < line.size(); ++i) {
        nearest = std::min(nearest, SquaredDistanceToSegment(point, line[i - 1], line[i]));
    }
    return nearest;
}

}  // namespace

DotCoverageEvaluator::DotCoverageEvaluator(float radius) {
    // A zero or negative radius becomes a tiny one.
    radius = std::max(radius, 0.001f);
    _radiusSquared = radius * radius;
}

float DotCoverageEvaluator::EvaluateAccuracy(std::span<const Vec3> drawn, std::span<const Vec3> referencePoints) const {
    if (drawn.empty() || referencePoints.empty()) return 0;
    const auto covered = std::ranges::count_if(
        referencePoints, [&](Vec3 dot) { return SquaredDistanceToLine(dot, drawn) <= _radiusSquared; });
    return static_cast<float>(covered) / static_cast<float>(referencePoints.size());
}

float DotCoverageEvaluator::EvaluateAccuracy(std::span<const Vec3> drawn, const SplineContainer* figure,
                                             int steps) const {
    return EvaluateAccuracy(drawn, DotsOf(figure, steps));
}

float DotCoverageEvaluator::ShareOnFigure(std::span<const Vec3> drawn, const SplineContainer* figure, int steps) const {
    constexpr float kStep = 0.1f;
    // The roles are swapped: the figure's dots serve as the line, and the drawn points are
    // counted. Even spacing makes the share follow length, not how densely the stroke was
    // recorded.
    return EvaluateAccuracy(DotsOf(figure, steps), GeometryUtils::ResampleUniform(drawn, kStep));
}

}  // namespace quenrel
