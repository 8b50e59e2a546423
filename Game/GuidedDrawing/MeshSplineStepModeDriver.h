// Hints of shapes to colour in: an area that fades in, and running dashes along its edge.
#pragma once

#include <vector>

#include "Engine/Async/Prepared.h"
#include "Engine/Graphics/Renderer.h"
#include "Game/GuidedDrawing/HintShape.h"
#include "Game/GuidedDrawing/ISplineStepModeDriver.h"

namespace quenrel {

class SplineStepHost;

class MeshSplineStepModeDriver : public ISplineStepModeDriver, public IMeshReferenceSource {
public:
    explicit MeshSplineStepModeDriver(SplineStepHost& host) : _host(host) {}

    IHintReferenceSource& ReferenceSource() override { return *this; }
    // At once when the shapes are prepared, else as soon as they are.
    void Render(int sortingOrder) override;
    void Hide() override;
    void Prewarm() override { PrepareShapes(); }

    int ReferenceId() const override;
    HintReferenceKind ReferenceKind() const override { return HintReferenceKind::Mesh; }
    bool IsReferenceReady() const override;
    Mat4 LocalToWorldMatrix() const override;
    // Of each closed curve the area, then the band along its edge. Waits for them. They are there whether the hint is
    // shown or not: a step is scored also after it is left.
    ReferenceMeshes GetReferenceMeshes() const override;

private:
    struct PreparedShape {
        std::vector<Knot> knots;  // of the curve that it was made from
        std::shared_ptr<Prepared<HintShape>> shape;
    };
    void PrepareShapes() const;
    Task<> RenderAsync(int sortingOrder, int stamp);
    void ShowShape(const HintShape& shape, int sortingOrder);
    MeshRenderer& TakeRenderer(const HintMesh& mesh, const std::shared_ptr<Material>& material);

    SplineStepHost& _host;
    mutable std::vector<PreparedShape> _shapes;
    std::vector<Ref<MeshRenderer>> _renderers;  // kept for the next time
    size_t _shown = 0;                          // so many of them are in use
    std::shared_ptr<int> _renderStamp = std::make_shared<int>(0);  // goes up with each change of what should be shown
};

}  // namespace quenrel
