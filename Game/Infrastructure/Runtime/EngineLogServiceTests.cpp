/*
 * Checks level filtering, tag colours and placeholders through the lines that reach the engine's
 * log.
 */
#include "Game/Infrastructure/Runtime/EngineLogService.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

TEST(EngineLogServiceTests, ColoursEachTagAndFillsTheMessage) {
    const LogCapture log;
    EngineLogService service;
    service.Log(LogLevel::Debug, "DadiZazeLoopState", "unheard", {});
    service.Log(LogLevel::Fatal, "DadiZazeLoopState", "Exit", {});
    service.Log(LogLevel::Info, "DadiZazeBattleManager", "{0} of {1}", {"3", "5"});
    service.Log(LogLevel::Warning, "", "{0}", {});
    // Four calls give three lines, since Debug lies below the minimum level.
    ASSERT_EQ(log.Lines().size(), 3u);
    EXPECT_EQ(log.Lines()[0].text, "[<color=#42D7AF>DadiZazeLoopState</color>] Exit");
    // Fatal is passed on as an error.
    EXPECT_EQ(log.Lines()[0].level, LogLevel::Error);
    EXPECT_EQ(log.Lines()[1].text, "[<color=#425BD7>DadiZazeBattleManager</color>] 3 of 5");
    // Without args "{0}" stays as written, and even an empty tag gets its colour.
    EXPECT_EQ(log.Lines()[2].text, "[<color=#D4D742></color>] {0}");
}

}  // namespace
}  // namespace quenrel
