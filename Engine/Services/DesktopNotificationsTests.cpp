#include "Engine/Services/DesktopNotifications.h"

#include <gmock/gmock.h>

#include "Engine/Async/Task.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Testing/OwnBus.h"

namespace quenrel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class DesktopNotificationsTests : public testing::Test {
protected:
    void Schedule(std::initializer_list<int> days) {
        std::vector<LocalNotification> all;
        for (const int day : days) {
            all.push_back({.title = "Time <3",
                           .text = "Draw & <b>$(show)</b>",
                           .localTime = Date{2027, 1, day}.ToTicks() + 16 * 3600 * kTicksPerSecond});
        }
        DesktopNotifications(app, true).Replace(all);
        loop.Step();
    }
    std::vector<std::string> Timers() const {
        std::vector<std::string> timers;
        for (const auto& timer : std::filesystem::directory_iterator(units / "timers.target.wants")) {
            timers.push_back(Files::Read(timer));
        }
        std::ranges::sort(timers);
        return timers;
    }

    const Desktop::App app{"game", "Game", "/opt/100% \"fun\"/game", "/opt/icon.svg"};
    const Path units = Path(std::getenv("HOME")) / ".config/systemd/user";
    LogCapture log;
    FrameLoop loop;
};

TEST_F(DesktopNotificationsTests, EachRunsTimersTakeThePlaceOfTheLastOnes) {
    OwnBus bus("org.freedesktop.systemd1");
    Schedule({1, 2, 3});
    bus.TakeCalls();
    Schedule({5, 6});
    EXPECT_THAT(Timers(), ElementsAre(HasSubstr("OnCalendar=2027-01-05 16:00:00\n"), HasSubstr("2027-01-06 16:00:00")));
    EXPECT_THAT(bus.TakeCalls(), ElementsAre("StopUnit('game-reminder-2.timer', 'replace')", "Reload",
                                             "RestartUnit('game-reminder-0.timer', 'replace')",
                                             "RestartUnit('game-reminder-1.timer', 'replace')"));
    EXPECT_THAT(Files::Read(units / "game-reminder-0.service"), HasSubstr(R"( "/opt/100%% \"fun\"/game" --remind ")"));
}

TEST_F(DesktopNotificationsTests, OneArrivesAsPlainTextUnlessThePermissionIsGone) {
    {
        const OwnBus bus("org.freedesktop.systemd1");
        Schedule({1});
    }
    OwnBus bus("org.freedesktop.Notifications");
    const Path file = Files::DataFolder() / "reminder-0.json";
    DesktopNotifications(app, false).Deliver(file);
    DesktopNotifications(app, true).Deliver(file);
    EXPECT_THAT(bus.TakeCalls(), ElementsAre(HasSubstr("'Time <3', 'Draw &amp; &lt;b&gt;$(show)&lt;/b&gt;'")));

    // Its timer was set before the game was updated.
    Files::WriteAtomically(file, R"({"title":"Time","text":"Draw","isUrgent":true,"localTime":639355680000000000})");
    DesktopNotifications(app, true).Deliver(file);
    EXPECT_THAT(bus.TakeCalls(), ElementsAre(AllOf(HasSubstr("'Time', 'Draw'"), HasSubstr("'urgency': <byte 0x02>"))));
}

TEST_F(DesktopNotificationsTests, WithoutABusOrTimersNothingHappens) {
    Schedule({1});
    const OwnBus bus("org.example.Other");
    Schedule({1});
    EXPECT_FALSE(Files::Exists(units));
    EXPECT_TRUE(log.Lines().empty());
}

}  // namespace
}  // namespace quenrel
