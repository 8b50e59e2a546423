/*
 * Keeps a value within its range and turns finger positions into values. Later changes go through
 * SetSilently, which rounds the value and moves the anchors of fill and handle; SetValue also
 * tells of it if the value became another. A press fixes the grip before drags follow the finger
 * along the handle's parent. Without a handle the finger changes nothing.
 */
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

bool IsUpright(Slider::Direction direction) {
    return direction == Slider::Direction::BottomToTop || direction == Slider::Direction::TopToBottom;
}
bool IsBackwards(Slider::Direction direction) {
    return direction == Slider::Direction::RightToLeft || direction == Slider::Direction::TopToBottom;
}

Rectangle* Above(const Rectangle& rectangle) {
    const Node* parent = rectangle.GetNode().Parent();
    return parent ? Rectangle::Of(*parent) : nullptr;
}

}  // namespace

void Slider::OnCreated() {
    _value = Rounded(_value);
    Show();
}

float Slider::Rounded(float value) const {
    // NaN would slip through the clamp, as it compares false with both bounds.
    if (!std::isfinite(value)) value = _min;
    if (_wholeNumbers) value = static_cast<float>(RoundHalfEven(value));
    // std::clamp needs its bounds in order; a range that is upside down shrinks to its minimum.
    return std::clamp(value, _min, std::max(_min, _max));
}

float Slider::Share() const { return _max > _min ? (_value - _min) / (_max - _min) : 0; }

void Slider::SetRange(float min, float max) {
    _min = min;
    _max = max;
    SetSilently(_value);
}

void Slider::SetWholeNumbers(bool wholeNumbers) {
    _wholeNumbers = wholeNumbers;
    SetSilently(_value);
}

void Slider::SetValue(float value) {
    const float before = _value;
    SetSilently(value);
    if (_value != before) Changed.Raise(_value);
}

void Slider::SetSilently(float value) {
    _value = Rounded(value);
    Show();
}

void Slider::Show() {
    const bool upright = IsUpright(_direction), backwards = IsBackwards(_direction);
    // From right to left with a share of 0.25, the handle stands at 0.75 and the fill reaches from
    // there to 1.
    const float at = backwards ? 1 - Share() : Share();
    if (_fill) {
        Vec2 min = _fill->AnchorMin(), max = _fill->AnchorMax();
        (upright ? min.y : min.x) = backwards ? at : 0;
        (upright ? max.y : max.x) = backwards ? 1 : at;
        _fill->SetAnchors(min, max);
    }
    if (_handle) {
        Vec2 min = _handle->AnchorMin(), max = _handle->AnchorMax();
        (upright ? min.y : min.x) = (upright ? max.y : max.x) = at;
        _handle->SetAnchors(min, max);
    }
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!_handle || !IsInteractable()) return;
    // Whoever takes the handle keeps it where it was taken; elsewhere it jumps to the finger.
    _grip = _handle->ContainsScreenPoint(event.position) ? ShareAt(event.position) - Share() : 0;
    FollowPointer(event.position);
}

void Slider::OnDrag(const PointerEvent& event) {
    if (_handle && IsInteractable()) FollowPointer(event.position);
}

float Slider::ShareAt(Vec2 pixel) const {
    const Rectangle* track = Above(*_handle);
    if (!track) return Share();
    const Rect area = track->LocalRect();
    const Vec2 point = track->ScreenToLocal(pixel);
    // The floor of 1 keeps a track without length from dividing by zero.
    float share = IsUpright(_direction) ? (point.y - area.y) / std::max(1.0f, area.height)
                                        : (point.x - area.x) / std::max(1.0f, area.width);
    // Mirroring concerns lying sliders only. With RightToLeft the two turns cancel out.
    if (!IsUpright(_direction) && Rectangle::IsMirrored()) share = 1 - share;
    return IsBackwards(_direction) ? 1 - share : share;
}

// Taken at 0.55 while the handle stands at 0.5, the grip is 0.05; a finger at 0.75 then sets 0.7.
void Slider::FollowPointer(Vec2 pixel) { SetValue(Lerp(_min, _max, Clamp01(ShareAt(pixel) - _grip))); }

}  // namespace quenrel
