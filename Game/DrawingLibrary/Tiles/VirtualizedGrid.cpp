/*
 * Turns a list of items into rows and keeps tiles for those near the view. RebuildLayout computes
 * the places in item order; RefreshVisible finds the wanted range of indices and gives back tiles
 * outside it; ActivatePending, once a frame, fills what is missing from the pools or by MakeTile.
 * A subclass calls Start once, then for new items ReturnAllTiles, its own change and ShowItems, in
 * that order, since shown tiles hold indices of the old items.
 */
#include "Game/DrawingLibrary/Tiles/VirtualizedGrid.h"

#include "Engine/Tween/Tween.h"

namespace quenrel {

void VirtualizedGrid::Start() {
    if (!_scrollRect) _scrollRect = GetNode().GetAbove<ScrollView>();
    if (_scrollRect) {
        if (!_content) _content = _scrollRect->Content();
        if (!_viewport) _viewport = _scrollRect->Viewport();
    }
    if (!_content || !_viewport) return;
    _content->SetAnchors({0, 1}, {1, 1});
    _content->SetPivot({0, 1});
    _isStarted = true;
    // An OnEnabled before this point returned without subscribing, so it is made up for here.
    OnEnabled();
    ShowItems();
}

void VirtualizedGrid::OnEnabled() {
    if (!_isStarted) return;
    if (_scrollRect) _scrollRect->Scrolled.Subscribe(this, [this](Vec2) { RefreshVisible(false); });
    RefreshVisible(true);
}

void VirtualizedGrid::OnDisabled() {
    if (_scrollRect) _scrollRect->Scrolled.UnsubscribeAll(this);
}

void VirtualizedGrid::OnLateUpdate() {
    if (!_isStarted || !_content) return;
    if (std::abs(_content->Size().x - _lastContentWidth) > 0.5f) {
        RebuildLayout();
        RefreshVisible(true);
    }
    ActivatePending();
}

void VirtualizedGrid::ShowItems() {
    _hasAppeared.assign(static_cast<size_t>(ItemCount()), false);
    RebuildLayout();
    RefreshVisible(true);
}

void VirtualizedGrid::RebuildLayout() {
    _places.clear();
    if (!_isStarted || !_content) return;
    const float width = _lastContentWidth = _content->Size().x;
    const float free = width - _padding.left - _padding.right + _spacing;  // each column has a gap behind it
    const int fitting = static_cast<int>(free / std::max(_tileSize.x + _spacing, 1.0f));
    // With width 540, spacing 10 and no padding, free is 550; a smallest size of 100 gives 550 /
    // 110 = 5 columns. A list too narrow for one tile still gets one column.
    _shownColumns = std::clamp(fitting, 1, _columns);
    const auto columns = static_cast<float>(_shownColumns);
    // Columns share the width up to the largest size, and what is left over goes half to each
    // side: for 469 wide and sizes 150 to 200, two columns of 200 start at 29.5.
    const float tile = std::min(free / columns - _spacing, _tileSize.y);
    const float left = _padding.left + (free - columns * (tile + _spacing)) / 2;

    int row = 0, column = 0;
    _rowHeight = tile + _spacing;
    for (int i = 0; i < ItemCount() && tile * columns > 1; ++i) {
        const int span = std::clamp(ColumnSpan(i), 1, _shownColumns);
        // Leaves a gap rather than pulling a later item forward, so rows never decrease along
        // _places and RefreshVisible can search by halves.
        if (column + span > _shownColumns) ++row, column = 0;
        _places.push_back(
            {row,
             {left + _rowHeight * static_cast<float>(column), _padding.top + _rowHeight * static_cast<float>(row),
              _rowHeight * static_cast<float>(span) - _spacing, tile}});
        column += span;
    }
    if (row == 0) {  // an only row stands in the middle
        // Three single tiles of 100 in five columns leave two free, so each moves right by 110.
        for (Place& place : _places) place.rect.x += _rowHeight * static_cast<float>(_shownColumns - column) / 2;
    }
    const float rows = _places.empty() ? 0 : static_cast<float>(row + 1) * _rowHeight - _spacing;
    _content->SetSizeDelta({_content->SizeDelta().x, _places.empty() ? 0 : _padding.top + rows + _padding.bottom});
}

void VirtualizedGrid::RefreshVisible(bool force) {
    if (!_isStarted || !_content || !_viewport) return;
    const float top = std::max(_content->AnchoredPosition().y, 0.0f) - _padding.top;
    const auto rowAt = [this](float y) { return static_cast<int>(std::floor(y / std::max(_rowHeight, 1.0f))); };
    const int firstRow = std::max(rowAt(top) - _extraRows, 0);
    const int lastRow = std::max(rowAt(top + _viewport->Size().y) + _extraRows, firstRow);
    const auto firstOfRow = [this](int row) {
        const auto place =
            std::partition_point(_places.begin(), _places.end(), [row](const Place& place) { return place.row < row; });
        return static_cast<int>(place - _places.begin());
    };
    _firstWanted = _nextPending = firstOfRow(firstRow);
    // One past the last item, so an empty _places gives an empty range and everything shown goes
    // back.
    _endWanted = firstOfRow(lastRow + 1);

    std::erase_if(_shown, [&](const ShownTile& tile) {
        const bool isWanted = tile.index >= _firstWanted && tile.index < _endWanted;
        if (!isWanted) {
            ReturnToPool(tile);
        } else if (force && tile.node) {
            PlaceTile(*tile.node, _places[static_cast<size_t>(tile.index)].rect);
        }
        return !isWanted;
    });
}

void VirtualizedGrid::ActivatePending() {
    for (int activations = 0; _nextPending < _endWanted && activations < _maxActivationsPerFrame;) {
        const int index = _nextPending++;  // first: a tile that fails must not hold up the others
        // The range starts over with each refresh, so tiles still shown from before are passed
        // over and don't use up the frame's allowance.
        if (std::ranges::find(_shown, index, &ShownTile::index) != _shown.end()) continue;
        Activate(index);
        ++activations;
    }
}

void VirtualizedGrid::Activate(int index) {
    const int kind = KindOf(index);
    Ref<Node> tile;
    for (std::vector<Ref<Node>>& pool = _pools[kind]; !tile && !pool.empty(); pool.pop_back()) tile = pool.back();
    if (!tile) tile = MakeTile(index, _content->GetNode());
    if (!tile) return;
    const Rect& rect = _places[static_cast<size_t>(index)].rect;
    tile->SetActive(true);
    PlaceTile(*tile, rect);
    Appear(*tile, index);
    // Noted before binding, so that a tile whose BindTile throws is still given back later.
    _shown.push_back({index, kind, tile});
    BindTile(*tile, index, rect.Size());
}

void VirtualizedGrid::PlaceTile(Node& tile, const Rect& rect) const {
    Rectangle& place = Rectangle::Ensure(tile);
    place.SetAnchors({0, 1}, {0, 1});
    place.SetPivot({0.5f, 0.5f});
    place.SetSizeDelta(rect.Size());
    // The pivot is in the middle, so a tile grows from its centre; y is negated because the
    // rectangle's runs upwards. The place {330, 110, 100, 100} gives (380, -160).
    place.SetAnchoredPosition({rect.x + rect.width / 2, -(rect.y + rect.height / 2)});
}

// Only the first time: what was scrolled away and back is simply there.
void VirtualizedGrid::Appear(Node& tile, int index) {
    if (!_animateFirstAppearance || _hasAppeared[static_cast<size_t>(index)]) return;
    _hasAppeared[static_cast<size_t>(index)] = true;
    tile.SetLocalScale({0, 0, 0});
    ScaleTo(tile, 1, _appearDuration).Ease(Easing::OutBack);
}

void VirtualizedGrid::ReturnToPool(const ShownTile& tile) {
    if (!tile.node) return;
    // First, or a tile scrolled away while still growing would go on changing its scale in the
    // pool.
    KillTweens(tile.node.Get());
    tile.node->SetLocalScale({1, 1, 1});
    UnbindTile(*tile.node);
    tile.node->SetActive(false);
    _pools[tile.kind].push_back(tile.node);
}

void VirtualizedGrid::ReturnAllTiles() {
    for (const ShownTile& tile : _shown) ReturnToPool(tile);
    _shown.clear();
    _firstWanted = _endWanted = _nextPending = 0;
}

void VirtualizedGrid::DestroyTiles() {
    // Brings the shown tiles into the pools, so that the loop below reaches them as well, already
    // unbound.
    ReturnAllTiles();
    for (const auto& [kind, pool] : _pools) {
        for (const Ref<Node>& tile : pool) {
            if (tile) tile->Destroy();
        }
    }
    _pools.clear();
}

}  // namespace quenrel
