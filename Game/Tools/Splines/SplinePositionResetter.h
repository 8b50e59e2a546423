// Each time it is enabled it moves its node to the world's origin, and leaves the node's splines where they were.
#pragma once

#include "Engine/Scene/Component.h"

namespace quenrel {

class SplinePositionResetter : public Component {
public:
    void OnEnabled() override { ResetTransformAndKeepSplinePositions(); }

private:
    void ResetTransformAndKeepSplinePositions();
};

}  // namespace quenrel
