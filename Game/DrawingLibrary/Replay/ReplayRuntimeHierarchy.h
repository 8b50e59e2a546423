// Where a replay's strokes hang in the scene. Each participant has a root with a node for every step, just as a drawing
// in progress has, so that the final animation finds the same parts:
//
//   ReplayLocalRoot, ReplayOpponentRoot_0 ...
//       Step_00
//           the step's lines
//           Tilemap      its pixels, if it has any
#pragma once

#include <span>

#include "Game/DrawingLibrary/Replay/ReplayParticipantContext.h"

namespace quenrel {

class ReplayRuntimeHierarchy {
public:
    // An empty root for each, in place of the one it had.
    void InitializeParticipantsRuntime(std::span<ReplayParticipantContext> participants);
    // Routines and final animations are the caller's to stop, before.
    void DestroyAll(std::span<ReplayParticipantContext> participants);

    // Both none for a participant without a root.
    Node* GetOrCreateReplayStepRoot(ReplayParticipantContext& ctx, const LineDataForSave& saved);
    // A step's first pixel stroke decides on its cell size and sorting. None for a stroke that makes no sense.
    TileMap* GetOrCreateReplayTilemapForStep(ReplayParticipantContext& ctx, const LineDataForSave& saved);
    void PaintCell(TileMap& map, Cell cell, Color color);

private:
    void EnsurePixelTile(float cellSize);

    std::shared_ptr<const Tile> _pixelTile;  // white, and as large as one cell
    float _pixelTileCellSize = -1;
};

}  // namespace quenrel
