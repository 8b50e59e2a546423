// What a step host does in one of its two ways: show a hint, and say what strokes are compared with.
#pragma once

#include "Game/GuidedDrawing/Hints/IHintReferenceSource.h"

namespace quenrel {

class ISplineStepModeDriver {
public:
    virtual ~ISplineStepModeDriver() = default;
    virtual IHintReferenceSource& ReferenceSource() = 0;
    virtual void Render(int sortingOrder) = 0;  // in place of what was shown before
    virtual void Hide() = 0;
    virtual void Prewarm() = 0;
};

}  // namespace quenrel
