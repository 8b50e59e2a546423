// Copies splines into the container on its own node, and rounds that container's knots to a grid.
#pragma once

#include "Game/Tools/Splines/Knots.h"

namespace quenrel {

class SplineMerger : public Component {
public:
    SplineContainers sourceContainers;
    float roundStep = 0.2f;

    void MergeSplinesAsSeparate();
    void MergeAllIntoSingleSpline();  // an open one
    void RoundAllKnots();             // their tangents stay

private:
    SplineContainer* GetTargetContainer() const;
};

}  // namespace quenrel
