/*
 * Forwards replay calls to the wrapped engine line, each behind a check of the reference, so that
 * calls on an empty reference do nothing.
 */
#include "Game/DrawScripts/Strokes/LineRendererReplayAdapter.h"

#include "Game/DrawScripts/Strokes/LineDataForSave.h"

namespace quenrel {

void LineRendererReplayAdapter::SetPositionCount(int count) {
    if (_line) _line->SetPositionCount(count);
}

void LineRendererReplayAdapter::SetPosition(int index, Vec3 position) {
    if (_line) _line->SetPosition(index, position);
}

void LineRendererReplayAdapter::SetPositions(std::span<const Vec3> positions) {
    if (_line) _line->SetPositions({positions.begin(), positions.end()});
}

void LineRendererReplayAdapter::ApplyFromSave(const LineDataForSave& saved) {
    if (!_line) return;
    // A save holds one color and one width, so both ends get the same value and the line doesn't
    // taper.
    _line->SetColor(saved.LineColor, saved.LineColor);
    _line->SetWidth(saved.LineWidth, saved.LineWidth);
    _line->SetSortingLayer(saved.SortingLayerName);
    _line->SetSortingOrder(saved.SortingOrder);
}

}  // namespace quenrel
