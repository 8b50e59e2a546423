/*
 * Builds and removes the scene nodes that replayed strokes hang on, and paints their pixels. Roots
 * are made up front, while step nodes and tilemaps appear when the first stroke asks for them. All
 * participants share one tile, which is replaced whenever the cell size changes.
 */
#include "Game/DrawingLibrary/Replay/ReplayRuntimeHierarchy.h"

#include "Game/DrawingLibrary/Replay/ReplayCells.h"

namespace quenrel {

namespace {

// A saved step of -3 lands in step 0.
int ResolveSavedStepIndex(const LineDataForSave& saved) { return std::max(saved.StepIndex, 0); }

}  // namespace

void ReplayRuntimeHierarchy::InitializeParticipantsRuntime(std::span<ReplayParticipantContext> participants) {
    DestroyAll(participants);
    for (ReplayParticipantContext& ctx : participants) {
        const std::string name = ctx.IsLocal ? "ReplayLocalRoot" : "ReplayOpponentRoot_" + std::to_string(ctx.Index);
        ctx.StepsContainer = Node::Create(name).Add<DrawnStepsContainer>();
    }
}

void ReplayRuntimeHierarchy::DestroyAll(std::span<ReplayParticipantContext> participants) {
    for (ReplayParticipantContext& ctx : participants) {
        if (ctx.StepsContainer) ctx.StepsContainer->GetNode().Destroy();
        // These entries belong to the nodes just destroyed. Emptied, they let the next stroke of a
        // step create a new map.
        ctx.StepTilemaps.clear();
        ctx.Lines.clear();
    }
    _pixelTile = nullptr;
    // No sound stroke has this size, so the next cell painted makes a new tile.
    _pixelTileCellSize = -1;
}

Node* ReplayRuntimeHierarchy::GetOrCreateReplayStepRoot(ReplayParticipantContext& ctx, const LineDataForSave& saved) {
    return ctx.StepsContainer ? ctx.StepsContainer->GetOrCreateStepRoot(ResolveSavedStepIndex(saved)) : nullptr;
}

TileMap* ReplayRuntimeHierarchy::GetOrCreateReplayTilemapForStep(ReplayParticipantContext& ctx,
                                                                 const LineDataForSave& saved) {
    // Checked before the step is looked up, so a senseless stroke leaves no empty node behind.
    Node* stepRoot = ReplayCells::IsSound(saved) ? GetOrCreateReplayStepRoot(ctx, saved) : nullptr;
    if (!stepRoot) return nullptr;
    Ref<TileMap>& map = ctx.StepTilemaps[ResolveSavedStepIndex(saved)];
    if (!map) {
        stepRoot->GetOrAdd<Grid>().cellSize = {saved.CellSize, saved.CellSize, 1};
        map = Node::Create("Tilemap", stepRoot).Add<TileMap>();
        map->SetSortingLayer(saved.SortingLayerName);
        map->SetSortingOrder(saved.SortingOrder);
    }
    return map.Get();
}

void ReplayRuntimeHierarchy::PaintCell(TileMap& map, Cell cell, Color color) {
    EnsurePixelTile(map.CellSize().x);  // participants take turns, and their cells may differ
    map.SetTile(cell, _pixelTile);
    map.SetCellColor(cell, color);
}

void ReplayRuntimeHierarchy::EnsurePixelTile(float cellSize) {
    // Stores the new size and compares the old one in a single step.
    if (std::exchange(_pixelTileCellSize, cellSize) == cellSize) return;
    // A new tile instead of a changed one, so cells painted earlier keep their size. For cells of
    // 0.25 the scale is 1 / 0.25 = 4, which makes the sprite 0.25 wide.
    _pixelTile = std::make_shared<Tile>(Tile{Sprite::From(Texture::White(), {0.5f, 0.5f}, 1 / cellSize)});
}

}  // namespace quenrel
