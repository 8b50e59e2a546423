// A step of a drawing template. It sits on the node that has the step's curves.
#pragma once

#include <memory>

#include "Game/GuidedDrawing/Hints/SplineStepHostBase.h"

namespace quenrel {

class ISplineStepModeDriver;

// Lines to trace, or shapes to colour in.
enum class UnifiedSplineHintMode { Line = 0, Mesh = 1 };

class SplineStepHost : public SplineStepHostBase {
public:
    UnifiedSplineHintMode mode = UnifiedSplineHintMode::Line;
    // Names the reference to whoever scores it. The places where shapes are tested depend on it, so a drawing gives
    // its steps ids that are the same in every run; never 0.
    int referenceId = InstanceId();

    SplineStepHost();
    ~SplineStepHost() override;

    HintReferenceKind ReferenceKind() override;
    IHintReferenceSource* GetReferenceSource() override;
    const SplineContainer* GetReferenceSplines() const override;

    // A hidden host shows its hint as soon as it can be seen.
    void Render(int sortingOrder) override;
    void Hide() override;
    void Prewarm() override;

    void OnEnabled() override;
    void OnDestroyed() override;

private:
    ISplineStepModeDriver& Driver();

    std::unique_ptr<ISplineStepModeDriver> _driver;
    UnifiedSplineHintMode _driverMode = UnifiedSplineHintMode::Line;
    std::optional<int> _deferredSortingOrder;
};

}  // namespace quenrel
