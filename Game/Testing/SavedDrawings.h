// For tests: a sketchbook that the player has filled in an earlier run of the game.
#pragma once

#include "Engine/Data/Files.h"
#include "Engine/Graphics/Bitmap.h"
#include "Game/DrawingLibrary/Records/FullDrawingData.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"

namespace quenrel {

inline LineDataForSave SavedLine(Vec3 from, Vec3 to, Color color = kBlack) {
    return {.Points = {from, to},
            .LineWidth = 0.5f,
            .LineColor = color,
            .LineType = LineDrawnType::Contour,
            .SortingLayerName = "Contour"};
}

inline LineDataForSave SavedPixels(std::vector<SavedCell> cells, float cellSize, Color color = kBlack) {
    return {.Kind = SavedLineKind::Tile,
            .LineColor = color,
            .LineType = LineDrawnType::Pixel,
            .Cells = std::move(cells),
            .CellSize = cellSize};
}

// Oldest first. Their ids are "0", "1" ...; the files are named by these, and they were made on one day after another.
inline void WriteSketchbook(std::vector<FullDrawingData> drawings) {
    DrawingCollection list{2, {}};
    for (int i = 0; auto& [data, metadata] : drawings) {
        metadata.Id = std::to_string(i);
        metadata.FileName = metadata.Id + ".json";
        metadata.PreviewFileName = metadata.Id + "_preview.png";
        metadata.CreatedAt = {Date{2025, 1, 1}.ToTicks() + i * kTicksPerDay};
        metadata.Neon = data.Neon;
        const Path folder = Files::DataFolder();
        Files::WriteAtomically(folder / metadata.FileName, JsonConvertor::SerializeEngineObject(data), Survives::Kill);
        // Its width tells whose preview a card shows.
        Files::WriteAtomically(folder / metadata.PreviewFileName, EncodePng(Bitmap(++i, 1)), Survives::Kill);
        list.Drawings.push_back(metadata);
    }
    Files::WriteAtomically(Files::DataFolder() / "drawing_list.json", JsonConvertor::SerializeObject(list));
}

}  // namespace quenrel
