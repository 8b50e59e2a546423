/*
 * Feeds a list of entries to the base grid, which works with indices, and leaves making, binding
 * and unbinding of tiles to the adapter. Initialize must come first, as the adapter is used
 * unchecked.
 */
#include "Game/DrawingLibrary/Menu/MainMenuVirtualizedGrid.h"

#include "Game/DrawingLibrary/Tiles/PreviewGroupView.h"

namespace quenrel {

void MainMenuVirtualizedGrid::Initialize(IMainMenuPreviewGridAdapter* adapter) {
    _adapter = adapter;
    Start();
}

void MainMenuVirtualizedGrid::SetEntries(std::vector<MainMenuPreviewEntry> entries) {
    // Tiles go back before the list changes, since their indices count into the old one.
    ReturnAllTiles();
    _entries = std::move(entries);
    ShowItems();
}

void MainMenuVirtualizedGrid::Clear() {
    DestroyTiles();
    _entries.clear();
    ShowItems();
}

void MainMenuVirtualizedGrid::OnDisabled() {
    VirtualizedGrid::OnDisabled();
    _lifetime.Cancel();
    // A fresh source, or whatever is bound later would start out cancelled.
    _lifetime = {};
}

void MainMenuVirtualizedGrid::OnDestroyed() { _adapter = nullptr; }

Node* MainMenuVirtualizedGrid::MakeTile(int index, Node& parent) {
    PreviewGroupView* view = _adapter->CreateView(_entries[static_cast<size_t>(index)], &parent);
    return view ? &view->GetNode() : nullptr;
}

void MainMenuVirtualizedGrid::BindTile(Node& tile, int index, Vec2 size) {
    _adapter->BindView(tile.Get<PreviewGroupView>(), index, _entries[static_cast<size_t>(index)], size.x, size.y,
                       _lifetime.Token());
}

void MainMenuVirtualizedGrid::UnbindTile(Node& tile) { _adapter->UnbindView(tile.Get<PreviewGroupView>()); }

}  // namespace quenrel
