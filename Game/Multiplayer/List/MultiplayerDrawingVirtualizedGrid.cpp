/*
 * Feeds drawings to a scrolling grid that uses its tiles again. Initialize comes first, because
 * MakeTile needs the factory and both callbacks. The base class then asks for tiles, binds each to
 * an index of the item list and unbinds it later.
 */
#include "Game/Multiplayer/List/MultiplayerDrawingVirtualizedGrid.h"

#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/List/MultiplayerItemView.h"

namespace quenrel {

MultiplayerDrawingVirtualizedGrid::MultiplayerDrawingVirtualizedGrid() {
    _spacing = 45;
    _extraRows = 1;
    _maxActivationsPerFrame = 4;
}

void MultiplayerDrawingVirtualizedGrid::Initialize(IUIFactory* uiFactory, Tap onClick, Tap onInfoClick) {
    _uiFactory = uiFactory;
    _onClick = std::move(onClick);
    _onInfoClick = std::move(onInfoClick);
    Start();
}

void MultiplayerDrawingVirtualizedGrid::SetItems(std::vector<const MultiplayerDrawingConfig*> drawings) {
    ReturnAllTiles();
    _items = std::move(drawings);
    // BindTile reads each drawing without a check, so nulls must be gone before anything is shown.
    std::erase(_items, nullptr);
    ShowItems();
}

void MultiplayerDrawingVirtualizedGrid::DisposeViews() {
    DestroyTiles();
    ClearItems();
}

Node* MultiplayerDrawingVirtualizedGrid::MakeTile(int, Node& parent) {
    MultiplayerItemView* view = _uiFactory->CreateMultiplayerItemView(&parent);
    if (!view) return nullptr;
    // Subscribed when the tile is made, not when it is bound; otherwise a tile used again would
    // answer one tap several times. The view passes the drawing it holds at that moment.
    view->Click.Subscribe(this, [this](const MultiplayerDrawingConfig* drawing) { _onClick(drawing); });
    view->InfoClick.Subscribe(this, [this](const MultiplayerDrawingConfig* drawing) { _onInfoClick(drawing); });
    return &view->GetNode();
}

void MultiplayerDrawingVirtualizedGrid::BindTile(Node& tile, int index, Vec2) {
    const MultiplayerDrawingConfig* drawing = _items[static_cast<size_t>(index)];
    tile.SetName("MultiplayerItem_" + drawing->drawingId);
    auto* view = tile.Get<MultiplayerItemView>();
    _uiFactory->BindMultiplayerItemView(view, drawing);
    view->SetPlaceInList(index);
}

void MultiplayerDrawingVirtualizedGrid::UnbindTile(Node& tile) { tile.Get<MultiplayerItemView>()->UnbindVirtualized(); }

}  // namespace quenrel
