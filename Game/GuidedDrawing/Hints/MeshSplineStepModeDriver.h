// Hints of shapes to colour in: an area that fades in, with running dashes along its edge.
#pragma once

#include <vector>

#include "Engine/Async/Prepared.h"
#include "Engine/Async/Routine.h"
#include "Engine/Graphics/Renderer.h"
#include "Game/GuidedDrawing/Hints/HintShape.h"
#include "Game/GuidedDrawing/Hints/ISplineStepModeDriver.h"

namespace quenrel {

class SplineStepHost;

class MeshSplineStepModeDriver : public ISplineStepModeDriver, public IMeshReferenceSource {
public:
    explicit MeshSplineStepModeDriver(SplineStepHost& host) : _host(host) {}

    IHintReferenceSource& ReferenceSource() override { return *this; }
    void Render(int sortingOrder) override;  // at once when the shapes are prepared, else as soon as they are
    void Hide() override;
    void Prewarm() override;
    // The areas alone, in the step's own colour, and all of it before this returns. False without curves.
    bool RenderFullFast(int sortingOrder);

    int ReferenceId() const override;
    HintReferenceKind ReferenceKind() const override { return HintReferenceKind::Mesh; }
    bool IsReferenceReady() const override;
    Mat4 LocalToWorldMatrix() const override;
    // Of each closed curve the area, then the band along its edge. They are there whether the hint is shown or not, so
    // that any step can be scored at any time.
    ReferenceMeshes GetReferenceMeshes() override;

private:
    using Shape = std::shared_ptr<Prepared<HintShape>>;

    bool HasSplines() const;
    void PrepareShapes();
    Routine ShowShapes(int sortingOrder);
    MeshRenderer& ShowFill(const HintShape& shape, int sortingOrder);
    MeshRenderer& Show(const HintMesh& mesh, const std::shared_ptr<Material>& material);
    MeshRenderer& GetOrCreateRenderer(size_t index);

    SplineStepHost& _host;
    // A copy of the closed curves that never changes, and the shape of each, worked out from it in the background.
    std::shared_ptr<const std::vector<Spline>> _curves;
    std::vector<Shape> _shapes;
    std::vector<Ref<MeshRenderer>> _renderers;  // kept for the next time
    size_t _shown = 0;                          // so many of them can be seen
};

}  // namespace quenrel
