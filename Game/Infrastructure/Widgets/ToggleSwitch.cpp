#include "Game/Infrastructure/Widgets/ToggleSwitch.h"

namespace quenrel {

void ToggleSwitch::OnEnabled() {
    if (!_toggle) _toggle = GetNode().Get<Toggle>();
    if (!_toggle) return;
    _lastIsOn = _toggle->IsOn();
    Show(_lastIsOn ? 1 : 0);
}

void ToggleSwitch::OnUpdate() {
    if (!_toggle || _toggle->IsOn() == _lastIsOn) return;
    _lastIsOn = _toggle->IsOn();
    _animation.Kill();
    _animation = Animate(_moveDuration, [this](float on) { Show(on); }, _shown, _lastIsOn ? 1 : 0);
    _animation.Ease(Easing::Linear).Unscaled().BoundTo(GetNode());
}

void ToggleSwitch::Show(float on) {
    _shown = on;
    if (_handle) _handle->SetAnchoredPosition({Lerp(_xOff, _xOn, on), _handle->AnchoredPosition().y});
    if (_background) _background->paint = Lerp(_offColor, _onColor, on);
    if (_modeLabel) _modeLabel->SetText(_lastIsOn ? _privateText : _publicText);
}

}  // namespace quenrel
