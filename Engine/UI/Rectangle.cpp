/*
 * Works out a widget's size and its node's local position from anchors, pivot, size delta and
 * anchored position, and turns a local position back into an anchored one. Setters change the
 * stored values and end in Update, which reads the parent's size, moves the node and, if the size
 * has changed, goes on to the children. The node may also be moved from outside; AnchoredPosition
 * finds that as the distance from `_placed`. Setters that keep the position must therefore read it
 * before Update puts the node back.
 */
#include "Engine/UI/Rectangle.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/Passes/LayoutPass.h"
#include "Engine/UI/Passes/UiTree.h"
#include "Engine/UI/Placing.h"

namespace quenrel {

namespace {

bool gMirrored = false;

// Each axis has its own share, so a stretched widget can be measured from a point between its two
// anchors.
Vec2 Mix(Vec2 a, Vec2 b, Vec2 t) { return a + (b - a) * t; }

}  // namespace

// Defined here because the header only declares Branch, and unique_ptr needs the whole type to
// delete it.
Rectangle::Rectangle() : _branch(std::make_unique<Branch>()) {}
Rectangle::~Rectangle() = default;

// The cast isn't checked: what Place returns must be a Rectangle or null, and null stays null.
Rectangle* Rectangle::Of(const Node& node) { return static_cast<Rectangle*>(node.Place()); }

Rectangle& Rectangle::Ensure(Node& node) {
    if (Rectangle* rectangle = Of(node)) return *rectangle;
    Rectangle& rectangle = node.Add<Rectangle>();
    rectangle.FillParent();
    return rectangle;
}

Node& MakeUiNode(std::string name, Node& parent) {
    Node& node = Node::Create(std::move(name), &parent);
    Rectangle::Ensure(node);
    return node;
}

void Rectangle::OnCreated() { Update(); }

// Every node between two rectangles has one too.
Rectangle* Rectangle::ParentRectangle() const {
    Node* parent = GetNode().Parent();
    if (!parent || parent->Place()) return parent ? Of(*parent) : nullptr;
    // A plain node inside the UI gets a rectangle here, although the method is const. Placing that
    // one asks for its own parent in turn, so a longer gap closes upwards. With no rectangle
    // farther up, this one is a root.
    for (const Node* above = parent->Parent(); above; above = above->Parent()) {
        if (above->Place()) return &Ensure(*parent);
    }
    return nullptr;
}

// --- anchors -------------------------------------------------------------------------------------------------------

Vec2 Rectangle::FromAnchors(Vec2 position) const {
    const Rectangle* parent = ParentRectangle();
    if (!parent) return position;
    // For a pivot in the middle of both, a parent 1920 wide and both anchors at 1, this adds 960.
    // A widget 152 wide and 32 from the right edge has the anchored x -108, so its local x is 852.
    position += parent->_size * (Mix(_anchorMin, _anchorMax, _pivot) - parent->_pivot);
    return gMirrored ? Vec2{Mirrored(*parent, position.x), position.y} : position;
}

Vec2 Rectangle::ToAnchors(Vec2 position) const {
    const Rectangle* parent = ParentRectangle();
    if (!parent) return position;
    // The steps of FromAnchors in reverse. Mirroring twice gives the old x again, so the same
    // function serves both ways.
    if (gMirrored) position.x = Mirrored(*parent, position.x);
    return position - parent->_size * (Mix(_anchorMin, _anchorMax, _pivot) - parent->_pivot);
}

// The pivot's place when the left and right edges change their distances from the parent's.
float Rectangle::Mirrored(const Rectangle& parent, float x) const {
    // With a parent 600 wide and pivoted in its middle, a widget 50 wide with its pivot at its
    // left edge and x 240 ends 10 before the right edge. The result is 0 - 240 - 50 = -290, which
    // is 10 from the left edge.
    return parent._size.x * (1 - 2 * parent._pivot.x) - x + _size.x * (2 * _pivot.x - 1);
}

void Rectangle::Update() {
    const Rectangle* parent = ParentRectangle();
    const Vec2 size = parent ? parent->_size * (_anchorMax - _anchorMin) + _sizeDelta : _sizeDelta;
    const bool resized = size != _size;
    // Set before FromAnchors, which needs the new width for mirroring.
    _size = size;
    // Kept exactly as given to the node, so that any later difference is someone else's movement.
    _placed = FromAnchors(_position);
    GetNode().SetLocalPosition({_placed, GetNode().LocalPosition().z});
    // Children depend on this size and pivot but not on where the widget stands, so a mere move
    // ends here.
    if (resized) {
        UiTree::SizeChanged(*this);
        UpdateChildren();
    }
}

void Rectangle::UpdateChildren() {
    for (const Node* child : GetNode().Children()) {
        Rectangle* rectangle = Of(*child);
        if (!rectangle) continue;
        // Takes in what a tween has moved before Update overwrites the child's local position.
        rectangle->_position = rectangle->AnchoredPosition();
        rectangle->Update();
    }
}

// Whoever moved the node itself moved the widget.
Vec2 Rectangle::AnchoredPosition() const {
    Vec2 moved = GetNode().LocalPosition().XY() - _placed;
    // To the right on the screen is to the left in anchored units. A root isn't mirrored by
    // FromAnchors, so its sign stays.
    if (gMirrored && ParentRectangle()) moved.x = -moved.x;
    return _position + moved;
}

void Rectangle::OnParentChanged(KeepPose kept) {
    // The local position is taken as right and the anchored one follows from it. Otherwise the
    // stored anchored position counts, and the widget stands at the same place in the new parent.
    if (kept == KeepPose::World) _position = ToAnchors(GetNode().LocalPosition().XY());
    Update();
}

// --- setting -------------------------------------------------------------------------------------------------------

void Rectangle::SetPlace(std::string_view rect) {
    // Text that can't be read leaves the widget where it was.
    if (Placing placing; FromText(rect, placing)) {
        SetPlace(placing);
    } else {
        LogWarning("Node '" + GetNode().Name() + "' can't be placed at \"" + std::string(rect) + "\"");
    }
}

void Rectangle::SetPlace(const Placing& placing) {
    _anchorMin = placing.anchorMin;
    _anchorMax = placing.anchorMax;
    SetOffsets(placing.offsetMin, placing.offsetMax);
}

void Rectangle::SetAnchors(Vec2 min, Vec2 max) {
    _position = AnchoredPosition();
    _anchorMin = min;
    _anchorMax = max;
    Update();
}

void Rectangle::SetPivot(Vec2 pivot) {
    if (pivot == _pivot) return;
    _position = AnchoredPosition();
    _pivot = pivot;
    Update();
    // The size is the same, so Update has told nobody, yet LocalRect and the origin of the
    // children's positions have moved.
    UiTree::SizeChanged(*this);  // the local rectangle is another one
    UpdateChildren();
}

void Rectangle::MovePivot(Vec2 pivot) {
    // Read with the old pivot and set again with the new one, so the corners stay. A widget 100
    // wide at 0 goes from pivot 0.5 to 0 by moving its position to -50.
    const Vec2 min = OffsetMin(), max = OffsetMax();
    SetPivot(pivot);
    SetOffsets(min, max);
}

void Rectangle::SetAnchoredPosition(Vec2 position) {
    _position = position;
    Update();
}

void Rectangle::SetSizeDelta(Vec2 size) {
    if (size == _sizeDelta) return;
    _position = AnchoredPosition();
    _sizeDelta = size;
    Update();
}

// A widget that fills 1920 with margins of 40 has the delta -80 and the size 1840. For 500 the
// delta becomes -80 + 500 - 1840 = -1420, and 1920 - 1420 is 500.
void Rectangle::SetSize(Vec2 size) { SetSizeDelta(_sizeDelta + size - _size); }

Vec2 Rectangle::OffsetMin() const { return AnchoredPosition() - _sizeDelta * _pivot; }
Vec2 Rectangle::OffsetMax() const { return AnchoredPosition() + _sizeDelta * (Vec2{1, 1} - _pivot); }

void Rectangle::SetOffsets(Vec2 min, Vec2 max) {
    _sizeDelta = max - min;
    // Offsets of 40 and -40 make a delta of -80 and, with a middle pivot, the position 0.
    _position = min + _sizeDelta * _pivot;
    Update();
}

void Rectangle::PlaceAcross(float left, float width) {
    _position = {left + _pivot.x * width, AnchoredPosition().y};
    _anchorMin.x = _anchorMax.x = 0;
    _sizeDelta.x = width;
    Update();
}

void Rectangle::PlaceDown(float top, float height) {
    // Down is negative from the upper edge: top 10, height 100 and a middle pivot give -60. The
    // other axis keeps its anchors and its place.
    _position = {AnchoredPosition().x, -top - (1 - _pivot.y) * height};
    _anchorMin.y = _anchorMax.y = 1;
    _sizeDelta.y = height;
    Update();
}

// Only stores the flag. A rectangle that is already placed stays where it is until its next
// Update.
void Rectangle::SetMirrored(bool mirrored) { gMirrored = mirrored; }
bool Rectangle::IsMirrored() { return gMirrored; }

void Rectangle::RebuildLayout() {
    UiTree::Refresh();
    if (GetNode().IsActive()) LayoutPass::Run(*this);  // what is hidden is laid out when it is shown
}

// --- on the screen -------------------------------------------------------------------------------------------------

std::array<Vec3, 4> Rectangle::WorldCorners() const {
    const Rect r = LocalRect();
    const Mat4& world = GetNode().ToWorld();
    return {world.Point({r.x, r.y}), world.Point({r.x, r.y + r.height}), world.Point({r.x + r.width, r.y + r.height}),
            world.Point({r.x + r.width, r.y})};
}

Rect Rectangle::WorldRect() const { return Affine::Of(GetNode().ToWorld()).Box(LocalRect()); }

bool Rectangle::ContainsScreenPoint(Vec2 pixel) const {
    const Affine world = Affine::Of(GetNode().ToWorld());
    // A flat matrix has no inverse, so that is asked first. The point is taken into local space,
    // which also works for turned widgets.
    return !world.IsFlat() && LocalRect().Contains(world.Inverse().Point(pixel));
}

Vec2 Rectangle::ScreenToLocal(Vec2 pixel) const {
    const Affine world = Affine::Of(GetNode().ToWorld());
    // Zero for a flat widget is also the place of the pivot, so the result alone doesn't tell the
    // two apart.
    return world.IsFlat() ? Vec2{} : world.Inverse().Point(pixel);
}

}  // namespace quenrel
