// Notifications by the user's systemd timers. Each is a file in the player's folder, and a timer that starts
// `program --remind FILE`; so no text ever stands in a command. Where there are no such timers nothing happens.
#pragma once

#include <set>

#include "Engine/Services/Desktop.h"
#include "Engine/Services/Notifications.h"

namespace quenrel {

class DesktopNotifications : public ILocalNotifications {
public:
    // A desktop has nobody to ask for permission: whoever makes this says whether there is one.
    DesktopNotifications(Desktop::App app, bool isPermitted) : _app(std::move(app)), _isPermitted(isPermitted) {}

    void RegisterChannel(const NotificationChannel& channel) override;
    bool IsPermitted() const override { return _isPermitted; }
    void RequestPermission() override {}
    void Replace(std::vector<LocalNotification> notifications) override;

    // What the program does when a timer starts it. Throws when the desktop doesn't take it.
    void Deliver(const Path& file) const;

private:
    Desktop::App _app;
    bool _isPermitted;
    std::set<std::string> _urgentChannels;
};

}  // namespace quenrel
