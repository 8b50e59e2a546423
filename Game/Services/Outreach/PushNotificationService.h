/*
 * Connects the reminder service to the platform part that does the scheduling. It creates and owns
 * that part, while the notifications and localization handed to the constructor stay with the
 * caller and are only passed on.
 */
#pragma once

#include <memory>

#include "Game/Services/Outreach/AndroidNotificationPlatformService.h"
#include "Game/Services/Outreach/IPushNotificationService.h"

namespace quenrel {

class PushNotificationService : public IPushNotificationService {
public:
    PushNotificationService(ILocalNotifications* notifications, ILocalizationService* localization)
        : _platformService(std::make_unique<AndroidNotificationPlatformService>(notifications, localization)) {}

    void Initialize() override;  // once a run

private:
    static Ticks GetNextNotificationTime();

    std::unique_ptr<INotificationPlatformService> _platformService;
    bool _initialized = false;
};

}  // namespace quenrel
