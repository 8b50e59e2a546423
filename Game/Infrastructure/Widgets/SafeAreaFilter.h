#pragma once

#include "Engine/Graphics/Camera.h"
#include "Engine/UI/Rectangle.h"

namespace quenrel {

// Keeps a rectangle clear of notches and round corners.
class SafeAreaFilter : public Component {
public:
    bool landscapeOnlyLeftRight = true;
    bool neverApplyTopBottom = false;
    FIELDS(_target, landscapeOnlyLeftRight, neverApplyTopBottom)

    void ApplyNow();      // costs nothing while neither screen nor safe area changed
    void ForceRefresh();  // in two frames, when a turned screen has settled

    void OnEnabled() override { ApplyNow(); }
    void OnDisabled() override { StopRoutine(_refresh); }

private:
    Rectangle* Target() const { return _target ? _target.Get() : Rectangle::Of(GetNode()); }

    Ref<Rectangle> _target;  // its own when none is named
    Rect _lastSafeArea;
    Vec2 _lastScreen;
    RoutineHandle _refresh;
};

}  // namespace quenrel
