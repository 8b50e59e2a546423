/*
 * Queues actions from any thread and runs them in order in OnUpdate, at most MaxActionsPerFrame at
 * a time; the rest wait for later frames.
 */
#include "Game/Infrastructure/Runtime/MainThreadDispatcherImpl.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

Ref<MainThreadDispatcherImpl> MainThreadDispatcherImpl::_instance;

void MainThreadDispatcherImpl::OnCreated() {
    if (_instance && _instance != this) {
        GetNode().Destroy();
        return;
    }
    _instance = this;
    GetNode().SurviveSceneLoads();
    _temp.reserve(64);
}

void MainThreadDispatcherImpl::Enqueue(std::function<void()> action) {
    // Calling an empty std::function would throw later, far from whoever queued it.
    if (!action) return;
    const std::lock_guard lock(_mutex);
    _executionQueue.push_back(std::move(action));
}

void MainThreadDispatcherImpl::OnUpdate() {
    _temp.clear();
    {
        // Held only while actions are moved out. They run unlocked, since an action may call
        // Enqueue, which takes this same non-recursive mutex.
        const std::lock_guard lock(_mutex);
        while (!_executionQueue.empty() && _temp.size() < MaxActionsPerFrame) {
            _temp.push_back(std::move(_executionQueue.front()));
            _executionQueue.pop_front();
        }
    }
    for (const std::function<void()>& action : _temp) {
        // Caught one by one, so a failing action doesn't cost the others their turn.
        try {
            action();
        } catch (...) {
            LogException("An action for the main thread failed");
        }
    }
}

void MainThreadDispatcherImpl::OnDestroyed() {
    _isPaused = true;
    _hasFocus = false;
    const std::lock_guard lock(_mutex);
    _executionQueue.clear();
}

}  // namespace quenrel
