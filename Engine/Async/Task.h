// Flows that wait: coroutines that return a Task.
//
//   Task<> DrawLoopState::Complete(CancelToken token) {
//       const bool saved = co_await _saves->SaveAsync(drawing, token);
//       ...                                     // on the main thread again, whatever was awaited
//   }
//   RunSafe(Complete(token), "Completing the drawing");
//
// A flow runs at once up to its first real wait, and goes on in a later pass of the scheduler, never inside the call
// that completed what it waited for. Awaiting something that is done already goes straight on. A task ends with a
// value, with a fault, or cancelled; cancellation is an outcome of its own and is never logged. A Task may be dropped
// (the flow goes on), copied, awaited several times, or asked once a frame whether it is done.
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "Engine/Async/Scheduler.h"
#include "Engine/Async/Waits.h"
#include "Engine/Base/Log.h"

namespace quenrel {

// Thrown by awaiting something that was cancelled.
struct Cancelled : std::exception {
    const char* what() const noexcept override { return "cancelled"; }
};

namespace detail {

enum class Outcome { Pending, Done, Faulted, Cancelled };

struct TaskStateBase {
    std::mutex mutex;
    Outcome outcome = Outcome::Pending;
    std::exception_ptr fault;
    std::vector<std::function<void()>> continuations;

    bool IsDone() {
        const std::lock_guard lock(mutex);
        return outcome != Outcome::Pending;
    }
    // Posts the continuation once this has ended, at once if it has.
    void Then(std::function<void()> continuation);
    // False when it had ended before.
    bool End(Outcome how, std::exception_ptr error);
    bool EndWith(std::exception_ptr error);  // cancelled or faulted, by the kind of the error
    void Rethrow();
};

template <class T>
struct TaskState : TaskStateBase {
    std::optional<T> value;
};
template <>
struct TaskState<void> : TaskStateBase {};

// Every waiting flow is on one list, so that a reset can drop them.
struct FlowLink {
    FlowLink();
    ~FlowLink();
    FlowLink(const FlowLink&) = delete;
    std::coroutine_handle<> handle;
    FlowLink* previous = nullptr;
    FlowLink* next = nullptr;
};
void DestroyWaitingFlows();

}  // namespace detail

template <class T = void>
class [[nodiscard]] Task {
public:
    using State = detail::TaskState<T>;
    struct promise_type;

    Task() = default;  // no task: it must not be awaited
    explicit Task(std::shared_ptr<State> state) : _state(std::move(state)) {}

    explicit operator bool() const { return _state != nullptr; }
    bool IsDone() const { return _state->IsDone(); }  // in any of the three ways
    bool IsFaulted() const { return IsDone() && _state->outcome == detail::Outcome::Faulted; }
    bool IsCancelled() const { return IsDone() && _state->outcome == detail::Outcome::Cancelled; }
    std::exception_ptr Fault() const { return IsDone() ? _state->fault : nullptr; }
    // Only once it is done; throws what the flow threw.
    std::add_lvalue_reference_t<const T> Result() const {
        _state->Rethrow();
        if constexpr (!std::is_void_v<T>) return *_state->value;
    }
    // On the main thread, in a later pass, however the task ends.
    void Then(std::function<void()> continuation) const { _state->Then(std::move(continuation)); }

    struct Awaiter {
        std::shared_ptr<State> state;
        bool await_ready() const { return state->IsDone(); }
        void await_suspend(std::coroutine_handle<> flow) const {
            state->Then([flow] { flow.resume(); });
        }
        T await_resume() const {
            state->Rethrow();
            if constexpr (std::is_void_v<T>) {
                return;
            } else if constexpr (std::is_copy_constructible_v<T>) {
                return *state->value;
            } else {
                return std::move(*state->value);
            }
        }
    };
    Awaiter operator co_await() const { return {_state}; }

private:
    std::shared_ptr<State> _state;
};

namespace detail {

template <class T>
struct PromiseBase {
    std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();
    FlowLink link;

    Task<T> get_return_object() { return Task<T>(state); }
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void unhandled_exception() { state->EndWith(std::current_exception()); }
};

}  // namespace detail

template <class T>
struct Task<T>::promise_type : detail::PromiseBase<T> {
    promise_type() { this->link.handle = std::coroutine_handle<promise_type>::from_promise(*this); }
    void return_value(T value) {
        this->state->value.emplace(std::move(value));
        this->state->End(detail::Outcome::Done, nullptr);
    }
};
template <>
struct Task<void>::promise_type : detail::PromiseBase<void> {
    promise_type() { link.handle = std::coroutine_handle<promise_type>::from_promise(*this); }
    void return_void() { state->End(detail::Outcome::Done, nullptr); }
};

// A task that somebody else ends. The first end wins; later ones answer false. From any thread.
template <class T = void>
class CompletionSource {
public:
    Task<T> GetTask() const { return Task<T>(_state); }
    template <class... V>
    bool TrySetResult(V&&... value) const {
        if constexpr (!std::is_void_v<T>) {
            const std::lock_guard lock(_state->mutex);
            if (_state->outcome != detail::Outcome::Pending || _state->value) return false;
            _state->value.emplace(std::forward<V>(value)...);
        }
        return _state->End(detail::Outcome::Done, nullptr);
    }
    bool TrySetFault(std::exception_ptr error) const { return _state->EndWith(error); }
    bool TrySetCancelled() const { return _state->End(detail::Outcome::Cancelled, nullptr); }

private:
    std::shared_ptr<detail::TaskState<T>> _state = std::make_shared<detail::TaskState<T>>();
};

template <class T>
Task<std::decay_t<T>> FromResult(T&& value) {
    CompletionSource<std::decay_t<T>> source;
    source.TrySetResult(std::forward<T>(value));
    return source.GetTask();
}
inline Task<> CompletedTask() {
    CompletionSource<> source;
    source.TrySetResult();
    return source.GetTask();
}

// Fire and forget: a fault is logged as "<doing>: <error>", a cancellation isn't.
template <class T>
void RunSafe(Task<T> task, std::string doing) {
    if (!task) return;
    task.Then([task, doing = std::move(doing)] {
        if (task.IsFaulted()) LogException(doing, task.Fault());
    });
}

// Ends with the index of whichever ends first, in any way.
template <class... Tasks>
Task<int> WhenAny(const Tasks&... tasks) {
    CompletionSource<int> first;
    int index = 0;
    (tasks.Then([first, i = index++] { first.TrySetResult(i); }), ...);
    return first.GetTask();
}

}  // namespace quenrel
