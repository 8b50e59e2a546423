// Tells whether two fingers push the view, or pinch and twist it too. Goes from one to the other only when it is meant,
// so that the view doesn't jitter.
#pragma once

#include "Engine/Base/Math.h"

namespace quenrel {

enum class TwoFingerGestureMode { None = 0, Pan = 1, Transform = 2 };

class TwoFingerGesture {
public:
    // What the fingers did in one frame.
    struct Movement {
        float pan;     // pixels that their middle moved
        float pinch;   // pixels that they came closer
        float rotate;  // degrees, counter-clockwise positive
    };

    void Follow(const Movement& movement);
    void Clear() { *this = {}; }

    // What of it moves the view, in the mode after Follow.
    bool Pans(const Movement& movement) const;
    bool Pinches(const Movement& movement) const;
    bool Rotates(const Movement& movement) const;

private:
    void AskFor(TwoFingerGestureMode mode);

    TwoFingerGestureMode _mode = TwoFingerGestureMode::None;
    TwoFingerGestureMode _candidate = TwoFingerGestureMode::None;
    int _candidateFrames = 0;
};

}  // namespace quenrel
