/*
 * Keeps the actions that wait for the main thread and runs them frame by frame. RunFrame gathers
 * what earlier frames posted and the timers that are due, runs that batch, then empties the ready
 * list until nothing is left; RunEndOfFrame works through a list of its own. The mutex guards only
 * the ready list and the wake-up, as the other lists belong to the main thread.
 */
#include "Engine/Async/Scheduler.h"

#include <atomic>
#include <cmath>
#include <map>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "Engine/Async/Task.h"
#include "Engine/Async/Workers.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"

namespace quenrel {

namespace {

using Action = std::function<void()>;
using Actions = std::vector<Action>;
using Timers = std::multimap<double, Action>;

struct Queues {
    std::mutex mutex;
    Actions ready;  // this and the next are all that other threads touch
    Action wakeUp;

    std::vector<std::pair<int64_t, Action>> nextFrame;  // with the frame they were posted in
    Actions endOfFrame;
    Timers gameTimers, realTimers;
};

Queues& All() {
    // Never deleted, so it is still there for destructors of static objects at exit.
    static Queues* queues = new Queues;
    return *queues;
}

std::atomic<std::thread::id> gMainThread = std::this_thread::get_id();

// Empties the list but leaves it its memory, so that frames allocate nothing.
void Run(Actions& actions) {
    for (Action& action : actions) {
        try {
            action();
        } catch (...) {
            LogException("An action on the main thread failed");
        }
    }
    actions.clear();
}

// Entries stand in the order of posting, older frames first. One posted in frame 5 stays during
// frame 5 and is taken in frame 6.
void TakePostedBefore(int64_t frame, Actions& into) {
    auto& waiting = All().nextFrame;
    auto end = waiting.begin();
    for (; end != waiting.end() && end->first < frame; ++end) into.push_back(std::move(end->second));
    waiting.erase(waiting.begin(), end);
}

void Add(Timers& timers, double time, Action action) {
    timers.emplace(std::isnan(time) ? 0 : time, std::move(action));  // not-a-number would upset the order of all
}

// Moves out all due timers before the caller runs any, so a zero wait started by one of them is
// not looked at until the next frame.
void TakeDue(Timers& timers, double now, Actions& into) {
    while (!timers.empty() && timers.begin()->first <= now + kTimeSlack) {
        into.push_back(std::move(timers.begin()->second));
        timers.erase(timers.begin());
    }
}

// `into` must be empty, as the swap makes its content the new ready list. The lock ends before the
// actions run, so they may post.
bool TakeReady(Actions& into) {
    Queues& queues = All();
    const std::lock_guard lock(queues.mutex);
    into.swap(queues.ready);
    return !into.empty();
}

}  // namespace

void Scheduler::Post(Action action) {
    Queues& queues = All();
    const std::lock_guard lock(queues.mutex);
    queues.ready.push_back(std::move(action));
    // The mutex is held here, so a wake-up that posted would lock it a second time.
    if (queues.wakeUp && !IsMainThread()) queues.wakeUp();
}

void Scheduler::PostNextFrame(Action action) { All().nextFrame.emplace_back(Time::Frame(), std::move(action)); }
void Scheduler::PostEndOfFrame(Action action) { All().endOfFrame.push_back(std::move(action)); }
void Scheduler::PostAtGameTime(double time, Action action) { Add(All().gameTimers, time, std::move(action)); }
void Scheduler::PostAt(double time, Action action) { Add(All().realTimers, time, std::move(action)); }

bool Scheduler::IsMainThread() { return std::this_thread::get_id() == gMainThread; }

void Scheduler::SetWakeUp(Action wakeUp) {
    const std::lock_guard lock(All().mutex);
    All().wakeUp = std::move(wakeUp);
}

void Scheduler::RunFrame() {
    static Actions actions;
    TakePostedBefore(Time::Frame(), actions);
    TakeDue(All().gameTimers, Time::Now(), actions);
    TakeDue(All().realTimers, Time::RealNow(), actions);
    Run(actions);
    for (;;) {
        // Waiting for the workers in each round lets their results, and any work those start in
        // turn, finish within this frame.
        if (Time::IsTestClock()) FinishBackgroundWork();
        if (!TakeReady(actions)) break;
        Run(actions);
    }
}

void Scheduler::RunEndOfFrame() {
    static Actions actions;
    // What is posted while these run goes to the emptied list and waits for the next frame's end.
    actions.swap(All().endOfFrame);
    Run(actions);
}

void Scheduler::Reset() {
    gMainThread = std::this_thread::get_id();
    FinishBackgroundWork();
    // Scopes that end here may post again; what they post is dropped as well.
    Queues& queues = All();
    Actions ready;
    do {
        // Flows go first, since their clean-up may fill the lists emptied below; anything it makes
        // ready brings another round.
        detail::Flow::DropAll();
        ready.clear();
        const auto nextFrame = std::exchange(queues.nextFrame, {});
        const auto endOfFrame = std::exchange(queues.endOfFrame, {});
        const auto gameTimers = std::exchange(queues.gameTimers, {});
        const auto realTimers = std::exchange(queues.realTimers, {});
    } while (TakeReady(ready));
}

}  // namespace quenrel
