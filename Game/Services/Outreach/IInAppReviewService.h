#pragma once

namespace quenrel {

enum class ReviewTrigger { SinglePlayerComplete, MultiplayerVictory };

struct ReviewRequestContext {
    ReviewTrigger Trigger;
    int CompletedDrawings;
    float Accuracy;
    bool IsWinner;
    bool HasPendingAd;
    bool HasBlockingExternalUi;
};

class IPlatformInAppReviewRequester {
public:
    virtual ~IPlatformInAppReviewRequester() = default;
    virtual bool IsRequestInFlight() const = 0;
    virtual bool TryRequestReview() = 0;
};

// Asks the player for a word in the store, seldom and at a good moment.
class IInAppReviewService {
public:
    virtual ~IInAppReviewService() = default;
    virtual void NotifyFocusChanged() = 0;
    virtual bool HasAttemptedReview() const = 0;
    virtual bool TryRequestReview(const ReviewRequestContext& context) = 0;
};

}  // namespace quenrel
