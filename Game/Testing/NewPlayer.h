// For tests: a player who has never played before, and time that passes when the test says so.
#pragma once

#include <gmock/gmock.h>

#include "Engine/Async/Workers.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Platform/FrameLoop.h"

namespace quenrel {

class NewPlayer : public testing::Test {
protected:
    NewPlayer() {
        Files::UseFolders(folder, folder);
        Preferences::Open();
    }
    ~NewPlayer() override {
        FinishBackgroundWork();
        Files::UseFolders("", "");
    }

    // What the task gives; faults and cancellation are thrown.
    template <class T>
    T Await(Task<T> task, double seconds = 10) {
        if (!loop.StepUntil([&] { return task.IsDone(); }, seconds)) throw std::runtime_error("It takes too long");
        return task.Result();
    }

    TemporaryFolder folder;
    FrameLoop loop;
};

}  // namespace quenrel
