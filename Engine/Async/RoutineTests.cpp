/*
 * Checks how a runner drives nested routines by comparing a text log with the exact order of
 * events expected. Frame() begins a frame, steps the runner and then ends the frame, so waits
 * depend on fixed 0.1 s steps and not on real time. The routines append to the shared log as they
 * start, go on and are cleaned up, so a step too many or out of order shows as a wrong string.
 */
#include "Engine/Async/Routine.h"

#include <gtest/gtest.h>

#include <optional>

#include "Engine/Base/Time.h"

namespace quenrel {
namespace {

class Routines : public testing::Test {
protected:
    Routines() { Time::Reset(); }

    void Frame(float seconds = 0.1f) {
        Time::BeginFrame(seconds, seconds);
        runner.Step();
        runner.EndOfFrame();
    }
    // Writes "name(" at its start, "." for each frame, and ")" when its scope ends, however it ends.
    Routine Run(std::string name, int frames) {
        // A shared_ptr calls its deleter even when it holds null, so this is a scope guard that
        // also runs when a suspended routine is destroyed.
        const std::shared_ptr<void> cleanUp(nullptr, [this](void*) { log += ")"; });
        log += name + "(";
        for (int i = 0; i < frames; ++i) {
            co_await NextFrame{};
            log += ".";
        }
    }

    std::string log;
    RoutineRunner runner;
};

TEST_F(Routines, TakeTheirFirstStepAtOnceThenOneAFrame) {
    const RoutineHandle handle = runner.Start(Run("a", 2));
    EXPECT_EQ(log, "a(");
    Frame();
    EXPECT_EQ(log, "a(.");
    EXPECT_TRUE(runner.IsRunning(handle));
    Frame();
    EXPECT_EQ(log, "a(..)");
    EXPECT_FALSE(runner.IsRunning(handle));
    runner.Stop(handle);  // harmless

    // Started from inside a frame, as by an update: the next step comes with the next frame.
    Time::BeginFrame(0.1f, 0.1f);
    runner.Start(Run("b", 1));
    runner.Step();
    EXPECT_EQ(log, "a(..)b(");
    Frame();
    EXPECT_EQ(log, "a(..)b(.)");
}

TEST_F(Routines, WaitForTimesEachOtherTasksAndTheEndOfTheFrame) {
    const CompletionSource<int> source;
    auto routine = [&]() -> Routine {
        co_await Run("inner", 1);
        log += " inner is over ";
        co_await Seconds{0.3f};
        log += "0.3 ";
        const Task<int> task = source.GetTask();
        co_await task;
        log += task.IsCancelled() ? "cancelled " : "done ";
        co_await EndOfFrame{};
        log += "end";
    };
    runner.Start(routine());
    EXPECT_EQ(log, "inner(");
    Frame();
    EXPECT_EQ(log, "inner(.) inner is over ");
    Frame();
    Frame();
    EXPECT_EQ(log, "inner(.) inner is over ");
    // The wait began in the first frame, so the next two frames bring it to 0.2 s and only this
    // one to 0.3 s.
    Frame();
    EXPECT_EQ(log, "inner(.) inner is over 0.3 ");
    source.TrySetCancelled();
    log.clear();
    Time::BeginFrame(0.1f, 0.1f);
    runner.Step();
    // Awaiting a cancelled task doesn't throw here: the routine goes on and asks the task how it
    // ended.
    EXPECT_EQ(log, "cancelled ");
    runner.EndOfFrame();
    EXPECT_EQ(log, "cancelled end");
    EXPECT_TRUE(runner.IsIdle());
}

TEST_F(Routines, StoppingRunsTheCleanUpInnermostFirstAndNothingElse) {
    auto outer = [&]() -> Routine {
        const std::shared_ptr<void> cleanUp(nullptr, [&](void*) {
            log += "]";
            runner.Start(Run("new", 0));  // clean-up may start and stop others
        });
        log += "[";
        co_await Run("inner", 5);
        log += "never";
    };
    const RoutineHandle handle = runner.Start(outer());
    Frame();
    runner.Stop(handle);
    // A routine without waits runs to its end inside Start, so "new()" is complete before Stop
    // returns.
    EXPECT_EQ(log, "[inner(.)]new()");
    Frame();
    EXPECT_EQ(log, "[inner(.)]new()");
    EXPECT_TRUE(runner.IsIdle());
}

TEST_F(Routines, MayStopThemselvesAndTheirOwnerFromInside) {
    struct Owner : Object {};
    std::optional<Owner> owner(std::in_place);
    auto suicidal = [&]() -> Routine {
        co_await NextFrame{};
        runner.StopAll(&*owner);
        log += " still here ";  // up to the next wait
        co_await NextFrame{};
        log += "never";
    };
    runner.Start(Run("a", 5), &*owner);
    runner.Start(suicidal(), &*owner);
    runner.Start(Run("b", 5), &*owner);
    const RoutineHandle other = runner.Start(Run("c", 5));
    Frame();
    // a writes its dot, then StopAll closes a and b in the middle of the step; c has no owner and
    // still gets its dot afterwards.
    EXPECT_EQ(log, "a(b(c(.)) still here .");
    EXPECT_TRUE(runner.IsRunning(other));

    runner.Start(Run("d", 5), &*owner);
    owner.reset();  // whoever owned it has gone without a word
    log.clear();
    Frame();
    // The dot is c's second one; the bracket is the clean-up of d, which gets no further step once
    // its owner is gone.
    EXPECT_EQ(log, ".)");
}

TEST_F(Routines, OneThatFailsEndsAloneWithOneLine) {
    auto failing = []() -> Routine {
        co_await NextFrame{};
        throw std::runtime_error("no such stroke");
    };
    auto outer = [&]() -> Routine {
        co_await failing();
        log += "never";
    };
    const LogCapture lines;
    runner.Start(outer());
    runner.Start(Run("a", 1));
    Frame();
    EXPECT_EQ(log, "a(.)");
    // The exception ends outer too, but isn't reported a second time for it.
    ASSERT_EQ(lines.Lines().size(), 1u);
    EXPECT_EQ(lines.Count("no such stroke"), 1);
    EXPECT_TRUE(runner.IsIdle());
}

}  // namespace
}  // namespace quenrel
