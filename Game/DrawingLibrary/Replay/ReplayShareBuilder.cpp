/*
 * Gathers drawn lines from their renderers and pixel strokes from the saved data, for one picture
 * of all participants. Lines are read as they stand in the scene, so the replay has to be complete
 * before.
 */
#include "Game/DrawingLibrary/Replay/ReplayShareBuilder.h"

#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawingLibrary/Replay/ReplayCells.h"

namespace quenrel {

ReplayShareBuilder::Lines ReplayShareBuilder::BuildCombinedShareLines(
    std::span<ReplayParticipantContext> participants) {
    Lines lines;
    for (ReplayParticipantContext& ctx : participants) {
        AppendRuntimeShareLines(ctx, lines);
        AppendTileShareLines(ctx, lines);
    }
    return lines;
}

void ReplayShareBuilder::AppendRuntimeShareLines(const ReplayParticipantContext& ctx, Lines& output) {
    for (const auto& line : ctx.Lines) {
        if (LineRenderer* plain = line->TryGetLineRenderer()) {
            output.push_back(DrawnLine::FromEngineLine(plain));
        } else if (LineMeshRenderer* mesh = line->TryGetLineMeshRenderer()) {
            output.push_back(DrawnLine::FromLineMeshRenderer(mesh));
        }
    }
}

void ReplayShareBuilder::AppendTileShareLines(ReplayParticipantContext& ctx, Lines& output) {
    for (const LineDataForSave* saved : ctx.SavedLines) {
        if (saved->Kind != SavedLineKind::Tile) continue;
        TileMap* map = _runtimeHierarchy.GetOrCreateReplayTilemapForStep(ctx, *saved);
        if (!map) continue;
        // Sorting is read from the map, not from the stroke: the step's first pixel stroke decided
        // it for all that share the map. Cells, colour and width are the stroke's own.
        output.push_back(DrawnLine::FromTileGrid(map, ReplayCells::Of(*saved), saved->CellSize, saved->LineColor,
                                                 saved->LineWidth, map->SortingLayer(), map->SortingOrder()));
    }
}

}  // namespace quenrel
