#pragma once

#include "Game/Social/Cloud/IAuthService.h"

namespace quenrel {

// Who the player is to the others in a room: "uid:" and the account's id, or without one "local:" and an id that this
// device keeps. It may change from the second to the first, never back.
class RealtimePlayerIdentityService : public IRealtimePlayerIdentityService, public Object {
public:
    static constexpr const char* LocalFallbackKey = "rt.player.id.v1";

    explicit RealtimePlayerIdentityService(IAuthService* auth) : _auth(auth) {}  // which may be none

    std::string PlayerId() override;
    Task<> InitializeAsync(CancelToken ct) override;  // never fails

private:
    IAuthService* _auth;
    std::string _playerId;
};

}  // namespace quenrel
