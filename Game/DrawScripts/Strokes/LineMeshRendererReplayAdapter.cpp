/*
 * Passes replay calls on to a LineMeshRenderer and decides when and how finely its mesh is built.
 * Changes only mark the mesh as outdated; RebuildIfNeeded then builds it. Ribbons are built the
 * same way in or out of a batch, while stamps get an interim build during a batch and the final,
 * compacted one after it.
 */
#include "Game/DrawScripts/Strokes/LineMeshRendererReplayAdapter.h"

#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/LineDataForSave.h"

namespace quenrel {

Node* LineMeshRendererReplayAdapter::SceneObject() const { return _line ? &_line->GetNode() : nullptr; }

void LineMeshRendererReplayAdapter::SetPositionCount(int count) {
    if (!_line) return;
    _line->SetPositionCount(count);
    _needRebuild = true;
}

void LineMeshRendererReplayAdapter::SetPosition(int index, Vec3 position) {
    if (!_line) return;
    _line->SetPosition(index, position);
    _needRebuild = true;
}

void LineMeshRendererReplayAdapter::SetPositions(std::span<const Vec3> positions) {
    if (!_line) return;
    _line->SetPositions(positions);
    _needRebuild = true;
}

void LineMeshRendererReplayAdapter::Clear() {
    if (_line) _line->Clear();
    _needRebuild = false;
}

void LineMeshRendererReplayAdapter::BeginBatch() {
    // Batches don't nest: a second BeginBatch does nothing, and the first EndBatch ends the batch.
    if (_batchActive || !_line) return;
    _batchActive = true;
    _needRebuild = false;
    // Off until EndBatch, so that RebuildIfNeeded sets the pace while points come in one by one.
    _line->autoRebuild = false;
    if (_line->IsStampMode()) {
        _line->SetStampLivePreviewMode(LineDrawnTypeUtility::ShouldUseStampLivePreview(_lineType));
    }
}

void LineMeshRendererReplayAdapter::RebuildIfNeeded() {
    if (!_needRebuild || !_line) return;
    if (!_line->IsStampMode()) {
        _line->Rebuild();
    } else if (!_batchActive) {
        _line->RebuildFinalAndCompact();
    } else {
        // The final build is still to come, so it stays needed.
        LineDrawnTypeUtility::ShouldUseStampLivePreview(_lineType) ? _line->RebuildLivePreview() : _line->Rebuild();
        return;
    }
    _needRebuild = false;
}

void LineMeshRendererReplayAdapter::EndBatch() {
    if (!_batchActive || !_line) return;
    _batchActive = false;
    // Stamps are built even when nothing is marked, since the batch may have left only a preview.
    // Preview mode has to be off before the final build.
    if (_line->IsStampMode()) {
        _line->SetStampLivePreviewMode(false);
        _line->RebuildFinalAndCompact();
    } else if (_needRebuild) {
        _line->Rebuild();
    }
    _needRebuild = false;
    _line->autoRebuild = true;
}

void LineMeshRendererReplayAdapter::ApplyFromSave(const LineDataForSave& saved) {
    if (!_line) return;
    _line->SetStartColor(saved.LineColor);
    _line->SetEndColor(saved.LineColor);
    _line->SetStartWidth(saved.LineWidth);
    _line->SetEndWidth(saved.LineWidth);
    _line->SetSortingLayerName(saved.SortingLayerName);
    _line->SetSortingOrder(saved.SortingOrder);
    // The new look is only noted here; the mesh follows at the next RebuildIfNeeded or at the end
    // of a batch.
    _needRebuild = true;
}

Renderer* LineMeshRendererReplayAdapter::GetPrimaryRendererOrNull() const {
    return _line && _line->Stroke() ? _line->Stroke()->Renderer() : nullptr;
}

}  // namespace quenrel
