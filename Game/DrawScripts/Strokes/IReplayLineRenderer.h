// One recorded stroke that is being shown again, whatever draws it. Once its node is destroyed it isn't valid any more,
// and everything else does nothing.
#pragma once

#include <span>

#include "Engine/Base/Math.h"

namespace quenrel {

class LineMeshRenderer;
class LineRenderer;
class Node;
class Renderer;
struct LineDataForSave;

class IReplayLineRenderer {
public:
    virtual ~IReplayLineRenderer() = default;
    virtual Node* SceneObject() const = 0;
    bool IsValid() const { return SceneObject() != nullptr; }

    virtual int PositionCount() const = 0;
    virtual void SetPositionCount(int count) = 0;
    virtual Vec3 GetPosition(int index) const = 0;
    virtual void SetPosition(int index, Vec3 position) = 0;
    virtual void SetPositions(std::span<const Vec3> positions) = 0;
    virtual void Clear() = 0;

    // Between the two, points may come one by one and are shown when RebuildIfNeeded says so, perhaps a little more
    // roughly. EndBatch leaves the line as good as it gets. Plain lines show every point at once and need neither.
    virtual bool SupportsBatchRebuild() const = 0;
    virtual void BeginBatch() = 0;
    virtual void EndBatch() = 0;
    virtual void RebuildIfNeeded() = 0;

    // Takes over the colour, the width as it stands, and the place in the drawing order.
    virtual void ApplyFromSave(const LineDataForSave& saved) = 0;

    virtual LineRenderer* TryGetLineRenderer() const = 0;  // one of these two
    virtual LineMeshRenderer* TryGetLineMeshRenderer() const = 0;
    virtual Renderer* GetPrimaryRendererOrNull() const = 0;  // what is seen
};

}  // namespace quenrel
