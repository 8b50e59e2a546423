// What the player is told when a match, against ghosts or live, can't begin.
#pragma once

#include "Game/Infrastructure/Banners/AppNotification.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

inline AppNotification ErrorBanner(const char* dedupKey, const char* titleKey, const char* titleFallback) {
    return {
        .DedupKey = dedupKey,
        .Type = AppNotificationType::Error,
        .Priority = AppNotificationPriority::High,
        .TitleKey = titleKey,
        .TitleFallback = titleFallback,
    };
}
inline AppNotification FailedToStart(const char* dedupKey) {
    return ErrorBanner(dedupKey, LocKeys::Multiplayer::ErrorStartMatch, "Failed to start match");
}
inline AppNotification SomethingWentWrong(const char* dedupKey) {
    return ErrorBanner(dedupKey, LocKeys::Multiplayer::ErrorSomethingWentWrong, "Something went wrong");
}

}  // namespace quenrel
