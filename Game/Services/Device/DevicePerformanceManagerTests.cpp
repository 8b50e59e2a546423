/*
 * Tests how a device's numbers become a level, and what forcing a level does. The first test runs
 * a table of memory, cores and video memory, and the second forces a level outside the enum and
 * looks at both the subscriber and the log.
 */
#include "Game/Services/Device/DevicePerformanceManager.h"

#include <gtest/gtest.h>

#include "Engine/Base/Log.h"

namespace quenrel {
namespace {

TEST(DevicePerformanceManager, JudgesADeviceByWhatItTells) {
    using enum PerformanceLevel;
    // A 0 must not drag a device down to Low: {0, 8, 0} is still High, though not Ultra.
    const struct {
        int memory, cores, videoMemory;
        PerformanceLevel level;
    } cases[] = {{2000, 8, 4096, Low}, {12000, 4, 4096, Low},  {4000, 8, 2048, Medium}, {6000, 8, 0, High},
                 {12000, 8, 0, Ultra}, {12000, 8, 1536, High}, {0, 8, 0, High},         {12000, 0, 0, Ultra}};
    for (const auto& c : cases) {
        EXPECT_EQ(DevicePerformanceManager::ResolveAutoLevel(c.memory, c.cores, c.videoMemory), c.level)
            << c.memory << ' ' << c.cores << ' ' << c.videoMemory;
    }
}

TEST(DevicePerformanceManager, ALevelThatDoesNotExistIsMedium) {
    const LogCapture log;
    int pointsWhenTold = 0;
    // Reads the limit inside the handler, so the test fails if subscribers are told before the new
    // level is in force.
    DevicePerformanceManager::ProfileChanged().Subscribe(
        &log, [&](PerformanceLevel) { pointsWhenTold = DevicePerformanceManager::MaxPointsPerStroke(); });
    DevicePerformanceManager::ForceLevelForTesting(static_cast<PerformanceLevel>(9));
    DevicePerformanceManager::ProfileChanged().Unsubscribe(&log);
    EXPECT_EQ(pointsWhenTold, 750);
    EXPECT_EQ(log.Count("[DevicePerformanceManager] Forced profile: Medium"), 1);
    // The forced level is static state and would otherwise last into later tests.
    DevicePerformanceManager::ClearForcedTestingProfile();
}

}  // namespace
}  // namespace quenrel
