#pragma once

#include "Engine/Base/Time.h"

namespace quenrel {

class ILocalNotifications;
class ILocalizationService;

class INotificationPlatformService {
public:
    virtual ~INotificationPlatformService() = default;
    virtual void Initialize() = 0;
    // Two reminders in place of all earlier ones: at this local time and a day later. Nothing without permission.
    virtual void ScheduleNextDayNotification(Ticks nextDay) = 0;
};

// Channels and a permission are Android's words; each system's ILocalNotifications makes of them what it can.
class AndroidNotificationPlatformService : public INotificationPlatformService {
public:
    static constexpr const char* ReminderChannelId = "quenrel_channel";
    static constexpr const char* GameInvitesChannelId = "game_invites";

    AndroidNotificationPlatformService(ILocalNotifications* notifications, ILocalizationService* localization)
        : _notifications(notifications), _localization(localization) {}

    void Initialize() override;
    void ScheduleNextDayNotification(Ticks nextDay) override;

private:
    ILocalNotifications* _notifications;
    ILocalizationService* _localization;
};

}  // namespace quenrel
