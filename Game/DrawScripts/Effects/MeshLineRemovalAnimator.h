// Takes a stroke off the drawing: it drifts apart, shimmers and fades for a second, then its object is destroyed.
// Adding the component is all there is to do.
#pragma once

#include <vector>

#include "Engine/Base/Math.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

class LineMeshRenderer;

class MeshLineRemovalAnimator : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override { StopAllRoutines(); }

private:
    Routine Remove(LineMeshRenderer& line);
};

// The same for strokes that are drawn by the engine's own LineRenderer.
class LineRemovalAnimator : public Component {
public:
    void OnStarted() override;

private:
    Routine Remove();
};

}  // namespace quenrel
