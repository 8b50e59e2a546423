#include "Engine/Async/Cancel.h"

#include <atomic>
#include <map>
#include <mutex>

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"

namespace quenrel {

namespace detail {

struct CancelState {
    // Held while callbacks run, so that disposing a registration elsewhere waits for them; recursive, because a
    // callback may dispose its own.
    std::recursive_mutex mutex;
    std::atomic<bool> cancelled = false;
    int lastId = 0;
    std::map<int, std::function<void()>> callbacks;

    void Cancel() {
        const std::lock_guard lock(mutex);
        cancelled = true;
        while (!callbacks.empty()) {
            const auto callback = std::move(callbacks.begin()->second);
            callbacks.erase(callbacks.begin());
            try {
                callback();
            } catch (...) {
                LogException("A cancellation callback failed");
            }
        }
    }
};

}  // namespace detail

CancelRegistration::CancelRegistration(CancelRegistration&& other) noexcept
    : _state(std::move(other._state)), _id(other._id) {}

CancelRegistration& CancelRegistration::operator=(CancelRegistration&& other) noexcept {
    if (this != &other) {
        Dispose();
        _state = std::move(other._state);
        _id = other._id;
    }
    return *this;
}

void CancelRegistration::Dispose() {
    if (!_state) return;
    const std::shared_ptr<detail::CancelState> state = std::move(_state);
    const std::lock_guard lock(state->mutex);
    state->callbacks.erase(_id);
}

bool CancelToken::IsCancelled() const { return _state && _state->cancelled; }

CancelRegistration CancelToken::OnCancel(std::function<void()> callback) const {
    CancelRegistration registration;
    if (!_state) return registration;
    const std::lock_guard lock(_state->mutex);
    if (_state->cancelled) {
        callback();
        return registration;
    }
    registration._state = _state;
    registration._id = ++_state->lastId;
    _state->callbacks.emplace(registration._id, std::move(callback));
    return registration;
}

CancelSource::CancelSource() : _state(std::make_shared<detail::CancelState>()) {}

CancelToken CancelSource::Token() const {
    CancelToken token;
    token._state = _state;
    return token;
}

void CancelSource::Cancel() const { _state->Cancel(); }

void CancelSource::CancelAfter(double realSeconds) const {
    const std::weak_ptr<detail::CancelState> state = _state;
    Scheduler::PostAt(Time::RealNow() + realSeconds, [state] {
        if (const auto alive = state.lock()) alive->Cancel();
    });
}

Task<> Delay(double realSeconds, CancelToken token) {
    token.ThrowIfCancelled();
    CompletionSource<> end;
    const CancelRegistration registration = token.OnCancel([end] { end.TrySetCancelled(); });
    Scheduler::PostAt(Time::RealNow() + realSeconds, [end] { end.TrySetResult(); });
    co_await end.GetTask();
}

}  // namespace quenrel
