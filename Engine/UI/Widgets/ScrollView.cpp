#include "Engine/Base/Time.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

constexpr float kSlowing = 0.1f;    // what a second leaves of a glide's speed
constexpr float kStandstill = 12;   // units a second; slower than that nobody sees
constexpr float kReturn = 0.0001f;  // what a second leaves of the way back to the end
constexpr float kBounce = 100;      // how far a glide goes beyond an end; farther, all would be gone for a moment
constexpr float kGive = 0.55f;      // how easily the ends give way, at first
constexpr float kNotch = 160;       // units that a notch of the wheel moves
constexpr float kThrow = 0.04f;     // seconds; about so much of a drag's end decides on the speed
constexpr float kSlowest = 100;     // units a second; a list that is let go more slowly stays where it is
constexpr float kFast = 60;         // a finger that stops a list faster than this presses nothing
constexpr float kEdgeAfter = 24;    // units scrolled until the edge is there

std::vector<ScrollView*> gViews;

// Past its end the content lags behind the finger, the more the farther it is.
float WithGive(float offset, float room, float view) {
    const float past = offset < 0 ? -offset : offset - room;
    if (past <= 0 || view <= 0) return offset;
    const float shown = (1 - 1 / (past * kGive / view + 1)) * view;
    return offset < 0 ? -shown : room + shown;
}
float WithoutGive(float offset, float room, float view) {
    const float shown = offset < 0 ? -offset : offset - room;
    if (shown <= 0 || shown >= view) return offset;
    const float past = (1 / (1 - shown / view) - 1) * view / kGive;
    return offset < 0 ? -past : room + past;
}

// What is wholly in view stays where it is.
float WayToMiddle(float from, float to, float viewFrom, float viewTo) {
    return from >= viewFrom && to <= viewTo ? 0 : (from + to - viewFrom - viewTo) / 2;
}

// Glides on and slows down; from beyond an end it springs back there.
void Glide(float& offset, float& velocity, float room, float seconds) {
    const float least = std::min(offset, -kBounce), most = std::max(offset, room + kBounce);
    offset = std::clamp(offset + velocity * seconds, least, most);
    velocity *= std::pow(kSlowing, seconds);
    if (std::abs(velocity) < kStandstill) velocity = 0;
    const float end = std::clamp(offset, 0.0f, room);
    if (offset == end) return;
    velocity *= std::pow(kReturn, seconds);
    offset = end + (offset - end) * std::pow(kReturn, seconds);
    if (std::abs(offset - end) < 0.5f && velocity == 0) offset = end;
}

}  // namespace

void ScrollView::OnCreated() {
    if (!_viewport) _viewport = &Rectangle::Ensure(GetNode());
    _viewport->GetNode().GetOrAdd<Clip>();
    Image& ground = _viewport->GetNode().Add<Image>();  // one can take hold of it between its tiles too
    ground.SetColor(kClear);
    ground.catchesPointer = true;
    if (!_content) return;
    if (edge.a > 0) {
        Node& line = MakeUiNode("Edge", _viewport->GetNode());
        Rectangle::Of(line)->SetPlace(vertical ? "top wide 0 12" : "left tall 12 0");
        _edge = line.Add<Image>();
        _edge->radius = 6;
        ShowEdge();
    }
    // The content hangs from its beginning, so that it keeps its place when it grows.
    const Vec2 min = _content->AnchorMin(), max = _content->AnchorMax(), pivot = _content->Pivot();
    const Rect area = _content->LocalRect();
    _content->MovePivot({horizontal ? 0 : pivot.x, vertical ? 1 : pivot.y});
    _content->SetAnchors({horizontal ? 0 : min.x, vertical ? 1 : min.y},
                         {horizontal ? 0 : max.x, vertical ? 1 : max.y});
    _content->SetSize(area.Size());
    SetOffset({});
}

void ScrollView::OnEnabled() { gViews.push_back(this); }

void ScrollView::OnDisabled() {
    std::erase(gViews, this);
    _isDragged = false;
    _velocity = {};
}

// How far the content is scrolled, right and down, and how far it can be.
Vec2 ScrollView::Offset() const {
    const Vec2 position = _content->AnchoredPosition();
    return {horizontal ? -position.x : 0, vertical ? position.y + _start : 0};
}

Vec2 ScrollView::Room() const {
    const Vec2 more = _content->Size() - _viewport->Size();
    return {horizontal ? std::max(0.0f, more.x) : 0, vertical ? std::max(0.0f, more.y) : 0};
}

void ScrollView::SetOffset(Vec2 offset) {
    Vec2 position = _content->AnchoredPosition();
    if (horizontal) position.x = -offset.x;
    if (vertical) position.y = offset.y - _start;
    if (position != _content->AnchoredPosition()) _content->SetAnchoredPosition(position);
}

