/*
 * Lets replays drive a LineMeshRenderer through the common replay interface. Setters mark the mesh
 * as outdated, and the rebuild calls act on that mark and on whether a batch is running.
 */
#pragma once

#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Strokes/IReplayLineRenderer.h"

namespace quenrel {

// Over a stroke of the drawing engine, whose triangles are built when asked for.
class LineMeshRendererReplayAdapter : public IReplayLineRenderer {
public:
    LineMeshRendererReplayAdapter(LineMeshRenderer& line, LineDrawnType lineType) : _line(line), _lineType(lineType) {}

    Node* SceneObject() const override;
    int PositionCount() const override { return _line ? _line->PositionCount() : 0; }
    void SetPositionCount(int count) override;
    Vec3 GetPosition(int index) const override { return _line ? _line->GetPosition(index) : Vec3(); }
    void SetPosition(int index, Vec3 position) override;
    void SetPositions(std::span<const Vec3> positions) override;
    void Clear() override;
    bool SupportsBatchRebuild() const override { return true; }
    void BeginBatch() override;
    void EndBatch() override;
    void RebuildIfNeeded() override;
    void ApplyFromSave(const LineDataForSave& saved) override;
    LineRenderer* TryGetLineRenderer() const override { return nullptr; }
    LineMeshRenderer* TryGetLineMeshRenderer() const override { return _line.Get(); }
    Renderer* GetPrimaryRendererOrNull() const override;

private:
    // Not owned. Methods test it before use, so that calls do nothing or return an empty value
    // once the line is gone.
    Ref<LineMeshRenderer> _line;
    LineDrawnType _lineType;
    bool _batchActive = false;
    // Set by changes to points or style, and cleared by a full build or by Clear. A stamp build
    // within a batch leaves it set.
    bool _needRebuild = false;
};

}  // namespace quenrel
