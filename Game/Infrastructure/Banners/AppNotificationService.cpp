/*
 * Hands banners to the subscribers of OnShowRequested one at a time. Enqueue files them by
 * priority, TryShowNext takes the next one and sets _busy, and NotifyShown has to follow before
 * another can go out. Each change is made under the lock, and the event is raised after it is
 * released.
 */
#include "Game/Infrastructure/Banners/AppNotificationService.h"

#include "Engine/Async/Scheduler.h"

namespace quenrel {

void AppNotificationService::Enqueue(AppNotification notification) {
    {
        const std::lock_guard lock(_mutex);
        if (!notification.DedupKey.empty() && !_dedupKeys.insert(notification.DedupKey).second) return;
        _queues[notification.Priority].push_back(std::move(notification));
    }
    PostTryShowNext();
}

void AppNotificationService::NotifyShown() {
    {
        const std::lock_guard lock(_mutex);
        _busy = false;
        _dedupKeys.erase(_currentDedupKey);
        _currentDedupKey.clear();
    }
    PostTryShowNext();
}

void AppNotificationService::Clear() {
    const std::lock_guard lock(_mutex);
    _queues.clear();
    _dedupKeys.clear();
    _currentDedupKey.clear();
    _busy = false;
}

void AppNotificationService::DropWaiting(std::string_view dedupKeyStart) {
    const std::lock_guard lock(_mutex);
    for (auto& [priority, queue] : _queues) {
        // One without a key never has an entry in _dedupKeys, so the erase returns 0 and it stays.
        // The banner on screen is in no queue and keeps its key.
        std::erase_if(queue, [&](const AppNotification& notification) {
            return notification.DedupKey.starts_with(dedupKeyStart) && _dedupKeys.erase(notification.DedupKey) > 0;
        });
    }
    // TryShowNext takes the front of the first queue unchecked, so no empty one may stay.
    std::erase_if(_queues, [](const auto& queue) { return queue.second.empty(); });
}

void AppNotificationService::PostTryShowNext() {
    if (Scheduler::IsMainThread()) {
        TryShowNext();
    } else {
        Scheduler::Post([this] { TryShowNext(); });
    }
}

void AppNotificationService::TryShowNext() {
    AppNotification next;
    {
        const std::lock_guard lock(_mutex);
        if (_busy || _queues.empty() || !OnShowRequested.HasSubscribers()) return;
        const auto mostUrgent = _queues.begin();
        next = std::move(mostUrgent->second.front());
        mostUrgent->second.pop_front();
        if (mostUrgent->second.empty()) _queues.erase(mostUrgent);
        _currentDedupKey = next.DedupKey;
        _busy = true;
    }
    // A subscriber may call NotifyShown from here, which takes the same non-recursive mutex.
    OnShowRequested.Raise(next);
}

}  // namespace quenrel
