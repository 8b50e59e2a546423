// Gives the SplineStepHost beside it a figure to trace: one SVG path around (0, 0), a hundred to a world unit.
#pragma once

#include <string>

#include "Engine/Base/Color.h"
#include "Engine/Base/Fields.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

class FigurePath : public Component {
public:
    std::string d;
    // A hint takes its time to grow, and the clock runs: this shows the whole figure from the first frame on.
    Color bandColor = kClear;
    float bandWidth = 0.52f;
    FIELDS(d, bandColor, bandWidth)

    void OnCreated() override;
};

}  // namespace quenrel
