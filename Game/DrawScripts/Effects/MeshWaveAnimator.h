// A wave runs along the stroke.
#pragma once

#include "Engine/Scene/Component.h"
#include "Game/DrawScripts/Effects/StrokeShape.h"

namespace quenrel {

class MeshWaveAnimator : public Component {
public:
    void RebindFromRenderer();  // after the stroke's own points have changed

    void OnCreated() override { RebindFromRenderer(); }
    void OnEnabled() override {
        if (!_ready) RebindFromRenderer();
    }
    void OnUpdate() override;

private:
    Ref<LineMeshRenderer> _line;
    StrokeShape _shape;
    bool _ready = false;
    double _phase = 0, _phaseSmoothed = 0;  // they grow by tiny steps for as long as the game runs
    float _sinceShown = 0;
};

}  // namespace quenrel
