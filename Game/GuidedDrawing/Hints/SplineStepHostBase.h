// One step of a drawing template: shows its hint, says what strokes are compared with, and carries the step's brush.
#pragma once

#include <string>

#include "Engine/Base/Color.h"
#include "Engine/Scene/Component.h"
#include "Game/GuidedDrawing/Hints/HintSettings.h"
#include "Game/GuidedDrawing/Hints/IHintReferenceSource.h"

namespace quenrel {

class SplineStepHostBase : public Component {
public:
    HintSettings settings;
    bool isCalm = false;  // while the pen is down nothing moves but the ink

    virtual HintReferenceKind ReferenceKind() = 0;
    virtual IHintReferenceSource* GetReferenceSource() = 0;  // may be none
    virtual const SplineContainer* GetReferenceSplines() const = 0;

    virtual void Render(int sortingOrder) = 0;
    virtual void Hide() = 0;
    virtual void Prewarm() {}  // makes what Render will need

    void OnDisabled() override { Hide(); }
};

}  // namespace quenrel
