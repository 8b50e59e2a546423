/*
 * Ends tasks and resumes or drops the flows that wait for them. A flow that waits stores its
 * handle and hands out an action; the end of a task, a timer or a frame list brings that action to
 * the scheduler, which later calls it to resume the flow. All living flows are linked in one list
 * without a lock, which is why they start on the main thread only.
 */
#include "Engine/Async/Task.h"

#include "Engine/Base/Time.h"

namespace quenrel::detail {

TaskStateBase::~TaskStateBase() {
    if (fault && !isFaultSeen) LogException("Something failed that nobody waited for", fault);
}

void TaskStateBase::Then(std::function<void()> continuation) {
    {
        // Checking and adding under one lock keeps End from slipping in between, which would leave
        // the continuation uncalled.
        const std::lock_guard lock(mutex);
        if (outcome == Outcome::Pending) {
            continuations.push_back(std::move(continuation));
            return;
        }
    }
    Scheduler::Post(std::move(continuation));
}

bool TaskStateBase::End(Outcome how, std::exception_ptr error) {
    std::vector<std::function<void()>> waiting;
    {
        const std::lock_guard lock(mutex);
        if (outcome != Outcome::Pending) return false;
        outcome = how;
        fault = std::move(error);
        waiting.swap(continuations);
    }
    for (auto& continuation : waiting) Scheduler::Post(std::move(continuation));
    return true;
}

bool TaskStateBase::EndWith(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const Cancelled&) {
        return End(Outcome::Cancelled);
    } catch (...) {
        return End(Outcome::Faulted, error);
    }
}

std::exception_ptr TaskStateBase::Fault() {
    const std::lock_guard lock(mutex);
    // Marked only if there is a fault, so asking too early doesn't silence one that comes later.
    isFaultSeen |= fault != nullptr;
    return fault;
}

void TaskStateBase::Rethrow() {
    const std::lock_guard lock(mutex);
    if (outcome == Outcome::Pending) throw std::logic_error("asked for the result of a task that isn't done");
    if (outcome == Outcome::Cancelled) throw Cancelled();
    isFaultSeen = true;
    if (fault) std::rethrow_exception(fault);
}

namespace {

Flow* gFirstFlow = nullptr;

}  // namespace

Flow::Flow() : _next(gFirstFlow) {
    // Thrown before the list is touched, so a refused flow leaves no link behind.
    if (!Scheduler::IsMainThread()) throw std::logic_error("a flow can only start on the main thread");
    if (_next) _next->_previous = this;
    gFirstFlow = this;
}

Flow::~Flow() {
    if (_next) _next->_previous = _previous;
    (_previous ? _previous->_next : gFirstFlow) = _next;
}

std::function<void()> Flow::Suspend(std::coroutine_handle<> handle) {
    _handle = handle;
    // The Ref is empty once the flow is destroyed, so a late call does nothing.
    return [flow = Ref<Flow>(this)] {
        if (flow) flow->Resume();
    };
}

void Flow::Resume() {
    if (IsOrphan()) {
        // Destroying the coroutine frame runs the clean-up of its scopes and destroys this flow
        // with it, so no member may be used afterwards.
        _handle.destroy();
    } else {
        // Cleared before resuming, because the flow may store a new handle at its next wait or end
        // and destroy itself. An empty handle also keeps Drop away from a flow that is running.
        std::exchange(_handle, nullptr).resume();
    }
}

void Flow::Drop(bool (Flow::*isMeant)() const) {
    for (Flow* flow = gFirstFlow; flow;) {
        if ((flow->*isMeant)()) {
            flow->_handle.destroy();
            flow = gFirstFlow;  // its clean-up may have changed the list anywhere
        } else {
            flow = flow->_next;
        }
    }
}

void Flow::DropAll() { Drop(&Flow::IsWaiting); }
void Flow::DropOrphans() { Drop(&Flow::IsOrphan); }

Flow::Wait Flow::await_transform(NextFrame) {
    return {*this, [](double, auto action) { Scheduler::PostNextFrame(std::move(action)); }, 0};
}

Flow::Wait Flow::await_transform(EndOfFrame) {
    return {*this, [](double, auto action) { Scheduler::PostEndOfFrame(std::move(action)); }, 0};
}

Flow::Wait Flow::await_transform(Seconds wait) {
    // The wait becomes a point in time here: 0.3 s awaited at 2.0 is due at 2.3.
    return {*this, &Scheduler::PostAtGameTime, Time::Now() + wait.seconds};
}

Flow::Wait Flow::await_transform(RealSeconds wait) {
    return {*this, &Scheduler::PostAt, Time::RealNow() + wait.seconds};
}

}  // namespace quenrel::detail
