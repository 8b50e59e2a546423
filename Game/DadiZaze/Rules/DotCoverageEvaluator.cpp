#include "Game/DadiZaze/Rules/DotCoverageEvaluator.h"

#include "Engine/Scene/Node.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"

namespace quenrel {

DotCoverageEvaluator::DotCoverageEvaluator(float radius) {
    radius = std::max(radius, 0.001f);
    _radiusSquared = radius * radius;
}

float DotCoverageEvaluator::EvaluateAccuracy(std::span<const Vec3> drawn, std::span<const Vec3> referencePoints) const {
    if (referencePoints.empty()) return 0;
    const auto covered = std::ranges::count_if(referencePoints, [&](Vec3 dot) {
        return std::ranges::any_of(drawn, [&](Vec3 point) { return (point - dot).LengthSquared() <= _radiusSquared; });
    });
    return static_cast<float>(covered) / static_cast<float>(referencePoints.size());
}

float DotCoverageEvaluator::EvaluateAccuracy(std::span<const Vec3> drawn, const SplineContainer* figure,
                                             int steps) const {
    if (!figure) return 0;
    std::vector<Vec3> dots;
    for (const Spline& spline : figure->splines) {
        for (int i = 0; i <= steps; ++i) {
            const Vec3 dot = spline.At(static_cast<float>(i) / static_cast<float>(std::max(steps, 1)));
            dots.emplace_back(figure->GetNode().WorldPoint(dot).XY());
        }
    }
    return EvaluateAccuracy(drawn, dots);
}

}  // namespace quenrel
