/*
 * Lets replay code drive an engine line through the same interface as a mesh line. Edits go
 * straight to the line, so there is nothing to collect or rebuild.
 */
#pragma once

#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Strokes/IReplayLineRenderer.h"

namespace quenrel {

// Over the engine's plain line, which always shows what it was given.
class LineRendererReplayAdapter : public IReplayLineRenderer {
public:
    explicit LineRendererReplayAdapter(LineRenderer& line) : _line(line) {}

    Node* SceneObject() const override { return _line ? &_line->GetNode() : nullptr; }
    int PositionCount() const override { return _line ? _line->PositionCount() : 0; }
    void SetPositionCount(int count) override;
    // Like the other getters, answers with a default when the reference is empty. The index isn't
    // checked here.
    Vec3 GetPosition(int index) const override { return _line ? _line->Position(index) : Vec3(); }
    void SetPosition(int index, Vec3 position) override;
    void SetPositions(std::span<const Vec3> positions) override;
    void Clear() override { SetPositionCount(0); }
    // Matches the empty batch and rebuild methods below: callers may still call them in the usual
    // order, without effect.
    bool SupportsBatchRebuild() const override { return false; }
    void BeginBatch() override {}
    void EndBatch() override {}
    void RebuildIfNeeded() override {}
    void ApplyFromSave(const LineDataForSave& saved) override;
    LineRenderer* TryGetLineRenderer() const override { return _line.Get(); }
    LineMeshRenderer* TryGetLineMeshRenderer() const override { return nullptr; }
    Renderer* GetPrimaryRendererOrNull() const override { return _line.Get(); }

private:
    // Can become empty, so it is tested before each use that follows the pointer.
    Ref<LineRenderer> _line;
};

}  // namespace quenrel
