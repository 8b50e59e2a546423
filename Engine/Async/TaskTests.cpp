/*
 * Checks the promises that tasks, flows, cancellation, background work and the lock make about
 * order and outcome. Each test starts flows, ends what they wait for, and moves on with Frame(),
 * which begins a frame and runs both scheduler passes. Most results are read from a log string
 * that the flows append to, so its exact text also proves when something ran. The scheduler's
 * state is global, so the fixture resets it before and after each test.
 */
#include "Engine/Async/Task.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "Engine/Async/AsyncLock.h"
#include "Engine/Async/Cancel.h"
#include "Engine/Async/Workers.h"
#include "Engine/Base/Time.h"

namespace quenrel {
namespace {

class Flows : public testing::Test {
protected:
    Flows() {
        Time::Reset();
        Scheduler::Reset();
    }
    // Drops the flows still waiting while the log they write to is alive, as members are destroyed
    // only after this body.
    ~Flows() override { Scheduler::Reset(); }

    static void Frame(float seconds = 0.1f) {
        Time::BeginFrame(seconds, seconds);
        Scheduler::RunFrame();
        Scheduler::RunEndOfFrame();
    }

    std::string log;  // what happened, in order
};

Task<std::string> Say(std::string& log, std::string what, Task<> until) {
    log += "(" + what;
    co_await until;
    log += ")";
    co_return what + "!";
}

TEST_F(Flows, RunAtOnceToTheirFirstWaitAndGoOnInALaterPass) {
    CompletionSource<> source;
    // A coroutine lambda reads its captures through the closure, so the closure needs a name and
    // must outlive the flow; a temporary one would be gone when the flow goes on.
    auto flow = [&]() -> Task<> { log += co_await Say(log, "a", source.GetTask()); };
    const Task<> task = flow();
    EXPECT_EQ(log, "(a");
    source.TrySetResult();
    EXPECT_EQ(log, "(a");  // never inside the call that completed it
    Frame();
    // Two flows go on here: the end of Say posts the outer one, and RunFrame keeps going until the
    // ready list is empty, so one frame is enough for the chain.
    EXPECT_EQ(log, "(a)a!");
    EXPECT_TRUE(task.IsDone());
    // What is done already makes nobody wait.
    auto quick = [&]() -> Task<> { log += co_await Say(log, "b", CompletedTask()); };
    EXPECT_TRUE(quick().IsDone());
    EXPECT_EQ(log, "(a)a!(b)b!");
}

TEST_F(Flows, HandOverTheirArgumentsAndResultsExactlyOnce) {
    // Counts copies of a value that travels through awaited calls: some compilers destroy such temporaries twice.
    static int alive;
    alive = 0;
    struct Counted {
        // The unique_ptr makes the type move-only, so awaiting it has to move the value out of the
        // task instead of copying it.
        std::unique_ptr<int> value = std::make_unique<int>(7);
        Counted() { ++alive; }
        Counted(Counted&& other) noexcept : value(std::move(other.value)) { ++alive; }
        ~Counted() { --alive; }
    };
    auto pass = [](Counted counted, std::string text) -> Task<Counted> {
        co_await NextFrame{};
        EXPECT_EQ(text, "a text that is too long to be kept inside the string");
        co_return std::move(counted);
    };
    auto outer = [&]() -> Task<int> {
        const Counted back = co_await pass(Counted(), "a text that is too long to be kept inside the string");
        co_return *back.value;
    };
    const Task<int> task = outer();
    Frame();
    EXPECT_EQ(task.Result(), 7);
    // Each construction adds one and each destruction takes one away, so a value destroyed twice
    // would leave this below zero, and one that was kept would leave it above.
    EXPECT_EQ(alive, 0);
}

TEST_F(Flows, WaitForFramesAndTimes) {
    auto note = [&](std::string what, auto wait) -> Task<> {
        co_await wait;
        log += what;
    };
    Time::BeginFrame(0.1f, 0.1f);  // as from an update: the frame is on its way
    (void)note("next ", NextFrame{});
    (void)note("end ", EndOfFrame{});
    (void)note("0.3 ", Seconds{0.3f});
    (void)note("real ", RealSeconds{0.2f});
    (void)note("nan ", Seconds{NAN});
    Scheduler::RunFrame();
    // A wait of not-a-number is filed under time 0, so it is due in the very first pass. "next"
    // was posted in this same frame and has to stay.
    EXPECT_EQ(log, "nan ");
    Scheduler::RunEndOfFrame();
    EXPECT_EQ(log, "nan end ");
    Frame();
    EXPECT_EQ(log, "nan end next ");
    Frame();
    // Both clocks have moved 0.2 s since the waits began, which ends the real wait but not the one
    // of 0.3 s.
    EXPECT_EQ(log, "nan end next real ");
    Frame();
    EXPECT_EQ(log, "nan end next real 0.3 ");
}

TEST_F(Flows, WaitingWithoutTimeCannotHangTheGame) {
    auto spin = [&]() -> Task<> {
        for (;;) {
            log += ".";
            co_await Seconds{0};
        }
    };
    (void)spin();
    for (int i = 0; i < 3; ++i) Frame();
    // One dot comes from the start and one from each of the three frames. Timers that are due are
    // gathered before any runs, so a new zero wait can't join the same pass.
    EXPECT_EQ(log, "....");
}

TEST_F(Flows, FaultsReachWhoeverWaitsElseTheLog) {
    auto fail = []() -> Task<int> {
        co_await NextFrame{};
        throw std::runtime_error("the disk is full");
    };
    auto careful = [&]() -> Task<> {
        try {
            co_await fail();
        } catch (const std::runtime_error& error) {
            log += error.what();
        }
    };
    const LogCapture lines;
    (void)careful();
    Frame();
    EXPECT_EQ(log, "the disk is full");
    // The await rethrew the fault and so marked it as seen, which keeps it out of the log.
    EXPECT_TRUE(lines.Lines().empty());

    RunSafe(fail(), "Saving");
    (void)fail();  // nobody will ever ask
    Frame();
    ASSERT_EQ(lines.Lines().size(), 2u);
    EXPECT_EQ(lines.Count("Saving: the disk is full"), 1);
    // The dropped task's state lives on in its flow; when the flow ends, the state goes too and
    // logs the fault that nobody asked for.
    EXPECT_EQ(lines.Count("nobody waited for: the disk is full"), 1);
}

TEST_F(Flows, CancellationIsAnOutcomeOfItsOwnAndNeverLogged) {
    const LogCapture lines;
    const CancelSource source;
    auto flow = [&](CancelToken token) -> Task<> {
        const std::shared_ptr<void> cleanUp(nullptr, [&](void*) { log += "clean "; });
        co_await Delay(100, token);
        log += "never";
    };
    const Task<> task = flow(source.Token());
    // The temporary source is gone after this line, so nothing but the token can end this wait.
    const Task<> waiting = OrCancelled(CompletionSource<>().GetTask(), source.Token());
    RunSafe(task, "Waiting");
    RunSafe(waiting, "Waiting");
    source.Cancel();
    // Cancelling only posts what should go on; the flow itself learns of it in the next frame.
    EXPECT_FALSE(task.IsDone());
    Frame();
    EXPECT_TRUE(task.IsCancelled() && waiting.IsCancelled());
    EXPECT_FALSE(task.IsFaulted());
    // The wait is over before it starts, so the flow throws and cleans up inside this call. That
    // adds the second "clean " to the log.
    EXPECT_TRUE(flow(source.Token()).IsCancelled());  // cancelled before it began
    EXPECT_EQ(log, "clean clean ");
    EXPECT_TRUE(lines.Lines().empty());
}

TEST_F(Flows, ATimeLimitCancelsEvenWhenItsSourceHasGone) {
    CancelToken token;
    {
        const CancelSource limit;
        limit.CancelAfter(0.3);
        token = limit.Token();
    }
    bool isCalled = false, isCalledAfterEnd = false;
    const CancelRegistration registration = token.OnCancel([&] { isCalled = true; });
    {
        // This registration ends with its scope, long before the limit, so its callback must stay
        // silent.
        const CancelRegistration ended = token.OnCancel([&] { isCalledAfterEnd = true; });
    }
    Frame();
    Frame();
    EXPECT_FALSE(token.IsCancelled());
    // Third step of 0.1 s: the limit of 0.3 s is reached.
    Frame();
    EXPECT_TRUE(token.IsCancelled());
    EXPECT_TRUE(isCalled);
    EXPECT_FALSE(isCalledAfterEnd);
}

TEST_F(Flows, EndWithTheObjectTheyBelongTo) {
    struct Screen : Object {
        std::string& log;
        explicit Screen(std::string& log) : log(log) {}
        Task<> Close(Task<> until) {
            // Binds the string itself. Capturing `this` would reach for the log through a screen
            // that is already destroyed when this clean-up runs.
            const std::shared_ptr<void> cleanUp(nullptr, [&log = log](void*) { log += "clean "; });
            co_await until;
            log += "closed ";
        }
    };
    CompletionSource<> early, late;
    auto screen = std::make_unique<Screen>(log);
    auto leave = [&](Task<> closing) -> Task<> {
        try {
            co_await closing;
        } catch (const Cancelled&) {
            log += "cancelled ";
        }
    };
    (void)leave(screen->Close(early.GetTask()));
    early.TrySetResult();
    Frame();
    EXPECT_EQ(log, "closed clean ");
    log.clear();
    (void)leave(screen->Close(late.GetTask()));
    late.TrySetResult();  // the flow is on its way when its screen goes
    screen.reset();
    Frame();
    // The posted action finds that the owner has gone and destroys the flow instead of resuming
    // it. That ends its task as cancelled, which leave() then catches.
    EXPECT_EQ(log, "clean cancelled ");
}

TEST_F(Flows, AResetDropsWhatWaitsAndLateEndsAreHarmless) {
    CompletionSource<> source;
    auto flow = [&]() -> Task<> {
        const std::shared_ptr<void> cleanUp(nullptr, [&](void*) {
            log += "clean ";
            Scheduler::Post([&] { log += "posted "; });
        });
        co_await source.GetTask();
        log += "never ";
    };
    (void)flow();
    Scheduler::Reset();
    EXPECT_EQ(log, "clean ");
    // The source still holds the continuation of the dropped flow; it is posted now, but finds the
    // flow gone and does nothing.
    source.TrySetResult();
    Frame();
    EXPECT_EQ(log, "clean ");
}

TEST_F(Flows, BackgroundWorkEndsInTheSameFrameOnEveryMachine) {
    auto flow = [&]() -> Task<> {
        for (int i = 0; i < 3; ++i) {
            const bool wasMain = co_await Background([] {
                std::this_thread::sleep_for(std::chrono::milliseconds(2));
                return Scheduler::IsMainThread();
            });
            log += wasMain ? "main " : "worker ";
            EXPECT_TRUE(Scheduler::IsMainThread());
        }
    };
    (void)flow();
    Frame();
    // With test time, RunFrame waits for the workers before each round, so all three jobs, each
    // started by the result of the one before, fit into one frame.
    EXPECT_EQ(log, "worker worker worker ");
    EXPECT_THROW(
        {
            const Task<> task = Background([] { throw std::runtime_error("no"); });
            Frame();
            task.Result();
        },
        std::runtime_error);
}

TEST_F(Flows, AnyThreadMayEndATaskAndOnlyTheFirstEndCounts) {
    for (int round = 0; round < 200; ++round) {
        const CompletionSource<std::string> source;
        const CancelSource cancel;
        // The source is copied, but copies share one state, so this cancels the same task that the
        // threads try to complete.
        const CancelRegistration registration = cancel.Token().OnCancel([source] { source.TrySetCancelled(); });
        std::atomic<int> wins = 0;
        std::vector<std::thread> threads;
        for (int i = 0; i < 3; ++i) {
            // `i` is captured by value because the loop changes it while the threads run.
            threads.emplace_back([&, i] { wins += source.TrySetResult(std::string(40, static_cast<char>('a' + i))); });
        }
        threads.emplace_back([&] { cancel.Cancel(); });
        std::string result;
        auto flow = [&]() -> Task<> {
            try {
                result = co_await source.GetTask();
            } catch (const Cancelled&) {
                ++wins;
            }
        };
        const Task<> task = flow();
        // Joined before the frame, so the task has surely ended and its continuation is posted;
        // the threads also use locals of this round.
        for (std::thread& thread : threads) thread.join();
        Frame();
        EXPECT_TRUE(task.IsDone());
        // If a result wins, one thread counts it. If the cancellation wins, all three threads add
        // 0 and the flow's catch adds the 1.
        EXPECT_EQ(wins, 1);
    }
}

TEST_F(Flows, ALockIsHandedOnInOrderAndPastThoseWhoGaveUp) {
    AsyncLock lock;
    const CancelSource impatient;
    auto work = [&](std::string name, CancelToken token) -> Task<> {
        // Throws for whoever gave up, so b writes nothing. The guard is held across the wait
        // below, which keeps the brackets of two names from mixing.
        const AsyncLock::Guard guard = co_await lock.Acquire(token);
        log += name + "(";
        co_await NextFrame{};
        log += ")";
    };
    (void)work("a", {});
    (void)work("b", impatient.Token());
    (void)work("c", {});
    (void)work("d", {});
    impatient.Cancel();
    for (int i = 0; i < 5; ++i) Frame();
    EXPECT_EQ(log, "a()c()d()");
    // An Acquire that is done at once shows that the last holder gave the lock back.
    EXPECT_TRUE(lock.Acquire().IsDone());
}

}  // namespace
}  // namespace quenrel
