// Makes the points of the LineRenderer beside it sway, and draws a smooth curve through them.
#pragma once

#include <vector>

#include "Engine/Base/Fields.h"
#include "Engine/Base/Math.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

class LineRenderer;

class LineWobbleAnimator : public Component {
public:
    float amplitude = 0.15f;
    float frequency = 0.9f;
    Vec3 direction{0, 1, 0};
    int subdivisions = 5;
    float followSpeed = 10;
    FIELDS(amplitude, frequency, direction, subdivisions, followSpeed)

    const std::vector<Vec3>& GetOriginalPoints() const { return _control; }

    void OnCreated() override;
    void OnUpdate() override;

private:
    Ref<LineRenderer> _line;
    std::vector<Vec3> _control, _currentCtrl;
    std::vector<float> _noiseSeed;
};

}  // namespace quenrel
