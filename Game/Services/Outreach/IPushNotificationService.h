#pragma once

namespace quenrel {

// Reminds the player once a day that there is something to draw.
class IPushNotificationService {
public:
    virtual ~IPushNotificationService() = default;
    virtual void Initialize() = 0;
};

}  // namespace quenrel
