// A long list of tiles that scrolls: there are tiles only for the rows in view and a few around them. Tiles that leave
// go into a pool and come back with another item. A few at most are filled in one frame, so that a long jump doesn't
// hold it up.
#pragma once

#include <limits>
#include <map>

#include "Engine/UI/Layout.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

class VirtualizedGrid : public Component {
public:
    int Columns() const { return _shownColumns; }

    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

    FIELDS(_scrollRect, _content, _viewport, _columns, _tileSize, _spacing, _padding, _extraRows,
           _maxActivationsPerFrame, _animateFirstAppearance, _appearDuration)

protected:
    // What the items are.
    virtual int ItemCount() const = 0;
    virtual int ColumnSpan(int /*index*/) const { return 1; }
    virtual int KindOf(int /*index*/) const { return 0; }  // tiles are only used again for items of their kind
    virtual Node* MakeTile(int index, Node& parent) = 0;   // may fail
    virtual void BindTile(Node& tile, int index, Vec2 size) = 0;
    virtual void UnbindTile(Node& tile) = 0;

    void Start();           // once the tiles can be made
    void ReturnAllTiles();  // before the items change
    void ShowItems();       // after it; every tile appears anew
    void DestroyTiles();

    int _columns = 5;                                      // at most
    Vec2 _tileSize{0, std::numeric_limits<float>::max()};  // from the smallest, which fits the most, to the largest
    float _spacing = 10;
    int _extraRows = 2;
    int _maxActivationsPerFrame = 8;

private:
    struct Place {
        int row;
        Rect rect;  // x and y count from the content's upper left corner to the tile's, y downwards
    };
    struct ShownTile {
        int index;
        int kind;
        Ref<Node> node;
    };

    void RebuildLayout();
    void RefreshVisible(bool force);
    void ActivatePending();
    void Activate(int index);
    void PlaceTile(Node& tile, const Rect& rect) const;
    void Appear(Node& tile, int index);
    void ReturnToPool(const ShownTile& tile);

    Ref<ScrollView> _scrollRect;  // the one above, unless the template names another
    Ref<Rectangle> _content, _viewport;
    Padding _padding;
    bool _animateFirstAppearance = true;
    float _appearDuration = 0.35f;

    bool _isStarted = false;
    int _shownColumns = 5;
    float _lastContentWidth = -1;
    float _rowHeight = 0;  // with the space below it
    std::vector<Place> _places;
    std::vector<bool> _hasAppeared;
    std::vector<ShownTile> _shown;
    std::map<int, std::vector<Ref<Node>>> _pools;
    // The items that should be seen, and the first of them that has not had its turn yet.
    int _firstWanted = 0, _endWanted = 0, _nextPending = 0;
};

}  // namespace quenrel
