/*
 * Lets queued rewards out one at a time: after each request the next one waits for NotifyShown,
 * and all wait while nobody is subscribed.
 */
#include "Game/Achievement/Awards/AchievementToastService.h"

namespace quenrel {

void AchievementToastService::Enqueue(const AchievementData& data) {
    _queue.push_back(data);
    TryShowNext();
}

void AchievementToastService::NotifyShown() {
    _busy = false;
    TryShowNext();
}

void AchievementToastService::TryShowNext() {
    if (_busy || _queue.empty() || !OnShowRequested.HasSubscribers()) return;
    // Set before raising, so a handler that enqueues another reward can't start a second toast.
    _busy = true;
    // Taken out of the queue first, since pop_front destroys the element the subscribers would be
    // reading.
    const AchievementData next = std::move(_queue.front());
    _queue.pop_front();
    OnShowRequested.Raise(next);
}

}  // namespace quenrel
