#include "Engine/Async/Routine.h"

#include <algorithm>
#include <typeindex>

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
    wait = {RoutineWait::For::GameTime, Time::Now() + s.seconds - kTimeSlack, nullptr};
    return {};
}

std::suspend_always Routine::promise_type::await_transform(quenrel::RealSeconds s) {
    wait = {RoutineWait::For::RealTime, Time::RealNow() + s.seconds - kTimeSlack, nullptr};
    return {};
}

std::suspend_always Routine::promise_type::await_transform(Routine routine) {
    nested = std::exchange(routine._handle, nullptr);
    return {};
}

struct RoutineRunner::Running {
    uint64_t id;
    std::vector<Routine::Handle> stack;  // the last one runs, each before it waits for the next
    bool hasOwner;
    Ref<const Object> owner;
    std::type_index ownerType;
    int64_t steppedInFrame = -1;
    bool isAdvancing = false;
    bool isStopped = false;

    bool IsOver() const { return isStopped || stack.empty(); }
};

namespace {

// Innermost first, as scopes end. What runs here may start and stop routines, the one that ends included.
void CleanUp(std::vector<Routine::Handle> stack) {
    for (; !stack.empty(); stack.pop_back()) stack.back().destroy();
}

bool IsWaitOver(const RoutineWait& wait) {
    switch (wait.what) {
        case RoutineWait::For::NextFrame:
            return true;
        case RoutineWait::For::EndOfFrame:
            return false;
        case RoutineWait::For::GameTime:
            return !(Time::Now() < wait.until);
        case RoutineWait::For::RealTime:
            return !(Time::RealNow() < wait.until);
        case RoutineWait::For::Condition:
            return wait.isOver();
    }
    return true;
}

}  // namespace

RoutineRunner::RoutineRunner() = default;
RoutineRunner::~RoutineRunner() { StopAll(); }

RoutineHandle RoutineRunner::Start(Routine routine, const Object* owner) {
    const RoutineHandle handle{++_lastId};
    _running.push_back(std::make_unique<Running>(Running{handle.id,
                                                         {std::exchange(routine._handle, nullptr)},
                                                         owner != nullptr,
                                                         owner,
                                                         owner ? typeid(*owner) : typeid(Routine)}));
    ++_walking;  // keeps it in place should it stop itself
    Advance(*_running.back());
    --_walking;
    Sweep();
    return handle;
}

void RoutineRunner::Advance(Running& routine) {
    routine.isAdvancing = true;
    routine.steppedInFrame = Time::Frame();
    while (!routine.IsOver()) {
        const Routine::Handle innermost = routine.stack.back();
        innermost.resume();
        Routine::promise_type& promise = innermost.promise();
        if (promise.nested) {  // runs its first step at once
            routine.stack.push_back(std::exchange(promise.nested, nullptr));
        } else if (promise.error) {
            LogException("A routine of " + TypeName(routine.ownerType) + " failed", promise.error);
            routine.isStopped = true;
        } else if (innermost.done()) {
            routine.stack.pop_back();
            innermost.destroy();
        } else {
            break;  // it waits
        }
    }
    routine.isAdvancing = false;
    if (routine.isStopped) CleanUp(std::exchange(routine.stack, {}));
}

// One that is just running is on the call stack, and ends when it comes to its next wait.
void RoutineRunner::End(Running& routine) {
    routine.isStopped = true;
    if (!routine.isAdvancing) CleanUp(std::exchange(routine.stack, {}));
}

void RoutineRunner::Stop(RoutineHandle handle) {
    const auto found =
        std::find_if(_running.begin(), _running.end(), [&](const auto& r) { return r->id == handle.id; });
    if (found == _running.end()) return;
    ++_walking;
    End(**found);
    --_walking;
    Sweep();
}

void RoutineRunner::StopAll(const Object* owner) {
    ++_walking;
    for (size_t i = 0; i < _running.size(); ++i) {
        Running& routine = *_running[i];
        if (routine.hasOwner && routine.owner == owner) End(routine);
    }
    --_walking;
    Sweep();
}

void RoutineRunner::StopAll() {
    ++_walking;
    for (size_t i = 0; i < _running.size(); ++i) End(*_running[i]);
    --_walking;
    Sweep();
}

bool RoutineRunner::IsRunning(RoutineHandle handle) const {
    return std::any_of(_running.begin(), _running.end(),
                       [&](const auto& routine) { return routine->id == handle.id && !routine->IsOver(); });
}

template <class Condition>
void RoutineRunner::AdvanceThose(Condition isDue) {
    ++_walking;
    const size_t count = _running.size();  // those started meanwhile have had their step
    for (size_t i = 0; i < count; ++i) {
        Running& routine = *_running[i];
        if (routine.IsOver() || routine.isAdvancing) continue;
        if (routine.hasOwner && !routine.owner) {
            End(routine);
        } else if (isDue(routine)) {
            Advance(routine);
        }
    }
    --_walking;
    Sweep();
}

void RoutineRunner::Step() {
    AdvanceThose([](const Running& routine) {
        return routine.steppedInFrame < Time::Frame() && IsWaitOver(routine.stack.back().promise().wait);
    });
}

void RoutineRunner::EndOfFrame() {
    AdvanceThose([](const Running& routine) {
        return routine.stack.back().promise().wait.what == RoutineWait::For::EndOfFrame;
    });
}

void RoutineRunner::Sweep() {
    if (_walking > 0) return;
    std::erase_if(_running, [](const auto& routine) { return routine->IsOver(); });
}

}  // namespace quenrel
