#include "Game/DrawScripts/Drawers/DrawerLife.h"

#include "Engine/Base/Log.h"

namespace quenrel {

bool DrawerLife::Refuse(const std::string& why) const {
    LogError(_name + ": " + why);
    return false;
}

bool DrawerLife::MayInitialize(const InputRouter* input, const Camera* camera, const char* withoutCamera) const {
    if (_state == DrawerState::Disposed) return Refuse("Initialize called after Shutdown.");
    if (!input) return Refuse("InputRouter was not provided.");
    if (!camera) return Refuse(withoutCamera);
    return true;
}

void DrawerLife::Bind(InputRouter& input, Camera& camera) {
    _input = input;
    _camera = camera;
    _state = DrawerState::Initialized;
}

bool DrawerLife::ApplySettings(std::shared_ptr<LineRuntimeSettings> settings) {
    if (_state == DrawerState::Disposed) return Refuse("ApplySettings called after Shutdown.");
    if (_state == DrawerState::Created) return Refuse("ApplySettings called before Initialize.");
    if (!settings) return Refuse("ApplySettings received null settings.");
    _settings = std::move(settings);
    if (_state != DrawerState::Active) _state = DrawerState::Configured;
    return true;
}

LineRuntimeSettings* DrawerLife::SettingsFor(const char* call) const {
    if (!_settings) Refuse(std::string(call) + " called before ApplySettings.");
    return _settings.get();
}

bool DrawerLife::MayActivate() const {
    if (_state == DrawerState::Created) return Refuse("Activate called before Initialize.");
    if (_state == DrawerState::Disposed) return Refuse("Activate called after Shutdown.");
    if (!_settings) return Refuse("Activate called before ApplySettings.");
    if (!_input || !_camera) return Refuse("Activate failed because dependencies are missing.");
    return true;
}

bool DrawerLife::Deactivate(const void* drawer) {
    if (_state == DrawerState::Disposed) return false;
    if (_input) {
        _input->PrimaryDown.UnsubscribeAll(drawer);
        _input->PrimaryMove.UnsubscribeAll(drawer);
        _input->PrimaryUp.UnsubscribeAll(drawer);
        _input->PrimaryCancelled.UnsubscribeAll(drawer);
    }
    _state = _settings ? DrawerState::Configured : _camera || _input ? DrawerState::Initialized : DrawerState::Created;
    return true;
}

bool DrawerLife::Shutdown() {
    if (_state == DrawerState::Disposed) return false;
    _state = DrawerState::Disposed;
    _input = nullptr;
    _camera = nullptr;
    _settings = nullptr;
    return true;
}

}  // namespace quenrel
