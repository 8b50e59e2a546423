// A bulge travels along the stroke, again and again.
#pragma once

#include <vector>

#include "Engine/Scene/Component.h"

namespace quenrel {

class LineMeshRenderer;

class MeshPulseWidthTravelAnimator : public Component {
public:
    void Rebind();  // after the stroke's own points or width have changed

    void OnEnabled() override { Rebind(); }
    void OnUpdate() override;

private:
    Ref<LineMeshRenderer> _line;
    float _center01 = 0;
    float _totalLength = 0;
    std::vector<float> _shares, _widthMul;
};

}  // namespace quenrel
