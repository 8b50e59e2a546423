#pragma once

#include <functional>

#include "Game/DrawingLibrary/Tiles/VirtualizedGrid.h"

namespace quenrel {

class SavedDrawingPreviewItemView;

struct SavedDrawingPreviewData {
    std::string Id;
    std::string PreviewFileName;  // in the player's folder
    bool Neon = false;
};

// The cards of all saved drawings. A preview is read from the disk when its card comes near the view.
class SketchbookVirtualizedGrid : public VirtualizedGrid {
public:
    using Tap = std::function<void(const std::string& drawingId)>;

    SketchbookVirtualizedGrid();
    void Initialize(Tap onClick, Tap onDetailsRequested);
    void SetItems(std::vector<SavedDrawingPreviewData> items);  // but for those without an id or a preview's name
    bool RemoveItem(const std::string& drawingId);              // false when there is none
    int ItemCount() const override { return static_cast<int>(_items.size()); }

    FIELDS_OF_BASE(VirtualizedGrid, _tile)

protected:
    Node* MakeTile(int index, Node& parent) override;
    void BindTile(Node& tile, int index, Vec2 size) override;
    void UnbindTile(Node& tile) override;

private:
    Task<> LoadPreviewAsync(Ref<SavedDrawingPreviewItemView> view, int bindVersion, std::string previewFileName);

    TemplateRef _tile;
    Tap _onClick, _onDetailsRequested;
    std::vector<SavedDrawingPreviewData> _items;
};

}  // namespace quenrel
