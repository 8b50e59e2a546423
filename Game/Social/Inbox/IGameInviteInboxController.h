#pragma once

namespace quenrel {

// Asks for invitations from friends now and then, and shows them.
class IGameInviteInboxController {
public:
    virtual ~IGameInviteInboxController() = default;
    virtual void Start() = 0;
    virtual void Stop() = 0;
    virtual void SetPollingAllowed(bool allowed) = 0;
    virtual void BoostPolling() = 0;
};

}  // namespace quenrel
