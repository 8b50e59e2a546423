// A lock that flows wait for without blocking a thread. First come, first served.
#pragma once

#include <deque>

#include "Engine/Async/Cancel.h"

namespace quenrel {

class AsyncLock : public Object {
public:
    // Holds the lock until it goes out of scope.
    class Guard {
    public:
        Guard(Guard&& other) noexcept : _lock(std::exchange(other._lock, nullptr)) {}
        Guard& operator=(Guard&&) = delete;
        ~Guard() {
            if (_lock) _lock->Release();
        }

    private:
        friend class AsyncLock;
        explicit Guard(AsyncLock* lock) : _lock(lock) {}
        Ref<AsyncLock> _lock;  // a flow may be cleaned up after its owner, and the lock in that, have gone
    };

    Task<Guard> Acquire(CancelToken token = {});

private:
    void Release();

    bool _taken = false;
    std::deque<CompletionSource<>> _waiting;
};

}  // namespace quenrel
