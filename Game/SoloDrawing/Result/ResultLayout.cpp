#include "Game/SoloDrawing/Result/ResultLayout.h"

#include "Engine/UI/Motion.h"

namespace quenrel {

namespace {

constexpr float kPictureMargin = 120, kWidestOpening = 1160;
constexpr float kColumnWidth = 300, kNarrowColumnWidth = 216, kColumnMargin = 32;

// In canvas units, and as far to the left of the screen's middle as to the right: the opening is in the middle.
float WidthOf(const Bounds& picture, float cameraSize, Vec2 screen) {
    if (picture.IsEmpty()) return 0;
    const float width = picture.Size().x + 2 * std::abs(picture.Center().x);
    return width * screen.y / (2 * std::max(cameraSize, 0.1f));
}

float WidestOpening(Vec2 screen) {
    return std::min(kWidestOpening, screen.x - 2 * (kNarrowColumnWidth + 2 * kColumnMargin));
}

const Rectangle& SafeAreaOf(const Rectangle& column) { return *Rectangle::Of(*column.GetNode().Parent()); }

// In the middle of the room that it has; `inwards` is 1 at the left edge and -1 at the right one.
void PlaceColumn(Rectangle& column, float room, float inwards) {
    column.SetSize({std::clamp(room - 2 * kColumnMargin, kNarrowColumnWidth, kColumnWidth), column.Size().y});
    column.SetAnchoredPosition({inwards * room / 2, 0});
}

}  // namespace

float ResultLayout::CameraSizeFor(const Bounds& picture, float usualSize, Vec2 screen) {
    const float wanted = std::min(WidthOf(picture, usualSize, screen) + kPictureMargin, kWidestOpening);
    return usualSize * std::max(1.0f, wanted / WidestOpening(screen));
}

void ResultLayout::CloseAround(const Bounds& picture, float cameraSize) {
    if (!_room) return;
    const Vec2 screen = Rectangle::Of(GetNode())->Size();
    const float wanted = WidthOf(picture, cameraSize, screen) + kPictureMargin, widest = WidestOpening(screen);
    const Vec2 closed{std::clamp(wanted, std::min(_room->opening.x, widest), widest), _room->opening.y};
    const float beside = (screen.x - closed.x) / 2;
    if (_leftColumn) PlaceColumn(*_leftColumn, beside - SafeAreaOf(*_leftColumn).AnchorMin().x * screen.x, 1);
    if (_rightColumn) PlaceColumn(*_rightColumn, beside - (1 - SafeAreaOf(*_rightColumn).AnchorMax().x) * screen.x, -1);
    const auto show = [room = _room](Vec2 opening) { room->opening = opening; };
    Animate<Vec2>(kCloseSeconds, show, screen, closed).Ease(Easing::InOutSine).BoundTo(GetNode());
}

}  // namespace quenrel
