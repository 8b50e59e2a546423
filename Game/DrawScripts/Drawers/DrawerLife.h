// The life that all drawers share, and what they were given on the way. A call that comes out of order is one line in
// the log and changes nothing.
#pragma once

#include <memory>
#include <string>

#include "Engine/Graphics/Camera.h"
#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Input/InputRouter.h"

namespace quenrel {

enum class DrawerState { Created = 0, Initialized = 1, Configured = 2, Active = 3, Disposed = 4 };

class DrawerLife {
public:
    explicit DrawerLife(std::string drawerName) : _name(std::move(drawerName)) {}

    DrawerState State() const { return _state; }
    InputRouter* Input() const { return _input.Get(); }
    Camera* View() const { return _camera.Get(); }
    // As the stroke in progress began: another finger may choose the next one's meanwhile.
    const LineRuntimeSettings& StrokeSettings() const { return _strokeSettings; }

    // These answer whether the drawer may go on.
    bool MayInitialize(const InputRouter* input, const Camera* camera,
                       const char* withoutCamera = "Camera was not provided.") const;
    bool ApplySettings(std::shared_ptr<LineRuntimeSettings> settings);
    // An active drawer hears of the pointer.
    template <class Drawer>
    bool Activate(Drawer* drawer, void (Drawer::*down)(Vec2), void (Drawer::*move)(Vec2), void (Drawer::*up)(Vec2),
                  void (Drawer::*cancelled)()) {
        if (!MayActivate()) return false;
        _state = DrawerState::Active;
        _input->PrimaryDown.Subscribe(drawer, down);
        _input->PrimaryMove.Subscribe(drawer, move);
        _input->PrimaryUp.Subscribe(drawer, up);
        _input->PrimaryCancelled.Subscribe(drawer, cancelled);
        return true;
    }
    bool Deactivate(const void* drawer);
    bool Shutdown();
    void Bind(InputRouter& input, Camera& camera);
    void BeginStroke() { _strokeSettings = *_settings; }
    // The next strokes' settings for someone who wants to change them.
    LineRuntimeSettings* SettingsFor(const char* call) const;

private:
    bool MayActivate() const;
    bool Refuse(const std::string& why) const;

    std::string _name;
    DrawerState _state = DrawerState::Created;
    Ref<InputRouter> _input;
    Ref<Camera> _camera;
    std::shared_ptr<LineRuntimeSettings> _settings;  // of the next strokes
    LineRuntimeSettings _strokeSettings;
};

}  // namespace quenrel
