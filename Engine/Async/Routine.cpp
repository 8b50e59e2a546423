#include "Engine/Async/Routine.h"

#include <algorithm>

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"

namespace quenrel {

std::suspend_always Routine::promise_type::await_transform(quenrel::NextFrame) {
    wait = {RoutineWait::For::NextFrame, 0, nullptr};
    return {};
}

std::suspend_always Routine::promise_type::await_transform(quenrel::EndOfFrame) {
    wait = {RoutineWait::For::EndOfFrame, 0, nullptr};
    return {};
}

std::suspend_always Routine::promise_type::await_transform(quenrel::Seconds s) {
    wait = {RoutineWait::For::GameTime, Time::Now() + s.seconds, nullptr};
    return {};
}

std::suspend_always Routine::promise_type::await_transform(quenrel::RealSeconds s) {
    wait = {RoutineWait::For::RealTime, Time::RealNow() + s.seconds, nullptr};
    return {};
}

std::suspend_always Routine::promise_type::await_transform(Routine routine) {
    nested = std::exchange(routine._handle, nullptr);
    return {};
}

struct RoutineRunner::Running {
    uint64_t id;
    bool hasOwner;
    Ref<const Object> owner;
    const Object* ownerAddress;
    std::vector<Routine::Handle> stack;  // the last one runs, each before it waits for the next
    int64_t steppedInFrame = -1;
    bool isAdvancing = false;
    bool isStopped = false;

    // Innermost first, as scopes end.
    void Destroy() {
        while (!stack.empty()) {
            const Routine::Handle innermost = stack.back();
            stack.pop_back();
            if (const Routine::Handle nested = std::exchange(innermost.promise().nested, nullptr)) nested.destroy();
            innermost.destroy();
        }
    }
    ~Running() { Destroy(); }
};

RoutineRunner::RoutineRunner() = default;
RoutineRunner::~RoutineRunner() = default;

RoutineHandle RoutineRunner::Start(Routine routine, const Object* owner) {
    auto running = std::make_unique<Running>(++_lastId, owner != nullptr, Ref<const Object>(owner), owner);
    running->stack.push_back(std::exchange(routine._handle, nullptr));
    Running& started = *running;
    const RoutineHandle handle{started.id};
    _running.push_back(std::move(running));
    ++_stepping;  // keeps the routine in place should it stop itself
    Advance(started);
    --_stepping;
    Sweep();
    return handle;
}

void RoutineRunner::Advance(Running& routine) {
    routine.isAdvancing = true;
    routine.steppedInFrame = Time::Frame();
    while (!routine.stack.empty() && !routine.isStopped) {
        const Routine::Handle innermost = routine.stack.back();
        innermost.resume();
        if (routine.isStopped) break;
        Routine::promise_type& promise = innermost.promise();
        if (promise.nested) {  // runs its first step at once
            routine.stack.push_back(std::exchange(promise.nested, nullptr));
            continue;
        }
        if (!innermost.done()) break;  // it waits
        const std::exception_ptr error = promise.error;
        routine.stack.pop_back();
        innermost.destroy();
        if (error) {
            LogException("A routine failed", error);
            routine.isStopped = true;
        }
    }
    routine.isAdvancing = false;
    if (routine.isStopped) routine.Destroy();
}

void RoutineRunner::Stop(RoutineHandle handle) {
    for (const auto& routine : _running) {
        if (routine->id != handle.id) continue;
        routine->isStopped = true;
        if (!routine->isAdvancing) routine->Destroy();  // else it is on the call stack and ends when it returns
        break;
    }
    Sweep();
}

void RoutineRunner::StopAll(const Object* owner) {
    for (size_t i = 0; i < _running.size(); ++i) {
        Running& routine = *_running[i];
        if (routine.ownerAddress != owner || !routine.hasOwner || routine.isStopped) continue;
        routine.isStopped = true;
        if (!routine.isAdvancing) routine.Destroy();
    }
    Sweep();
}

bool RoutineRunner::IsRunning(RoutineHandle handle) const {
    return std::any_of(_running.begin(), _running.end(), [&](const auto& routine) {
        return routine->id == handle.id && !routine->isStopped && !routine->stack.empty();
    });
}

void RoutineRunner::Step() {
    ++_stepping;
    const size_t count = _running.size();  // those started meanwhile have had their step
    for (size_t i = 0; i < count; ++i) {
        Running& routine = *_running[i];
        if (routine.isStopped || routine.isAdvancing || routine.stack.empty()) continue;
        if (routine.hasOwner && !routine.owner) {
            routine.isStopped = true;
            routine.Destroy();
            continue;
        }
        if (routine.steppedInFrame >= Time::Frame()) continue;
        const RoutineWait& wait = routine.stack.back().promise().wait;
        switch (wait.what) {
            case RoutineWait::For::EndOfFrame: continue;
            case RoutineWait::For::GameTime:
                if (Time::Now() < wait.until) continue;
                break;
            case RoutineWait::For::RealTime:
                if (Time::RealNow() < wait.until) continue;
                break;
            case RoutineWait::For::Condition:
                if (!wait.isOver()) continue;
                break;
            case RoutineWait::For::NextFrame: break;
        }
        Advance(routine);
    }
    --_stepping;
    Sweep();
}

void RoutineRunner::EndOfFrame() {
    ++_stepping;
    const size_t count = _running.size();
    for (size_t i = 0; i < count; ++i) {
        Running& routine = *_running[i];
        if (routine.isStopped || routine.isAdvancing || routine.stack.empty()) continue;
        if (routine.stack.back().promise().wait.what == RoutineWait::For::EndOfFrame) Advance(routine);
    }
    --_stepping;
    Sweep();
}

void RoutineRunner::Sweep() {
    if (_stepping > 0) return;
    // Clean-up code may start or stop routines, so what has ended is taken out first and freed afterwards.
    std::vector<std::unique_ptr<Running>> ended;
    for (auto& routine : _running) {
        if ((routine->stack.empty() || routine->isStopped) && !routine->isAdvancing) ended.push_back(std::move(routine));
    }
    if (!ended.empty()) std::erase(_running, nullptr);
}

}  // namespace quenrel
