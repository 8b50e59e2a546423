// Tells whether two fingers push the view, or pinch and twist it too. Goes from one to the other only when it is meant,
// so that the view doesn't jitter.
//
// A screen reports at its own pace, and each finger by itself: a frame may see only one of them move. So they are
// judged by what they did in a sixtieth of a second, however many frames that was, or in each sixtieth of a longer one.
#pragma once

#include "Engine/UI/Devices.h"

namespace quenrel {

enum class TwoFingerGestureMode { None = 0, Pan = 1, Transform = 2 };

class TwoFingerGesture {
public:
    // What moves the view.
    struct Change {
        Vec2 oldCenter, center;  // pixels; the middle between the fingers
        float pinch = 0;         // pixels that they came closer
        float rotate = 0;        // degrees, counter-clockwise positive
    };
    Change Follow(const Touch& first, const Touch& second);  // once a frame
    void Clear() { *this = {}; }

private:
    struct Fingers {
        int idA = -1, idB = -1;
        Vec2 a, b;
        double time = 0;
    };
    struct Movement {
        float pan, pinch, rotate;  // in a sixtieth of a second
    };
    void Judge(const Movement& movement);
    void AskFor(TwoFingerGestureMode mode);

    Fingers _judged;  // as they were then
    TwoFingerGestureMode _mode = TwoFingerGestureMode::None;
    TwoFingerGestureMode _candidate = TwoFingerGestureMode::None;
    int _timesAsked = 0;  // for it, in a row
};

}  // namespace quenrel
