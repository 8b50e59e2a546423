// Cancelling: the source cancels, tokens are handed to whoever should stop.
#pragma once

#include <functional>
#include <memory>

#include "Engine/Async/Task.h"

namespace quenrel {

namespace detail {
struct CancelState;
}

// Ends its callback when it goes out of scope: after that the callback never runs.
class CancelRegistration {
public:
    CancelRegistration() = default;
    CancelRegistration(CancelRegistration&& other) noexcept;
    CancelRegistration& operator=(CancelRegistration&& other) noexcept;
    ~CancelRegistration() { Dispose(); }
    void Dispose();

private:
    friend class CancelToken;
    std::shared_ptr<detail::CancelState> _state;
    int _id = 0;
};

class CancelToken {
public:
    CancelToken() = default;  // never cancelled
    bool IsCancelled() const;
    void ThrowIfCancelled() const {
        if (IsCancelled()) throw Cancelled();
    }
    // Runs inside Cancel(), on the thread that cancels; at once when it is cancelled already.
    [[nodiscard]] CancelRegistration OnCancel(std::function<void()> callback) const;

private:
    friend class CancelSource;
    std::shared_ptr<detail::CancelState> _state;
};

// Cancelling twice is harmless. A source that ends does not cancel, but a time limit that it set goes on.
class CancelSource {
public:
    CancelSource();
    CancelToken Token() const;
    bool IsCancelled() const { return Token().IsCancelled(); }
    void Cancel() const;
    void CancelAfter(double realSeconds) const;

private:
    std::shared_ptr<detail::CancelState> _state;
};

// Real time. Cancelling ends the wait at once, as cancelled.
Task<> Delay(double realSeconds, CancelToken token = {});
// The same task, but given up (as cancelled) when the token is cancelled; the work itself goes on.
template <class T>
Task<T> OrCancelled(Task<T> task, CancelToken token) {
    token.ThrowIfCancelled();
    CompletionSource<> cancelled;
    const CancelRegistration registration = token.OnCancel([cancelled] { cancelled.TrySetResult(); });
    if (co_await WhenAny(task, cancelled.GetTask()) == 1) throw Cancelled();
    co_return co_await task;
}

}  // namespace quenrel
