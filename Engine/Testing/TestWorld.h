// A world for tests that need no window: they drive its frames.
#pragma once

#include <gtest/gtest.h>

#include "Engine/Async/Scheduler.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/World.h"

namespace quenrel {

class TestWorld : public testing::Test {
protected:
    TestWorld() {
        Time::Reset();
        Scheduler::Reset();
    }
    ~TestWorld() override { Scheduler::Reset(); }

    // The same order as in the frame loop.
    void Frame(float seconds = 0.1f) {
        Time::BeginFrame(seconds, seconds);
        world.RunUpdates();
        world.Routines().Step();
        Scheduler::RunFrame();
        world.RunLateUpdates();
        world.Routines().EndOfFrame();
        Scheduler::RunEndOfFrame();
        world.FreeDestroyed();
    }

    World world;
};

}  // namespace quenrel
