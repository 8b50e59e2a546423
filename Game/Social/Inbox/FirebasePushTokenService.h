#pragma once

#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/IFirebaseCallable.h"
#include "Game/Social/Inbox/IGameInviteInboxController.h"
#include "Game/Social/Inbox/IPushMessaging.h"
#include "Game/Social/Inbox/IPushTokenService.h"

namespace quenrel {

// Tells the server this device's push token, when it is new and once a week, and hurries the inbox when an invitation
// is pushed. The game works without pushes, so nothing here is worth a line in the log.
class FirebasePushTokenService : public IPushTokenService, public Object {
public:
    FirebasePushTokenService(IAuthService* auth, IFirebaseCallable* callable, IPushMessaging* messaging,
                             IGameInviteInboxController* inbox)
        : _auth(auth), _callable(callable), _messaging(messaging), _gameInviteInboxController(inbox) {}

    bool IsInitialized() const override { return _isInitialized; }
    Task<> InitializeAsync(bool requestPermission, CancelToken ct) override;
    Task<> RegisterCurrentTokenAsync(bool force, CancelToken ct) override;
    Task<> UnregisterCurrentTokenAsync(CancelToken ct) override;

private:
    Task<> RegisterTokenAsync(std::string token, bool force, CancelToken ct);
    void OnTokenReceived(const std::string& token);
    void OnMessageReceived(const PushData& data);

    IAuthService* _auth;
    IFirebaseCallable* _callable;
    IPushMessaging* _messaging;
    IGameInviteInboxController* _gameInviteInboxController;
    bool _initializing = false, _isInitialized = false;
    std::string _currentToken;
};

}  // namespace quenrel
