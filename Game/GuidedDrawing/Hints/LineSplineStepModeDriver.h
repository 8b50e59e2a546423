// Hints of lines to trace: each curve draws itself from its start to its end, a pale road with dots along its middle.
#pragma once

#include <vector>

#include "Engine/Async/Routine.h"
#include "Engine/Graphics/Renderer.h"
#include "Game/GuidedDrawing/Hints/ISplineStepModeDriver.h"

namespace quenrel {

class SplineStepHost;

class LineSplineStepModeDriver : public ISplineStepModeDriver, public ILineReferenceSource {
public:
    explicit LineSplineStepModeDriver(SplineStepHost& host) : _host(host) {}

    IHintReferenceSource& ReferenceSource() override { return *this; }
    void Render(int sortingOrder) override;
    void Hide() override;
    void Prewarm() override;

    int ReferenceId() const override;
    HintReferenceKind ReferenceKind() const override { return HintReferenceKind::Line; }
    bool IsReferenceReady() const override { return GetReferenceSplines() != nullptr; }
    Mat4 LocalToWorldMatrix() const override;
    const SplineContainer* GetReferenceSplines() const override;

private:
    // Kept for the next time.
    struct Line {
        Ref<LineRenderer> road, dots;
        std::vector<Vec3> points;
    };
    Line& GetOrCreateLine(size_t index);
    Routine DrawLineGradually(size_t index);

    SplineStepHost& _host;
    std::vector<Line> _lines;
    std::vector<Vec3> _rawPositions;
};

}  // namespace quenrel
