#pragma once

namespace quenrel {

// Tells a state's flows whether the visit that started them still lasts.
//
//   void SketchbookState::Enter() { RunSafe(Show(_visit.Enter()), "[SketchbookState]"); }
//   void SketchbookState::Exit() { _visit.Exit(); }
//   Task<> SketchbookState::Show(int visit) {
//       co_await _sceneLoader->LoadAsync(SceneEnum::Sketchbook);
//       if (!_visit.IsValid(visit)) co_return;       // after every wait
class EnterVersion {
public:
    int Enter() {
        _isActive = true;
        return ++_version;
    }
    void Exit() {
        _isActive = false;
        ++_version;
    }
    bool IsActive() const { return _isActive; }  // for handlers of views and services
    bool IsValid(int version) const { return _isActive && _version == version; }

private:
    int _version = 0;
    bool _isActive = false;
};

}  // namespace quenrel
