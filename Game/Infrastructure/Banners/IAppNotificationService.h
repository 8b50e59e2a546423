#pragma once

#include "Engine/Base/Event.h"
#include "Game/Infrastructure/Banners/AppNotification.h"

namespace quenrel {

class IAppNotificationService {
public:
    virtual ~IAppNotificationService() = default;
    Event<const AppNotification&> OnShowRequested;

    virtual void Enqueue(AppNotification notification) = 0;  // from any thread
    virtual void NotifyShown() = 0;                          // whoever shows them: the present one is gone
    virtual void Clear() = 0;
    // What still waits and has a key with this beginning is no news any more.
    virtual void DropWaiting(std::string_view dedupKeyStart) = 0;
};

}  // namespace quenrel
