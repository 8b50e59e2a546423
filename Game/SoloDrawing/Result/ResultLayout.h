#pragma once

#include "Engine/UI/Rectangle.h"
#include "Game/SoloDrawing/Result/PictureRoom.h"

namespace quenrel {

// Shares a result screen out: the picture in the room's opening, and a column of boxes on either side. It stands on a
// node that fills the screen; the columns stand in one that fills the safe area. Pictures are measured in the world,
// and a camera's size is half its view's height.
class ResultLayout : public Component {
public:
    static constexpr float kCloseSeconds = 0.7f;  // when the tools have gone, the camera glides for as long as this
    FIELDS(_room, _leftColumn, _rightColumn)

    // From how far the camera shows the result: as usual, but farther where a wide picture would lie below the boxes.
    static float CameraSizeFor(const Bounds& picture, float usualSize, Vec2 screen);
    // The room closes around the picture while the camera glides back to this size.
    void CloseAround(const Bounds& picture, float cameraSize);

private:
    Ref<PictureRoom> _room;
    Ref<Rectangle> _leftColumn, _rightColumn;
};

}  // namespace quenrel
