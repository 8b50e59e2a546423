#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Game/Infrastructure/Localization/ILocalizationService.h"

namespace quenrel {

enum class AppNotificationType { Info, Warning, Error, ConnectionLost, Success };
enum class AppNotificationPriority { Low = 0, Normal = 10, High = 20, Critical = 30 };

// A short message that slides in over whatever is on screen.
struct AppNotification {
    std::string DedupKey;  // while one with this key waits or shows, others are dropped; empty: never dropped
    AppNotificationType Type = AppNotificationType::Info;
    AppNotificationPriority Priority = AppNotificationPriority::Low;
    std::string TitleKey;
    std::string TitleFallback;
    std::string MessageKey;  // the message and the action are carried along, not shown
    std::string MessageFallback;
    TextArgs Args;
    std::optional<float> ShowTimeOverride;  // seconds
    std::string ActionKey;
    std::string ActionFallback;
    std::function<void()> Action;
};

}  // namespace quenrel
