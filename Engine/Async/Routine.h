// Frame-stepped routines: coroutines that are stepped once a frame and can be stopped at any wait.
//
//   Routine DadiZazeLoadingUI::Countdown() {
//       co_await ShowWord(LocKeys::DadiZaze::CountdownReady, "Ready?");
//       co_await Seconds{0.5f};
//       OnCountdownComplete.Raise();
//   }
//   StartRoutine(Countdown());  // in a component; the first step runs at once
//
// A routine waits for NextFrame, EndOfFrame, Seconds (game time), RealSeconds, another routine, or a task (which may
// end in any way: ask the task). Stopping a routine stops what it waits for too and runs the clean-up of its scopes,
// nothing else. A routine that throws ends alone, with one log line.
#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <vector>

#include "Engine/Async/Task.h"
#include "Engine/Base/Ref.h"

namespace quenrel {

class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (_handle) _handle.destroy();
    }

private:
    friend class RoutineRunner;
    explicit Routine(Handle handle) : _handle(handle) {}
    Handle _handle;
};

// Names a running routine. Asking or stopping one that has ended is harmless.
struct RoutineHandle {
    uint64_t id = 0;
};

class RoutineRunner {
public:
    RoutineRunner();
    ~RoutineRunner();
    RoutineRunner(const RoutineRunner&) = delete;

    // The routine ends when its owner does; without an owner it runs until it ends or is stopped.
    RoutineHandle Start(Routine routine, const Object* owner = nullptr);
    void Stop(RoutineHandle routine);
    void StopAll(const Object* owner);
    void StopAll();
    bool IsRunning(RoutineHandle routine) const;

    void Step();        // once a frame, after the updates
    void EndOfFrame();  // for those that wait for it
    bool IsIdle() const { return _running.empty(); }

private:
    struct Running;
    template <class Condition>
    void AdvanceThose(Condition isDue);
    void Advance(Running& routine);
    void End(Running& routine);
    void Sweep();

    std::vector<std::unique_ptr<Running>> _running;
    uint64_t _lastId = 0;
    int _walking = 0;
};

// What a routine currently waits for.
struct RoutineWait {
    enum class For { NextFrame, EndOfFrame, GameTime, RealTime, Condition } what = For::NextFrame;
    double until = 0;
    std::function<bool()> isOver;
};

struct Routine::promise_type {
    RoutineWait wait;
    std::exception_ptr error;
    Handle nested;  // the routine that this one is about to wait for

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }
    void return_void() {}

    std::suspend_always await_transform(quenrel::NextFrame);
    std::suspend_always await_transform(quenrel::EndOfFrame);
    std::suspend_always await_transform(quenrel::Seconds seconds);
    std::suspend_always await_transform(quenrel::RealSeconds seconds);
    std::suspend_always await_transform(Routine routine);
    template <class T>
    std::suspend_always await_transform(Task<T> task) {
        wait = {RoutineWait::For::Condition, 0, [task] { return task.IsDone(); }};
        return {};
    }
};

}  // namespace quenrel
