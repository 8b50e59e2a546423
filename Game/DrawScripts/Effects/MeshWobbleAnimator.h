// The stroke trembles like jelly.
#pragma once

#include "Engine/Scene/Component.h"
#include "Game/DrawScripts/Effects/StrokeShape.h"

namespace quenrel {

class MeshWobbleAnimator : public Component {
public:
    void RebindFromRenderer();  // after the stroke's own points have changed
    const std::vector<Vec3>& GetOriginalPoints() const { return _shape.base; }
    const std::vector<Vec3>& GetCurrentPoints() const { return _shape.current; }

    void OnCreated() override { RebindFromRenderer(); }
    // Captures again only if that failed before. Otherwise the line may hold trembling points,
    // which would become the new base.
    void OnEnabled() override {
        if (!_ready) RebindFromRenderer();
    }
    void OnUpdate() override;

private:
    Ref<LineMeshRenderer> _line;
    StrokeShape _shape;
    bool _ready = false;
    // Seeds last from one rebind to the next; the other two are scratch space, refilled in each
    // shown update.
    std::vector<float> _seeds, _noise, _smoothed;
    std::vector<Vec3> _velocities;
    float _sinceShown = 0;
};

}  // namespace quenrel
