// The place of a widget: a rectangle hung on its parent's by anchors. Every UI node has one.
#pragma once

#include "Engine/Base/Fields.h"
#include "Engine/Base/Math.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

// All numbers are canvas units, y up. Anchors are shares of the parent's rectangle; the widget's size is what lies
// between them plus sizeDelta, and anchoredPosition moves its pivot away from where the anchors put it.
class Rectangle : public Component {
public:
    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    Vec2 Pivot() const { return _pivot; }
    Vec2 AnchoredPosition() const { return _position; }
    Vec2 SizeDelta() const { return _sizeDelta; }
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 pivot);
    void SetAnchoredPosition(Vec2 position);
    void SetSizeDelta(Vec2 size);
    void SetSize(Vec2 size);  // whatever the anchors are
    // Distances of the lower left and upper right corners from their anchors.
    Vec2 OffsetMin() const;
    Vec2 OffsetMax() const;
    void SetOffsets(Vec2 min, Vec2 max);
    void FillParent() { SetAnchors({0, 0}, {1, 1}), SetOffsets({0, 0}, {0, 0}); }

    Rect LocalRect() const;              // around the pivot
    Vec2 Size() const { return LocalRect().Size(); }
    std::array<Vec3, 4> WorldCorners() const;  // lower left, upper left, upper right, lower right
    Rect WorldRect() const;              // the box around them; world units of the UI are pixels of the screen
    bool ContainsScreenPoint(Vec2 pixel) const;
    Vec2 ScreenToLocal(Vec2 pixel) const;

    // Lays out this rectangle and everything below it now, instead of before the next drawing.
    void RebuildLayout();

    void OnCreated() override;

private:
    friend class Canvas;
    Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
    Vec2 _position, _sizeDelta{100, 100};
};

// Gets a call when the size of its node's rectangle has changed.
class IRectListener {
public:
    virtual void OnRectChanged() = 0;

protected:
    ~IRectListener() = default;
};

// A new child with a rectangle that fills its parent, for widgets made in code.
Node& MakeUiNode(std::string name, Node& parent);

}  // namespace quenrel
