// The place of a widget: a rectangle hung on its parent's by anchors. Every UI node has one.
//
// In templates it is the node's attribute `rect`: where in the parent, how large, how far from there (x right, y up).
//
//   rect="right bottom 152 152 -32 32"  152 x 152 in the lower right corner, 32 away from both edges
//   rect="top 560 36 0 -40"             in the middle of the upper edge, 40 below it
//   rect="388 124"                      in the middle
//   rect="fill"                         as large as the parent, and so is a node without the attribute
//   rect="fill 40"                      the same with a margin of 40; "fill 40 20": 20 above and below
//   rect="left tall 480 40"             480 wide, and as tall as the parent but for a margin of 40
//   rect="top wide 40 120"              120 high, and as wide as the parent but for a margin of 40
//   rect="inset 18 18 18 84"            margins at the left, right, top and bottom
//   rect="half"                         half as wide and as high as the parent, in its middle: icons on buttons
//
// Widgets turn, grow and shrink about their middle. What shall grow from an edge says so: pivot="top", pivot="left top"
// or pivot="0.2 1". It comes after `rect` and moves nothing.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "Engine/Base/Math.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

struct Placing;

// All numbers are canvas units, y up. Anchors are shares of the parent's rectangle; the widget's size is what lies
// between them plus sizeDelta, and anchoredPosition moves its pivot away from where the anchors put it. The node's
// local position follows at once, and a node that is moved by itself (by a tween) takes its anchored position along.
class Rectangle final : public Component {
public:
    static constexpr bool kPlacesNode = true;
    static Rectangle* Of(const Node& node);  // none outside the UI
    static Rectangle& Ensure(Node& node);    // a new one fills its parent

    // As in a template: SetPlace("right bottom 152 152 -32 32").
    void SetPlace(std::string_view rect);
    void SetPlace(const Placing& placing);

    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    Vec2 Pivot() const { return _pivot; }
    Vec2 AnchoredPosition() const;
    Vec2 SizeDelta() const { return _sizeDelta; }
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 pivot);   // the widget's content moves to where the pivot is now
    void MovePivot(Vec2 pivot);  // the widget stays where it is
    void SetAnchoredPosition(Vec2 position);
    void SetSizeDelta(Vec2 size);
    void SetSize(Vec2 size);  // whatever the anchors are
    // Distances of the lower left and upper right corners from their anchors.
    Vec2 OffsetMin() const;
    Vec2 OffsetMax() const;
    void SetOffsets(Vec2 min, Vec2 max);
    void FillParent() { SetAnchors({0, 0}, {1, 1}), SetOffsets({0, 0}, {0, 0}); }

    Vec2 Size() const { return _size; }
    Rect LocalRect() const { return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y}; }  // around the pivot
    std::array<Vec3, 4> WorldCorners() const;  // lower left, upper left, upper right, lower right
    Rect WorldRect() const;                    // the box around them; world units of the UI are pixels of the screen
    bool ContainsScreenPoint(Vec2 pixel) const;
    Vec2 ScreenToLocal(Vec2 pixel) const;

    // Lays out this rectangle and everything below it now, instead of before the next drawing.
    void RebuildLayout();

    // For right-to-left languages: every rectangle stands where its mirror image would. Pictures stay as they are.
    // To be said before the first screen is made.
    static void SetMirrored(bool mirrored);
    static bool IsMirrored();

    Rectangle();
    ~Rectangle() override;
    void OnCreated() override;
    void OnParentChanged(KeepPose kept) override;

    struct Branch;  // what the painter, the pointer and the layout know about the node

private:
    friend struct UiTree;
    friend class LayoutGroup;

    Rectangle* ParentRectangle() const;
    Vec2 FromAnchors(Vec2 position) const;  // an anchored position as a local one, and back
    Vec2 ToAnchors(Vec2 position) const;
    float Mirrored(const Rectangle& parent, float x) const;
    void Update();  // size and local position, here and where they change below
    void UpdateChildren();
    // For layouts: from the parent's left or top edge, whatever the anchors were.
    void PlaceAcross(float left, float width);
    void PlaceDown(float top, float height);

    Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
    Vec2 _position, _sizeDelta{100, 100};
    Vec2 _size{100, 100};
    Vec2 _placed;  // the local position that Update gave the node
    std::unique_ptr<Branch> _branch;
};

// A component that gets a call when the size of its node's rectangle has changed: with the next layout, once.
class IRectListener {
public:
    virtual void OnRectChanged() = 0;

protected:
    ~IRectListener() = default;
};

// A new child with a rectangle that fills its parent, for widgets made in code.
Node& MakeUiNode(std::string name, Node& parent);

}  // namespace quenrel
