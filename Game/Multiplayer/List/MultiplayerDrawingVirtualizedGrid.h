#pragma once

#include <functional>

#include "Game/DrawingLibrary/Tiles/VirtualizedGrid.h"

namespace quenrel {

class IUIFactory;
struct MultiplayerDrawingConfig;

// The tiles of the pictures that several players draw together.
class MultiplayerDrawingVirtualizedGrid : public VirtualizedGrid {
public:
    using Tap = std::function<void(const MultiplayerDrawingConfig*)>;

    MultiplayerDrawingVirtualizedGrid();
    void Initialize(IUIFactory* uiFactory, Tap onClick, Tap onInfoClick);
    void SetItems(std::vector<const MultiplayerDrawingConfig*> drawings);
    void ClearItems() { SetItems({}); }  // the tiles are kept for the next list
    void DisposeViews();

protected:
    int ItemCount() const override { return static_cast<int>(_items.size()); }
    Node* MakeTile(int index, Node& parent) override;
    void BindTile(Node& tile, int index, Vec2 size) override;
    void UnbindTile(Node& tile) override;

private:
    IUIFactory* _uiFactory = nullptr;
    Tap _onClick, _onInfoClick;
    std::vector<const MultiplayerDrawingConfig*> _items;
};

}  // namespace quenrel
