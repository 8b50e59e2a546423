/*
 * Shows the menu's entries in a grid that asks for tiles by index, with an adapter to build and
 * fill them.
 */
#pragma once

#include "Game/DrawingLibrary/Menu/IMainMenuPreviewGridAdapter.h"
#include "Game/DrawingLibrary/Tiles/VirtualizedGrid.h"

namespace quenrel {

class MainMenuVirtualizedGrid : public VirtualizedGrid {
public:
    void Initialize(IMainMenuPreviewGridAdapter* adapter);
    void SetEntries(std::vector<MainMenuPreviewEntry> entries);
    void Clear();

    void OnDisabled() override;
    void OnDestroyed() override;

protected:
    int ItemCount() const override { return static_cast<int>(_entries.size()); }
    int ColumnSpan(int index) const override { return _entries[static_cast<size_t>(index)].ColumnSpan; }
    int KindOf(int index) const override { return static_cast<int>(_entries[static_cast<size_t>(index)].Type); }
    Node* MakeTile(int index, Node& parent) override;
    void BindTile(Node& tile, int index, Vec2 size) override;
    void UnbindTile(Node& tile) override;

private:
    // Not owned. Null until Initialize and again after OnDestroyed.
    IMainMenuPreviewGridAdapter* _adapter = nullptr;
    // Indices count into this and aren't checked, so they must lie between 0 and ItemCount() - 1.
    std::vector<MainMenuPreviewEntry> _entries;
    CancelSource _lifetime;  // of what the tiles have set going
};

}  // namespace quenrel
