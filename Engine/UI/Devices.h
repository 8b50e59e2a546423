// Fingers, pen and mouse, as they are in this frame. Positions are pixels of the screen, origin at the bottom left.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

// Where a pointer came along since the last frame: its old place first, then one a report. Its new place isn't in it,
// and the frame in which it goes down has none.
using Way = std::vector<Vec2>;

struct PenState {
    bool attached = false;
    bool inRange = false;
    bool tip = false, pressed = false, released = false;  // held; went down, came up in this frame
    Vec2 position;
    Way way{};
};

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };
struct Touch {
    int id = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 position;
    Way way{};
    double late = 0;  // seconds that this had to wait for its frame
};

struct MouseState {
    bool present = false;
    Vec2 position;
    bool left = false, leftPressed = false, leftReleased = false;
    bool middle = false, middlePressed = false, middleReleased = false;
    float scroll = 0;  // 120 a notch
    Way way{};
};

// Every phase of a touch is seen for one frame, also when down and up arrive together. A finger is never a mouse too.
struct Devices {
    PenState pen;
    std::vector<Touch> touches;  // in the order in which they came
    MouseState mouse;
    std::string typed;  // text entered in this frame
    struct Key {
        int code;  // SDL's key codes
        bool control, shift;
    };
    std::vector<Key> keys;
    std::function<void(const std::string&)> copy;  // to the clipboard, where there is one
    bool wantsText = false;   // somebody is typing: the window shows a keyboard where there is none
    bool wantsLatin = false;  // and keys of other scripts write what a Latin keyboard has in their place

    static Devices& Current();
};

}  // namespace quenrel
