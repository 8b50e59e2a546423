#include "Engine/Services/DesktopNotifications.h"

#include <gio/gio.h>
#include <gmock/gmock.h>

#include <mutex>

#include "Engine/Async/Task.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Services/ChildProcess.h"

namespace quenrel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// A session bus of the test's own, on which one program answers every call and writes it down.
class OwnBus {
public:
    explicit OwnBus(const char* name) {
        const std::string address = _daemon.Pipe().ReadLine().value();
        setenv("DBUS_SESSION_BUS_ADDRESS", address.c_str(), 1);
        const auto flags = GDBusConnectionFlags(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT |
                                                G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION);
        _program = g_dbus_connection_new_for_address_sync(address.c_str(), flags, nullptr, nullptr, nullptr);
        g_dbus_connection_add_filter(_program, Answer, this, nullptr);
        g_variant_unref(g_dbus_connection_call_sync(_program, "org.freedesktop.DBus", "/", "org.freedesktop.DBus",
                                                    "RequestName", g_variant_new("(su)", name, 0), nullptr,
                                                    G_DBUS_CALL_FLAGS_NONE, -1, nullptr, nullptr));
    }
    ~OwnBus() {
        g_dbus_connection_close_sync(_program, nullptr, nullptr);
        g_object_unref(_program);
    }

    std::vector<std::string> TakeCalls() {
        const std::lock_guard lock(_mutex);
        return std::exchange(_calls, {});
    }

private:
    static GDBusMessage* Answer(GDBusConnection* program, GDBusMessage* call, gboolean, gpointer data) {
        if (g_dbus_message_get_message_type(call) != G_DBUS_MESSAGE_TYPE_METHOD_CALL) return call;
        if (!g_dbus_message_get_sender(call)) return call;  // its own
        auto& self = *static_cast<OwnBus*>(data);
        GVariant* body = g_dbus_message_get_body(call);
        const g_autofree char* arguments = body ? g_variant_print(body, false) : g_strdup("");
        const std::lock_guard lock(self._mutex);
        self._calls.push_back(g_dbus_message_get_member(call) + std::string(arguments));
        g_autoptr(GDBusMessage) reply = g_dbus_message_new_method_reply(call);
        g_dbus_connection_send_message(program, reply, G_DBUS_SEND_MESSAGE_FLAGS_NONE, nullptr, nullptr);
        g_object_unref(call);
        return nullptr;
    }

    TemporaryFolder _folder;
    ChildProcess _daemon{"/usr/bin/dbus-daemon",
                         {"--session", "--print-address", "--address=unix:path=" + (_folder / "bus").string()}};
    GDBusConnection* _program;
    std::mutex _mutex;
    std::vector<std::string> _calls;
};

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
