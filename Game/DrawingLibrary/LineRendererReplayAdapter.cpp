/*
 * Forwards point counts and positions to the line it holds; while there is no line, a call is
 * dropped and nothing is kept for later.
 */
#include "Game/DrawingLibrary/LineRendererReplayAdapter.h"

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

}  // namespace quenrel
