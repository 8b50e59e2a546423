/*
 * Decides whether this is a moment to ask for a review, and keeps the number and time of the
 * attempts in Preferences. A request has to pass the lifetime quota and the cooldown, then the
 * policy for its trigger, and then the requester, which may still refuse. Only a request that the
 * requester has started is written down, so a refusal uses up nothing.
 */
#include "Game/Services/Outreach/InAppReviewService.h"

#include <charconv>

#include "Engine/Base/Time.h"
#include "Engine/Data/Preferences.h"
#include "Game/Services/Outreach/PlatformInAppReviewRequester.h"

namespace quenrel {

void InAppReviewService::NotifyFocusChanged() {
    // Focus matters only to the platform's requester, and its method is not part of the interface;
    // with another requester this does nothing.
    if (auto* requester = dynamic_cast<PlatformInAppReviewRequester*>(_requester)) requester->NotifyFocusChanged();
}

bool InAppReviewService::HasAttemptedReview() const { return Preferences::GetInt(ReviewAttemptCountKey) > 0; }

bool InAppReviewService::TryRequestReview(const ReviewRequestContext& context) {
    if (!HasReviewQuotaAvailable() || !ShouldRequestByPolicy(context) || _requester->IsRequestInFlight()) return false;
    try {
        if (!_requester->TryRequestReview()) return false;
    } catch (...) {
        LogWarning("[InAppReviewService] Platform review request failed: " + Describe());
        return false;
    }
    MarkAttempted();
    return true;
}

bool InAppReviewService::HasReviewQuotaAvailable() {
    if (Preferences::GetInt(ReviewAttemptCountKey) >= MaxLifetimeAttempts) return false;
    const std::string text = Preferences::GetText(LastReviewAttemptUtcTicksKey, "0");
    Ticks last = 0;
    const char* end = text.data() + text.size();
    // Text that is not wholly a number, or a number that is not positive, counts as no earlier
    // attempt. If the number is too large, from_chars leaves last at 0, which ends here too.
    if (std::from_chars(text.data(), end, last).ptr != end || last <= 0) return true;
    return WallClock::UtcNow() - last >= CooldownDays * kTicksPerDay;
}

bool InAppReviewService::ShouldRequestByPolicy(const ReviewRequestContext& context) {
    if (context.HasPendingAd || context.HasBlockingExternalUi) return false;
    const int count = context.CompletedDrawings;
    const float accuracy = context.Accuracy;
    switch (context.Trigger) {
        case ReviewTrigger::SinglePlayerComplete:
            // The counts are exact: four drawings never ask, however accurate, while ten and
            // fifteen ask even at accuracy 0.
            return (count == 2 && accuracy >= 0.96f) || (count == 3 && accuracy >= 0.93f) ||
                   (count == 6 && accuracy >= 0.9f) || count == 10 || count == 15;
        case ReviewTrigger::MultiplayerVictory:
            return count > 2 && context.IsWinner && accuracy >= 0.9f;
    }
    return false;
}

void InAppReviewService::MarkAttempted() {
    Preferences::SetInt(ReviewAttemptCountKey, Preferences::GetInt(ReviewAttemptCountKey) + 1);
    Preferences::SetText(LastReviewAttemptUtcTicksKey, std::to_string(WallClock::UtcNow()));
    Preferences::Save();
}

}  // namespace quenrel
