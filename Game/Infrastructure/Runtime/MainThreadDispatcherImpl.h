/*
 * Declares the component that runs queued actions on the main thread and also tells other threads
 * whether the app is paused or focused. Its engine callbacks keep the flags up to date.
 */
#pragma once

#include <atomic>
#include <deque>
#include <mutex>
#include <vector>

#include "Engine/Scene/Component.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"
#include "Game/Infrastructure/Runtime/IMainThreadDispatcher.h"

namespace quenrel {

// Lives as long as the app. A second one, made while the first lives, destroys itself.
class MainThreadDispatcherImpl : public Component, public IMainThreadDispatcher, public IAppLifecycleState {
public:
    static constexpr int MaxActionsPerFrame = 8;

    void Enqueue(std::function<void()> action) override;
    bool IsPaused() const override { return _isPaused; }
    bool HasFocus() const override { return _hasFocus; }

    void OnCreated() override;
    void OnUpdate() override;
    void OnFocusChanged(bool focused) override { _hasFocus = focused; }
    void OnPauseChanged(bool paused) override { _isPaused = paused; }
    void OnDestroyed() override;

private:
    static Ref<MainThreadDispatcherImpl> _instance;

    // Guards _executionQueue only; _temp is touched by OnCreated and OnUpdate alone.
    std::mutex _mutex;
    std::deque<std::function<void()>> _executionQueue;
    // A member rather than a local, so its storage is reused from frame to frame.
    std::vector<std::function<void()>> _temp;  // this frame's actions
    // Atomic because these flags are read from other threads without the mutex.
    std::atomic<bool> _isPaused = false;
    std::atomic<bool> _hasFocus = true;
};

}  // namespace quenrel
