/*
 * Tests the dispatcher frame by frame in a test world: Frame() lets it run one batch, and each
 * action notes its number in ran. Only actions write to ran, and they run inside Frame(), so it
 * needs no lock even when other threads do the queuing.
 */
#include <gtest/gtest.h>

#include <numeric>
#include <thread>

#include "Engine/Base/Log.h"
#include "Engine/Testing/TestWorld.h"
#include "Game/Infrastructure/Runtime/MainThreadDispatcherImpl.h"

namespace quenrel {
namespace {

class MainThreadDispatcherTests : public TestWorld {
protected:
    MainThreadDispatcherImpl& dispatcher = Node::Create("Dispatcher").Add<MainThreadDispatcherImpl>();
    std::vector<int> ran;
};

TEST_F(MainThreadDispatcherTests, RunsEightAFrameInOrderWhateverFails) {
    LogCapture log;
    std::vector<int> all(20);
    std::iota(all.begin(), all.end(), 0);
    for (const int i : all) {
        dispatcher.Enqueue([this, i] {
            ran.push_back(i);
            // Thrown after the number is noted, so the failing action counts as run too.
            if (i == 3) throw std::runtime_error("number three");
        });
    }
    std::vector<size_t> afterEachFrame;
    for (int frame = 0; frame < 4; ++frame) {
        Frame();
        afterEachFrame.push_back(ran.size());
    }
    // Twenty actions at eight a frame make 8, 8 and 4, and the fourth frame finds nothing left.
    EXPECT_EQ(afterEachFrame, (std::vector<size_t>{8, 16, 20, 20}));
    EXPECT_EQ(ran, all);
    EXPECT_EQ(log.Count("number three"), 1);
}

TEST_F(MainThreadDispatcherTests, WhatAnActionQueuesComesInALaterFrame) {
    dispatcher.Enqueue([this] { dispatcher.Enqueue([this] { ran.push_back(1); }); });
    Frame();
    // The batch is taken before any action runs, so the inner one must wait.
    EXPECT_TRUE(ran.empty());
    Frame();
    EXPECT_EQ(ran.size(), 1u);
}

TEST_F(MainThreadDispatcherTests, LosesNothingThatManyThreadsQueueWhileItRuns) {
    // Four threads make 2000 actions, so at least 250 frames are needed.
    constexpr int kEach = 500;
    std::vector<std::jthread> threads;
    for (int t = 0; t < 4; ++t) {
        threads.emplace_back([this, t] {
            for (int i = 0; i < kEach; ++i) dispatcher.Enqueue([this, t, i] { ran.push_back(t * kEach + i); });
        });
    }
    while (ran.size() < 4 * kEach) Frame();
    for (int t = 0; t < 4; ++t) {  // each thread's own actions stay in order
        std::vector<int> own;
        // Numbers encode their thread: 1203 / 500 = 2 belongs to the third one.
        std::ranges::copy_if(ran, std::back_inserter(own), [t](int i) { return i / kEach == t; });
        EXPECT_TRUE(std::ranges::is_sorted(own));
    }
}

TEST_F(MainThreadDispatcherTests, ASecondOneMakesRoomForTheFirst) {
    const Ref<Node> second = Node::Create("Second");
    second->Add<MainThreadDispatcherImpl>();
    // The reference turns false once its node is destroyed.
    EXPECT_FALSE(second);

    dispatcher.Enqueue([this] { ran.push_back(1); });
    world.NotifyFocus(false);
    EXPECT_FALSE(dispatcher.HasFocus());
    Frame();
    EXPECT_EQ(ran.size(), 1u);
}

}  // namespace
}  // namespace quenrel
