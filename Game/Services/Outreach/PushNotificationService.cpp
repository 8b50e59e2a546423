/*
 * Sets up reminders once a run and passes on the time of the first.
 */
#include "Game/Services/Outreach/PushNotificationService.h"

#include <utility>

namespace quenrel {

void PushNotificationService::Initialize() {
    // The flag is set before the work, so a later call returns at once.
    if (std::exchange(_initialized, true)) return;
    _platformService->Initialize();
    _platformService->ScheduleNextDayNotification(GetNextNotificationTime());
}

// The next 16:00, after school.
Ticks PushNotificationService::GetNextNotificationTime() {
    const Ticks now = WallClock::LocalNow();
    const Ticks today = Date::From(now).ToTicks() + 16 * 3600 * kTicksPerSecond;
    return now < today ? today : today + kTicksPerDay;
}

}  // namespace quenrel
