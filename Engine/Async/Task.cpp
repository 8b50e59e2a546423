#include "Engine/Async/Task.h"

#include "Engine/Base/Time.h"

namespace quenrel {

namespace detail {

void TaskStateBase::Then(std::function<void()> continuation) {
    {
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
        return End(Outcome::Cancelled, nullptr);
    } catch (...) {
        return End(Outcome::Faulted, error);
    }
}

void TaskStateBase::Rethrow() {
    const std::lock_guard lock(mutex);
    if (outcome == Outcome::Pending) throw std::logic_error("asked for the result of a task that isn't done");
    if (outcome == Outcome::Cancelled) throw Cancelled();
    if (fault) std::rethrow_exception(fault);
}

namespace {

FlowLink*& FirstFlow() {
    static FlowLink* first = nullptr;
    return first;
}

}  // namespace

FlowLink::FlowLink() : next(FirstFlow()) {
    if (next) next->previous = this;
    FirstFlow() = this;
}

FlowLink::~FlowLink() {
    if (next) next->previous = previous;
    (previous ? previous->next : FirstFlow()) = next;
}

void DestroyWaitingFlows() {
    while (FlowLink* flow = FirstFlow()) flow->handle.destroy();
}

}  // namespace detail

void NextFrame::await_suspend(std::coroutine_handle<> flow) const {
    Scheduler::PostNextFrame([flow] { flow.resume(); });
}

void EndOfFrame::await_suspend(std::coroutine_handle<> flow) const {
    Scheduler::PostEndOfFrame([flow] { flow.resume(); });
}

namespace {

void ResumeAtGameTime(double time, std::coroutine_handle<> flow) {
    if (Time::Now() >= time) {
        flow.resume();
    } else {
        Scheduler::PostNextFrame([time, flow] { ResumeAtGameTime(time, flow); });
    }
}

}  // namespace

void Seconds::await_suspend(std::coroutine_handle<> flow) const {
    Scheduler::PostNextFrame([time = Time::Now() + seconds, flow] { ResumeAtGameTime(time, flow); });
}

void RealSeconds::await_suspend(std::coroutine_handle<> flow) const {
    Scheduler::PostAt(Time::RealNow() + seconds, [flow] { flow.resume(); });
}

}  // namespace quenrel
