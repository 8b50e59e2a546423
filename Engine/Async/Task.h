// Flows that wait: coroutines that return a Task.
//
//   Task<> SketchbookState::Show() {
//       co_await _sceneLoader->LoadAsync(SceneEnum::Sketchbook);
//       ...                                     // on the main thread again, whatever was awaited
//   }
//   RunSafe(Show(), "[SketchbookState]");
//
// A flow runs at once up to its first real wait, and goes on in a later pass of the scheduler, never inside the call
// that completed what it waited for. Awaiting something that is done already goes straight on. A task ends with a
// value, with a fault, or cancelled; cancellation is an outcome of its own and is never logged. A Task may be dropped
// (the flow goes on), copied, awaited several times, or asked once a frame whether it is done. Flows take their
// arguments by value: what a reference means may be gone when they go on.
//
// A flow that is a method of a component, or takes a node or component by reference as its first argument, ends with
// it: once that is destroyed the flow never goes on, its scopes are cleaned up, and its task is cancelled.
#pragma once

#include <concepts>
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
#include "Engine/Base/Ref.h"

namespace quenrel {

// Thrown by awaiting something that was cancelled.
struct Cancelled : std::exception {
    const char* what() const noexcept override { return "cancelled"; }
};

template <class T>
class Task;

namespace detail {

enum class Outcome { Pending, Done, Faulted, Cancelled };

struct TaskStateBase {
    std::mutex mutex;
    Outcome outcome = Outcome::Pending;
    std::exception_ptr fault;
    bool isFaultSeen = false;  // else it is logged in the end: no failure vanishes
    std::vector<std::function<void()>> continuations;

    ~TaskStateBase();
    bool IsDone() {
        const std::lock_guard lock(mutex);
        return outcome != Outcome::Pending;
    }
    // Posts the continuation once this has ended, at once if it has.
    void Then(std::function<void()> continuation);
    // False when it had ended before.
    bool End(Outcome how, std::exception_ptr error = nullptr);
    bool EndWith(std::exception_ptr error);  // cancelled or faulted, by the kind of the error
    std::exception_ptr Fault();              // none unless it failed
    void Rethrow();
};

template <class T>
struct TaskState : TaskStateBase {
    std::optional<T> value;
};
template <>
struct TaskState<void> : TaskStateBase {};

// A coroutine that returns a task, while it runs. Whoever is to resume it keeps a Ref, so that one that was dropped
// meanwhile is left alone.
class Flow : public Object {
public:
    Flow();
    template <class Owner, class... Arguments>
        requires std::derived_from<Owner, Object>
    explicit Flow(Owner& owner, Arguments&...) : Flow() {
        _hasOwner = true;
        _owner = Ref<const Object>(&owner);
    }
    ~Flow() override;

    // Called where it starts to wait; gives what makes it go on.
    std::function<void()> Suspend(std::coroutine_handle<> handle);

    static void DropAll();
    static void DropOrphans();

    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }

    struct Wait {
        Flow& flow;
        void (*post)(double time, std::function<void()> action);
        double time;
        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<> handle) const { post(time, flow.Suspend(handle)); }
        void await_resume() const {}
    };
    Wait await_transform(NextFrame);
    Wait await_transform(EndOfFrame);
    Wait await_transform(Seconds);
    Wait await_transform(RealSeconds);

    template <class T>
    struct Result {
        Flow& flow;
        std::shared_ptr<TaskState<T>> state;
        bool await_ready() const { return state->IsDone(); }
        void await_suspend(std::coroutine_handle<> handle) const { state->Then(flow.Suspend(handle)); }
        T await_resume() const {
            state->Rethrow();
            if constexpr (!std::is_void_v<T>) {
                if constexpr (std::is_copy_constructible_v<T>) {
                    if (state.use_count() > 1) return *state->value;  // someone else may ask for it too
                }
                return std::move(*state->value);
            }
        }
    };
    template <class T>
    Result<T> await_transform(Task<T> task) {
        return {*this, std::move(task._state)};
    }

private:
    bool IsWaiting() const { return _handle != nullptr; }
    bool IsOrphan() const { return IsWaiting() && _hasOwner && !_owner; }  // its owner was destroyed
    void Resume();
    static void Drop(bool (Flow::*isMeant)() const);

    std::coroutine_handle<> _handle;  // where it waits; none while it runs
    bool _hasOwner = false;
    Ref<const Object> _owner;
    Flow* _previous = nullptr;  // all flows are on one list
    Flow* _next = nullptr;
};

template <class T>
struct Promise : Flow {
    using Flow::Flow;
    ~Promise() override { state->End(Outcome::Cancelled); }  // no news to a flow that came to its end

    Task<T> get_return_object() { return Task<T>(state); }
    void unhandled_exception() { state->EndWith(std::current_exception()); }

    std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();
};

}  // namespace detail

template <class T = void>
class [[nodiscard]] Task {
public:
    struct promise_type;

    Task() = default;  // no task: it must not be awaited
    explicit Task(std::shared_ptr<detail::TaskState<T>> state) : _state(std::move(state)) {}

    explicit operator bool() const { return _state != nullptr; }
    bool IsDone() const { return _state->IsDone(); }  // in any of the three ways
    bool IsFaulted() const { return _state->Fault() != nullptr; }
    bool IsCancelled() const { return IsDone() && _state->outcome == detail::Outcome::Cancelled; }
    std::exception_ptr Fault() const { return _state->Fault(); }
    // Only once it is done; throws what the flow threw.
    std::add_lvalue_reference_t<const T> Result() const {
        _state->Rethrow();
        if constexpr (!std::is_void_v<T>) return *_state->value;
    }
    // On the main thread, in a later pass, however the task ends.
    void Then(std::function<void()> continuation) const { _state->Then(std::move(continuation)); }

private:
    friend class detail::Flow;
    std::shared_ptr<detail::TaskState<T>> _state;
};

template <class T>
struct Task<T>::promise_type : detail::Promise<T> {
    using detail::Promise<T>::Promise;
    void return_value(T value) {
        this->state->value.emplace(std::move(value));
        this->state->End(detail::Outcome::Done);
    }
};
template <>
struct Task<void>::promise_type : detail::Promise<void> {
    using detail::Promise<void>::Promise;
    void return_void() { state->End(detail::Outcome::Done); }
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
        return _state->End(detail::Outcome::Done);
    }
    bool TrySetFault(std::exception_ptr error) const { return _state->EndWith(error); }
    bool TrySetCancelled() const { return _state->End(detail::Outcome::Cancelled); }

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
        if (const std::exception_ptr fault = task.Fault()) LogException(doing, fault);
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
