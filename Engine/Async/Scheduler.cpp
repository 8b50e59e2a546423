#include "Engine/Async/Scheduler.h"

#include <limits>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "Engine/Async/Task.h"
#include "Engine/Async/Workers.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"

namespace quenrel {

namespace {

using Actions = std::vector<std::function<void()>>;

struct Queues {
    std::mutex mutex;
    Actions ready;  // the only one that other threads touch
    std::function<void()> wakeUp;

    Actions nextFrame, endOfFrame;
    std::multimap<double, std::function<void()>> timers;
    std::thread::id mainThread = std::this_thread::get_id();
};

Queues& All() {
    static Queues* queues = new Queues;
    return *queues;
}

void Run(Actions& actions) {
    for (auto& action : actions) {
        try {
            action();
        } catch (...) {
            LogException("An action on the main thread failed");
        }
    }
    actions.clear();
}

// Runs what was queued, not what is queued meanwhile, and gives the buffer back so that a frame allocates nothing.
void RunOnce(Actions& queue, Actions& spare) {
    spare.swap(queue);
    Run(spare);
}

bool TakeReady(Actions& into) {
    Queues& queues = All();
    const std::lock_guard lock(queues.mutex);
    into.swap(queues.ready);
    return !into.empty();
}

}  // namespace

void Scheduler::Post(std::function<void()> action) {
    Queues& queues = All();
    std::function<void()> wakeUp;
    {
        const std::lock_guard lock(queues.mutex);
        queues.ready.push_back(std::move(action));
        if (!IsMainThread()) wakeUp = queues.wakeUp;
    }
    if (wakeUp) wakeUp();
}

void Scheduler::PostNextFrame(std::function<void()> action) { All().nextFrame.push_back(std::move(action)); }
void Scheduler::PostEndOfFrame(std::function<void()> action) { All().endOfFrame.push_back(std::move(action)); }
void Scheduler::PostAt(double time, std::function<void()> action) { All().timers.emplace(time, std::move(action)); }

bool Scheduler::IsMainThread() { return std::this_thread::get_id() == All().mainThread; }

void Scheduler::SetWakeUp(std::function<void()> wakeUp) {
    const std::lock_guard lock(All().mutex);
    All().wakeUp = std::move(wakeUp);
}

void Scheduler::RunFrame() {
    Queues& queues = All();
    static Actions frameActions, readyActions;
    RunOnce(queues.nextFrame, frameActions);
    while (!queues.timers.empty() && queues.timers.begin()->first <= Time::RealNow()) {
        readyActions.push_back(std::move(queues.timers.begin()->second));
        queues.timers.erase(queues.timers.begin());
        Run(readyActions);
    }
    while (TakeReady(readyActions)) Run(readyActions);
}

void Scheduler::RunEndOfFrame() {
    static Actions actions;
    RunOnce(All().endOfFrame, actions);
}

double Scheduler::NextTimer() {
    const Queues& queues = All();
    return queues.timers.empty() ? std::numeric_limits<double>::infinity() : queues.timers.begin()->first;
}

bool Scheduler::HasWork() {
    Queues& queues = All();
    if (!queues.nextFrame.empty() || !queues.endOfFrame.empty()) return true;
    const std::lock_guard lock(queues.mutex);
    return !queues.ready.empty();
}

void Scheduler::Reset() {
    Queues& queues = All();
    queues.mainThread = std::this_thread::get_id();
    FinishBackgroundWork();
    Actions ready;
    // Scopes that end here may post again; what they post is dropped as well.
    do {
        detail::DestroyWaitingFlows();
        ready.clear();
        queues.nextFrame.clear();
        queues.endOfFrame.clear();
        queues.timers.clear();
    } while (TakeReady(ready));
}

}  // namespace quenrel
