#include "Engine/Async/AsyncLock.h"

namespace quenrel {

Task<AsyncLock::Guard> AsyncLock::Acquire(CancelToken token) {
    token.ThrowIfCancelled();
    if (_taken) {
        CompletionSource<> turn;
        _waiting.push_back(turn);
        const CancelRegistration registration = token.OnCancel([turn] { turn.TrySetCancelled(); });
        co_await turn.GetTask();  // the lock is handed over still taken
    }
    _taken = true;
    co_return Guard(this);
}

void AsyncLock::Release() {
    while (!_waiting.empty()) {
        const CompletionSource<> next = _waiting.front();
        _waiting.pop_front();
        if (next.TrySetResult()) return;  // false: it was cancelled while it waited
    }
    _taken = false;
}

}  // namespace quenrel
