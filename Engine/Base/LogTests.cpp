/*
 * Logs without a LogCapture, so the lines reach standard error: the repeated error appears once,
 * info lines each time, and a different error isn't held back.
 */
#include "Engine/Base/Log.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

TEST(Log, WritesWhatGoesWrongInEveryFrameOnlyOnce) {
    testing::internal::CaptureStderr();
    for (int frame = 0; frame < 3; ++frame) {
        LogError("No brush");
        LogInfo("Hello");
    }
    LogError("No paper");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "error: No brush\nHello\nHello\nHello\nerror: No paper\n");
}

}  // namespace
}  // namespace quenrel
