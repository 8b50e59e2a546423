#pragma once

#include "Engine/Tween/Tween.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

// The knob and colours of an on/off switch. It follows its toggle, whoever changes that.
class ToggleSwitch : public Component {
public:
    FIELDS(_toggle, _handle, _background, _modeLabel, _privateText, _publicText, _xOn, _xOff, _onColor, _offColor,
           _moveDuration)

    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override { _animation.Kill(); }

private:
    void Show(float on);  // 0 off, 1 on

    Ref<Toggle> _toggle;  // its own when none is named
    Ref<Rectangle> _handle;
    Ref<Card> _background;
    Ref<Label> _modeLabel;
    std::string _privateText = "Private";
    std::string _publicText = "Public";
    float _xOn = 40, _xOff = -40;
    Color _onColor{0, 1, 0};
    Color _offColor{0.5f, 0.5f, 0.5f};
    float _moveDuration = 0.15f;

    bool _lastIsOn = false;
    float _shown = 0;
    Tween _animation;
};

}  // namespace quenrel