float ScrollView::VerticalPosition() const {
    if (!_content || !_viewport) return 1;
    const float room = Room().y;
    return room > 0 ? 1 - Offset().y / room : 1;
}

void ScrollView::SetVerticalPosition(float position) {
    if (!_content || !_viewport) return;
    StopGliding();
    SetOffset({Offset().x, (1 - position) * Room().y});
}

void ScrollView::Reveal(Rectangle& part) { _wanted = part; }

Vec2 ScrollView::WayTo(const Rectangle& part) const {
    const Rect view = _viewport->WorldRect(), box = part.WorldRect();
    const Vec2 way{WayToMiddle(box.x, box.Max().x, view.x, view.Max().x),
                   WayToMiddle(box.y, box.Max().y, view.y, view.Max().y)};
    return Vec2{Rectangle::IsMirrored() ? -way.x : way.x, -way.y} / Canvas::PixelsPerUnit();
}

void ScrollView::ShowEdge() {
    if (!_edge) return;
    const Vec2 offset = Offset();
    _edge->SetColor(edge.WithAlpha(edge.a * Clamp01((vertical ? offset.y : offset.x) / kEdgeAfter)));
}

bool ScrollView::MoveAll() {
    bool moved = false;
    for (size_t i = 0; i < gViews.size(); ++i) moved |= gViews[i]->Move(Time::UnscaledDelta());
    return moved;
}

bool ScrollView::Move(float seconds) {
    if (!_content || !_viewport) return false;
    const Vec2 room = Room();
    Vec2 offset = Offset();
    if (const Ref<Rectangle> part = std::exchange(_wanted, nullptr)) {
        StopGliding();
        const Vec2 wanted = offset + WayTo(*part);
        offset = {std::clamp(wanted.x, 0.0f, room.x), std::clamp(wanted.y, 0.0f, room.y)};
    }
    // Content that has become shorter shows its end at once; only a finger or a glide goes beyond.
    if (room != std::exchange(_room, room)) offset = {std::min(offset.x, room.x), std::min(offset.y, room.y)};
    if (centred) _start = std::max(0.0f, (_viewport->Size().y - _content->Size().y) / 2);
    if (!_isDragged) {
        Glide(offset.x, _velocity.x, room.x, seconds);
        Glide(offset.y, _velocity.y, room.y, seconds);
        SetOffset(offset);
    } else if (seconds > 0) {
        _velocity = Lerp((_dragged - _lastDragged) / seconds, _velocity, std::exp(-seconds / kThrow));
        _lastDragged = _dragged;
    }
    if (offset == _told) return false;
    _told = offset;
    ShowEdge();
    Scrolled.Raise({room.x > 0 ? offset.x / room.x : 0, VerticalPosition()});
    return true;
}

bool ScrollView::OnDragPressed(const PointerEvent&) {
    const bool wasFast = _velocity.Length() > kFast;
    StopGliding();
    return wasFast;
}

bool ScrollView::TakesDrag(Vec2 way) const { return std::abs(way.y) > std::abs(way.x) ? vertical : horizontal; }

void ScrollView::OnDragBegin(const PointerEvent& event) {
    if (!_content || !_viewport) return;
    _isDragged = true;
    const Vec2 room = Room(), view = _viewport->Size(), offset = Offset();
    _dragged = _lastDragged = {WithoutGive(offset.x, room.x, view.x), WithoutGive(offset.y, room.y, view.y)};
    _velocity = {};
    OnDrag(event);
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (!_isDragged || !_content || !_viewport) return;
    const Vec2 way = event.delta / Canvas::PixelsPerUnit();
    _dragged += {Rectangle::IsMirrored() ? way.x : -way.x, way.y};
    const Vec2 room = Room(), view = _viewport->Size();
    SetOffset({WithGive(_dragged.x, room.x, view.x), WithGive(_dragged.y, room.y, view.y)});
}

void ScrollView::OnDragEnd(const PointerEvent&) {
    _isDragged = false;
    if (_velocity.Length() < kSlowest) StopGliding();  // a finger rolls a little as it lifts
}

bool ScrollView::OnScroll(const PointerEvent& event) {
    if (!_content || !_viewport) return false;
    const Vec2 room = Room(), offset = Offset();
    const Vec2 notches = vertical ? Vec2{0, -event.scroll.y} : Vec2{-event.scroll.y, 0};
    const Vec2 wanted = offset + notches * kNotch;
    const Vec2 next{std::clamp(wanted.x, 0.0f, room.x), std::clamp(wanted.y, 0.0f, room.y)};
    StopGliding();
    if (next == offset) return false;  // at its end it leaves the wheel to the list around it
    SetOffset(next);
    return true;
}

}  // namespace quenrel
