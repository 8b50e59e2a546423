// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/Social/Inbox/IGameInviteInboxController.h"
#include "Game/Social/Inbox/IPushTokenService.h"

namespace quenrel {

class AbsentGameInviteInboxController : public IGameInviteInboxController {
public:
    void Start() override {}
    void Stop() override {}
    void SetPollingAllowed(bool) override {}
    void BoostPolling() override {}
};

class AbsentPushTokenService : public IPushTokenService {
public:
    bool IsInitialized() const override { return false; }
    Task<> InitializeAsync(bool, CancelToken) override { return CompletedTask(); }
    Task<> RegisterCurrentTokenAsync(bool, CancelToken) override { return CompletedTask(); }
    Task<> UnregisterCurrentTokenAsync(CancelToken) override { return CompletedTask(); }
};

}  // namespace quenrel
