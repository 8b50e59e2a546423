#pragma once

#include <optional>

#include "Engine/Graphics/Camera.h"
#include "Engine/Tween/Tween.h"
#include "Engine/UI/Rectangle.h"
#include "Game/SoloDrawing/Result/PictureRoom.h"

namespace quenrel {

class DrawnLine;

// Shares a result screen out, whatever shape the window has or gets: the picture in the room's opening, and a column of
// boxes on either side. It stands on a node that fills the screen; the columns stand in one that fills the safe area.
// Pictures are measured in the world, and the usual size is the camera's at the beginning of a drawing.
class ResultLayout : public Component {
public:
    static constexpr float kCloseSeconds = 0.7f;  // when the tools have gone, the camera glides for as long as this
    // Where nobody else glides the camera that far. Then the picture is in the middle, wherever on the paper it lies.
    bool movesCamera = false;
    FIELDS(movesCamera, _room, _leftColumn, _rightColumn)

    // All strokes on the paper as it first stood. One that was made far beside it would leave the picture a speck.
    static Bounds PictureOf(const std::vector<std::shared_ptr<DrawnLine>>& lines, float usualSize);
    static Bounds PictureOf(const std::vector<Bounds>& strokes, float usualSize);
    // From how far the camera shows the result: as usual, but farther where the picture would reach behind the room.
    static float CameraSizeFor(const Bounds& picture, float usualSize, Vec2 middle = {});
    // The room closes around the picture while the camera glides back to that size. From then on it is kept there.
    // When the picture turns out to be another one, they glide on to that.
    void CloseAround(const Bounds& picture, Camera* camera, float usualSize);

    void OnLateUpdate() override { Arrange(); }

private:
    void Arrange();

    Ref<PictureRoom> _room;
    Ref<Rectangle> _leftColumn, _rightColumn;
    Ref<Camera> _camera;
    Bounds _picture;
    float _usualSize = 1;
    float _closed = 0;  // 0..1
    float _boxesAlpha = 0;
    Tween _closing;
    // How it was when that began. Without an opening the room wasn't there yet.
    std::optional<Vec2> _firstOpening;
    float _firstSize = 1;  // the camera's
    Vec2 _firstPlace;
};

}  // namespace quenrel
