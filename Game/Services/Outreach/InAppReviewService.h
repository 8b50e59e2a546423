/*
 * Holds the limits for review requests and the keys under which attempts are stored. The limits
 * and the policy are static and need no state of their own; what is remembered between runs lies
 * in Preferences.
 */
#pragma once

#include "Game/Services/Outreach/IInAppReviewService.h"

namespace quenrel {

class InAppReviewService : public IInAppReviewService {
public:
    // Under a new name the attempts that players have already used would no longer be found.
    static constexpr const char* ReviewAttemptCountKey = "review.attempt.count";
    static constexpr const char* LastReviewAttemptUtcTicksKey = "review.last_attempt_utc_ticks";
    static constexpr int MaxLifetimeAttempts = 3;
    static constexpr int CooldownDays = 5;

    explicit InAppReviewService(IPlatformInAppReviewRequester* requester) : _requester(requester) {}

    void NotifyFocusChanged() override;
    bool HasAttemptedReview() const override;
    // An attempt counts when it starts, whatever the store then does.
    bool TryRequestReview(const ReviewRequestContext& context) override;

private:
    static bool HasReviewQuotaAvailable();
    static bool ShouldRequestByPolicy(const ReviewRequestContext& context);
    static void MarkAttempted();

    // Not owned: it must outlive this service.
    IPlatformInAppReviewRequester* _requester;
};

}  // namespace quenrel
