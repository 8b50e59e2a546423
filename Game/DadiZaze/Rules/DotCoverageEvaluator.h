// How much of a figure a stroke passes near, 0 to 1. What the stroke does elsewhere doesn't lower it. A stroke is the
// line through its points: how many there are depends on the machine.
#pragma once

#include <span>

#include "Engine/Base/Math.h"

namespace quenrel {

class SplineContainer;

class ISpellEvaluator {
public:
    virtual ~ISpellEvaluator() = default;
    virtual float EvaluateAccuracy(std::span<const Vec3> drawn, std::span<const Vec3> referencePoints) const = 0;
    // Against steps + 1 points of every spline, both ends among them.
    virtual float EvaluateAccuracy(std::span<const Vec3> drawn, const SplineContainer* figure, int steps) const = 0;
    // How much of the stroke runs along the figure: little of a scribble, though it may pass near all of it.
    virtual float ShareOnFigure(std::span<const Vec3> drawn, const SplineContainer* figure, int steps) const = 0;
};

class DotCoverageEvaluator : public ISpellEvaluator {
public:
    explicit DotCoverageEvaluator(float radius);  // world units

    float EvaluateAccuracy(std::span<const Vec3> drawn, std::span<const Vec3> referencePoints) const override;
    float EvaluateAccuracy(std::span<const Vec3> drawn, const SplineContainer* figure, int steps) const override;
    float ShareOnFigure(std::span<const Vec3> drawn, const SplineContainer* figure, int steps) const override;

private:
    float _radiusSquared;
};

}  // namespace quenrel
