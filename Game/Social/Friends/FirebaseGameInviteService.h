#pragma once

#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/IFirebaseCallable.h"
#include "Game/Social/Friends/IGameInviteService.h"

namespace quenrel {

class FirebaseGameInviteService : public IGameInviteService, public Object {
public:
    FirebaseGameInviteService(IAuthService* auth, IFirebaseCallable* callable) : _auth(auth), _callable(callable) {}

    bool IsInitialized() const override { return _isInitialized; }
    // Never kept: a server that has lost its data gives a new account.
    std::string MyUid() const override { return _isInitialized ? _auth->UserId() : ""; }
    Task<> InitializeAsync(CancelToken ct) override;
    Task<GameInviteOpResult> SendGameInviteAsync(std::string toUid, std::string inviteCode, std::string password,
                                                 std::string drawingId, std::string roomName, CancelToken ct) override;
    Task<std::vector<GameInviteVM>> FetchPendingGameInvitesAsync(CancelToken ct) override;
    Task<GameInviteOpResult> RespondGameInviteAsync(std::string inviteId, bool accepted, CancelToken ct) override;

private:
    IAuthService* _auth;
    IFirebaseCallable* _callable;
    bool _isInitialized = false;
};

}  // namespace quenrel
