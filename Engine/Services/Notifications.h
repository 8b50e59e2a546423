// Messages that the system shows at a set time, whether the game runs then or not.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Time.h"

namespace quenrel {

struct NotificationChannel {
    enum class Importance { Default = 3, High = 4 };

    std::string id, name, description;
    Importance importance = Importance::Default;
};

struct LocalNotification {
    std::string channelId;
    std::string title, text;  // plain, in the order in which they are spoken
    std::string smallIcon, largeIcon;
    Ticks localTime = 0;
};

class ILocalNotifications {
public:
    virtual ~ILocalNotifications() = default;
    virtual void RegisterChannel(const NotificationChannel& channel) = 0;
    virtual bool IsPermitted() const = 0;
    virtual void RequestPermission() = 0;  // the answer comes later
    // Cancels all that are scheduled, by earlier runs too, and schedules these.
    virtual void Replace(std::vector<LocalNotification> notifications) = 0;
};

}  // namespace quenrel
