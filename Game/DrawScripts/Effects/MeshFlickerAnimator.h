// The stroke flickers like a failing neon tube. Only a few are dark at the same time.
#pragma once

#include "Engine/Graphics/Renderer.h"

namespace quenrel {

class MeshFlickerAnimator : public Component {
public:
    void LightUp();  // until the next frame, for a picture

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;

private:
    void Switch(bool on);
    void Apply(bool force);

    Ref<MeshRenderer> _renderer;
    std::string_view _tint;  // none: the renderer is switched off instead
    Color _originalColor, _originalEmission;
    float _seed = 0;
    bool _isOn = true;
    double _nextSwitch = 0;
    float _lastFactor = 1;
};

}  // namespace quenrel
