#pragma once

#include "Engine/Async/Cancel.h"

namespace quenrel {

// Tells a state's flows whether the visit that started them still lasts.
//
//   void SketchbookState::Enter() { RunSafe(Show(_visit.Enter()), "[SketchbookState]"); }
//   void SketchbookState::Exit() { _visit.Exit(); }
//   Task<> SketchbookState::Show(CancelToken left) {
//       co_await _sceneLoader->LoadAsync(SceneEnum::Sketchbook);
//       if (left.IsCancelled()) co_return;  // after every wait
//       ...
//   }
class EnterVersion {
public:
    EnterVersion() { Exit(); }

    // Begins a visit. The token is cancelled when it ends: by Exit(), or by the next Enter().
    CancelToken Enter() {
        Exit();
        _left = {};
        return Token();
    }
    void Exit() { _left.Cancel(); }
    CancelToken Token() const { return _left.Token(); }     // the present visit's; between visits a cancelled one
    bool IsActive() const { return !_left.IsCancelled(); }  // for handlers of views and services

private:
    CancelSource _left;
};

}  // namespace quenrel
