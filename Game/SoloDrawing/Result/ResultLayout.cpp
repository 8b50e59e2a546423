#include "Game/SoloDrawing/Result/ResultLayout.h"

#include "Engine/UI/Canvas.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"

namespace quenrel {

namespace {

constexpr float kViewHeight = 1080;      // twice a camera's size, in canvas units
constexpr Vec2 kLeastPaper{2400, 1600};  // the window may have had another shape when the drawing began
constexpr Vec2 kOpening{860, 740}, kPictureMargin{120, 60};
constexpr float kWidestOpening = 1160;
constexpr float kBoxesAppear = 0.7f;  // when the room has closed so far; until then they would lie on the picture
constexpr float kColumnWidth = 300, kNarrowColumnWidth = 216, kColumnMargin = 32;

// The canvases' rectangles follow the window only after the late updates.
Vec2 CanvasSize() { return Screen::Size() / Canvas::PixelsPerUnit(); }

// In canvas units, and as far to one side of the screen's middle as to the other: the opening is in the middle.
Vec2 SizeOf(const Bounds& picture, Vec2 middle, float cameraSize) {
    const Vec2 away = picture.Center().XY() - middle;
    return (picture.Size().XY() / 2 + Vec2{std::abs(away.x), std::abs(away.y)}) * (kViewHeight / cameraSize);
}

float WidestOpening() {
    return std::min(kWidestOpening, CanvasSize().x - 2 * (kNarrowColumnWidth + 2 * kColumnMargin));
}

const Rectangle& SafeAreaOf(const Rectangle& column) { return *Rectangle::Of(*column.GetNode().Parent()); }

// In the middle of the room that it has; `inwards` is 1 at the left edge and -1 at the right one.
void PlaceColumn(Rectangle& column, float room, float inwards) {
    const Vec2 size{std::clamp(room - 2 * kColumnMargin, kNarrowColumnWidth, kColumnWidth), column.SizeDelta().y};
    const Vec2 place{inwards * room / 2, 0};
    if (size != column.SizeDelta()) column.SetSizeDelta(size);
    if (place != column.AnchoredPosition()) column.SetAnchoredPosition(place);
}

}  // namespace

Bounds ResultLayout::PictureOf(const std::vector<std::shared_ptr<DrawnLine>>& lines, float usualSize) {
    std::vector<Bounds> strokes;
    for (const auto& line : lines) strokes.push_back(line->Bounds());
    return PictureOf(strokes, usualSize);
}

Bounds ResultLayout::PictureOf(const std::vector<Bounds>& strokes, float usualSize) {
    const Vec2 screen = CanvasSize();
    const Vec2 half =
        Vec2{std::max(screen.x, kLeastPaper.x), std::max(screen.y, kLeastPaper.y)} * (usualSize / kViewHeight);
    const Rect paper = Rect::Between(-half, half);
    Bounds picture;
    for (const Bounds& box : strokes) {
        if (Rect::Between(box.min.XY(), box.max.XY()).Overlaps(paper)) picture.Add(box);
    }
    return picture;
}

float ResultLayout::CameraSizeFor(const Bounds& picture, float usualSize, Vec2 middle) {
    const Vec2 size = SizeOf(picture, middle, usualSize), room = Vec2{WidestOpening(), kOpening.y} - kPictureMargin;
    return usualSize * std::max({1.0f, size.x / room.x, size.y / room.y});
}

void ResultLayout::CloseAround(const Bounds& picture, Camera* camera, float usualSize) {
    if (_camera && _room) _firstOpening = _room->opening;
    _picture = picture;
    _camera = camera;
    if (camera) {
        _firstSize = camera->orthographicSize;
        _firstPlace = camera->GetNode().Position().XY();
    }
    _usualSize = std::max(usualSize, 0.1f);
    _closing.Kill();
    _closing = Animate(
                   kCloseSeconds, [this](float share) { _closed = share; }, _closed = 0, 1)
                   .Ease(Easing::InOutSine)
                   .BoundTo(GetNode());
    Arrange();
}

void ResultLayout::Arrange() {
    if (!_room) return;
    const Vec2 screen = CanvasSize(), middle = movesCamera ? _picture.Center().XY() : Vec2{};
    const float cameraSize = CameraSizeFor(_picture, _usualSize, middle);
    const float wanted = std::max(SizeOf(_picture, middle, cameraSize).x + kPictureMargin.x, kOpening.x);
    const Vec2 opening{std::min(wanted, WidestOpening()), kOpening.y};
    _room->opening = Lerp(_firstOpening.value_or(screen), opening, _closed);
    if (_camera && (movesCamera || _closed >= 1)) _camera->orthographicSize = Lerp(_firstSize, cameraSize, _closed);
    if (_camera && movesCamera) {
        Node& node = _camera->GetNode();
        node.SetPosition(Vec3(Lerp(_firstPlace, middle, _closed), node.Position().z));
    }

    // Once there they stay, also while the room glides on to another picture.
    _boxesAlpha = std::max(_boxesAlpha, Clamp01((_closed - kBoxesAppear) / (1 - kBoxesAppear)));
    for (const Ref<Rectangle>& column : {_leftColumn, _rightColumn}) {
        if (column) column->GetNode().GetOrAdd<Group>().alpha = _boxesAlpha;
    }
    const float beside = (screen.x - opening.x) / 2;
    if (_leftColumn) PlaceColumn(*_leftColumn, beside - SafeAreaOf(*_leftColumn).AnchorMin().x * screen.x, 1);
    if (_rightColumn) PlaceColumn(*_rightColumn, beside - (1 - SafeAreaOf(*_rightColumn).AnchorMax().x) * screen.x, -1);
}

}  // namespace quenrel
