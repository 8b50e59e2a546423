/*
 * Sets up the notification channels and plans two reminders to come back. Initialize registers the
 * channels and asks for permission if it is lacking. Scheduling then hands over both reminders at
 * once, in the player's language.
 */
#include "Game/Services/Outreach/AndroidNotificationPlatformService.h"

#include "Engine/Services/Notifications.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void AndroidNotificationPlatformService::Initialize() {
    // Reminders name this channel by the same id, so the two uses must stay in step.
    _notifications->RegisterChannel({ReminderChannelId, "Quenrel Notifications", "Reminders to come back to the game"});
    _notifications->RegisterChannel({GameInvitesChannelId, "Game Invites", "Friend game invite notifications",
                                     NotificationChannel::Importance::High});
    if (!_notifications->IsPermitted()) _notifications->RequestPermission();
}

// Raw texts: the system joins and orders Arabic itself.
void AndroidNotificationPlatformService::ScheduleNextDayNotification(Ticks nextDay) {
    // Without permission this returns before Replace, so what was planned earlier is left alone.
    if (!_notifications->IsPermitted()) return;
    namespace Keys = LocKeys::Notifications;
    const auto reminder = [](Ticks time, std::string title, std::string text) {
        return LocalNotification{ReminderChannelId, title, text, "icon_small", "icon_large", time};
    };
    // One call with both, since a second Replace would drop the first reminder. A nextDay of
    // Tuesday at ten gives Tuesday and Wednesday at ten.
    _notifications->Replace({
        reminder(nextDay, _localization->GetRaw(Keys::TitleCreative, "Time to get creative!"),
                 _localization->GetRaw(Keys::TextCreative, "Draw a new picture today and show off your skills!")),
        reminder(nextDay + kTicksPerDay, _localization->GetRaw(Keys::TitleStillWaiting, "Still waiting!"),
                 _localization->GetRaw(Keys::TextStillWaiting, "Don’t forget to create your masterpiece today!")),
    });
}

}  // namespace quenrel
