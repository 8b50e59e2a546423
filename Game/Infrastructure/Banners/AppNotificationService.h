#pragma once

#include <deque>
#include <map>
#include <mutex>
#include <set>

#include "Game/Infrastructure/Banners/IAppNotificationService.h"

namespace quenrel {

// Banners wait here, the most urgent first, while another one shows or nobody is there to show them.
class AppNotificationService : public IAppNotificationService {
public:
    void Enqueue(AppNotification notification) override;
    void NotifyShown() override;
    void Clear() override;
    void DropWaiting(std::string_view dedupKeyStart) override;

private:
    void PostTryShowNext();
    void TryShowNext();

    std::mutex _mutex;                                                                       // over everything below
    std::map<AppNotificationPriority, std::deque<AppNotification>, std::greater<>> _queues;  // none is empty
    std::set<std::string> _dedupKeys;                                                        // of what waits or shows
    std::string _currentDedupKey;
    bool _busy = false;
};

}  // namespace quenrel
