/*
 * Shows reminders at their time even when the game isn't running, by leaving the waiting to
 * systemd's user timers. Replace turns the notifications into reminders and has a worker write a
 * timer, a service and a JSON file for each. When a timer is due, its service starts the program
 * with --remind and the JSON file's path; Deliver reads such a file and passes it to the desktop's
 * notification service.
 */
#include "Engine/Services/DesktopNotifications.h"

#include <fmt/format.h>

#include "Engine/Async/Workers.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Engine/Platform/SessionBus.h"

namespace quenrel {

namespace {

struct Reminder {
    std::string title, text;
    bool isUrgent = false;
    Ticks localTime = 0;
    FIELDS(title, text, isUrgent, localTime)
};

constexpr BusService kTimers{"org.freedesktop.systemd1", "/org/freedesktop/systemd1",
                             "org.freedesktop.systemd1.Manager"};
constexpr BusService kNotifier{"org.freedesktop.Notifications", "/org/freedesktop/Notifications",
                               "org.freedesktop.Notifications"};

// One word of a unit's command line, whatever is in it.
std::string Quoted(const std::string& word) {
    // Escapes quotes, backslashes and control characters; the percent signs are doubled because
    // systemd expands them. So 5% "off" becomes "5%% \"off\"".
    const g_autofree char* escaped = g_strescape(word.c_str(), nullptr);
    return '"' + ReplaceAll(escaped, "%", "%%") + '"';
}

// The files of one timer.
struct Timer {
    Timer(const Desktop::App& app, size_t number) : name(fmt::format("{}-reminder-{}.timer", app.id, number)) {
        const Path units = Desktop::ConfigFolder() / "systemd/user";
        timer = units / name;
        // A timer starts the service of the same name, so for an app id of game,
        // game-reminder-2.timer goes with game-reminder-2.service.
        service = Path(timer).replace_extension(".service");
        // A link in this folder is what enabling a timer amounts to: systemd starts it along with
        // timers.target.
        atLogin = units / "timers.target.wants" / name;
        content = Files::DataFolder() / fmt::format("reminder-{}.json", number);
    }

    void Write(const Desktop::App& app, const Reminder& reminder) const {
        // OnCalendar names no time zone and is therefore read as local time, which is what
        // localTime holds.
        const Date date = Date::From(reminder.localTime);
        const TimeOfDay time = TimeOfDay::From(reminder.localTime);
        const std::string head = "[Unit]\nDescription=A reminder of " + app.name + "\n\n";
        Files::WriteAtomically(content, ToJson(reminder));
        // The colon: a $ in these paths is no variable. And systemd starts no program with a quote in its path, but
        // nice does.
        Files::WriteAtomically(service, fmt::format("{}[Service]\nType=oneshot\nExecStart=:nice {} --remind {}\n", head,
                                                    Quoted(app.program), Quoted(content)));
        Files::WriteAtomically(
            timer, fmt::format("{}[Timer]\nOnCalendar={}-{:02}-{:02} {:02}:{:02}:{:02}\nAccuracySec=1s\n", head,
                               date.year, date.month, date.day, time.hour, time.minute, time.second));
        std::filesystem::create_directories(atLogin.parent_path());
        // create_symlink fails where a link exists already, as it does when a number is used
        // again.
        Files::Delete(atLogin);
        std::filesystem::create_symlink(timer, atLogin);
    }
    void Delete() const {
        for (const Path& file : {atLogin, timer, service, content}) Files::Delete(file);
    }

    std::string name;
    Path timer, service, atLogin, content;
};

void SetTimers(const Desktop::App& app, const std::vector<Reminder>& reminders) {
    const SessionBus bus;
    if (!bus.Has(kTimers)) return;
    const auto tell = [&](const char* method, const Timer& timer) {
        bus.Call(kTimers, method, g_variant_new("(ss)", timer.name.c_str(), "replace"));
    };
    for (size_t i = 0; i < reminders.size(); ++i) Timer(app, i).Write(app, reminders[i]);
    // The numbers have no gaps, so the first missing timer file ends the search. With three timers
    // before and one reminder now, 0 is rewritten, 1 and 2 are stopped and deleted, and 3 ends the
    // loop.
    for (size_t i = reminders.size(); Files::Exists(Timer(app, i).timer); ++i) {
        tell("StopUnit", Timer(app, i));
        Timer(app, i).Delete();
    }
    // Makes systemd read the changed files; the restarts below come after it so that running
    // timers take up their new times.
    bus.Call(kTimers, "Reload");
    for (size_t i = 0; i < reminders.size(); ++i) tell("RestartUnit", Timer(app, i));
}

}  // namespace

void DesktopNotifications::RegisterChannel(const NotificationChannel& channel) {
    // Replace looks the urgency up here, so a channel has to be registered before its
    // notifications are set.
    if (channel.importance == NotificationChannel::Importance::High) _urgentChannels.insert(channel.id);
}

void DesktopNotifications::Replace(std::vector<LocalNotification> notifications) {
    std::vector<Reminder> reminders;
    for (const LocalNotification& one : notifications) {
        reminders.push_back({one.title, one.text, _urgentChannels.contains(one.channelId), one.localTime});
    }
    // The worker gets copies of the app and the reminders, and so needs nothing from this object.
    RunSafe(Background([app = _app, reminders] { SetTimers(app, reminders); }), "Setting the reminders");
}

void DesktopNotifications::Deliver(const Path& file) const {
    if (!_isPermitted) return;  // it was taken back after the timer was set
    const auto reminder = FromJson<Reminder>(Files::Read(file));
    // D-Bus strings must be valid UTF-8, so broken bytes are replaced first. Only the text is
    // escaped as well, since the body may hold markup and the title may not.
    const g_autofree char* title = g_utf8_make_valid(reminder.title.c_str(), -1);
    const g_autofree char* text = g_utf8_make_valid(reminder.text.c_str(), -1);
    const g_autofree char* markup = g_markup_escape_text(text, -1);
    const g_autofree char* icon = g_filename_to_uri(_app.icon.c_str(), nullptr, nullptr);
    SessionBus().Call(
        kNotifier, "Notify",
        g_variant_new_parsed("(%s, @u 0, %s, %s, %s, @as [], {'desktop-entry': <%s>, 'urgency': <%y>}, -1)",
                             _app.name.c_str(), icon ? icon : "", title, markup, _app.id.c_str(),
                             reminder.isUrgent ? 2 : 1));
}

}  // namespace quenrel
