#pragma once

#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/IFirebaseCallable.h"
#include "Game/Social/Friends/IFriendCodeService.h"

namespace quenrel {

// A player's code never changes, so the server is asked for it once for each account.
class FirebaseFriendCodeService : public IFriendCodeService, public Object {
public:
    FirebaseFriendCodeService(IAuthService* auth, IFirebaseCallable* callable) : _auth(auth), _callable(callable) {}

    Task<std::string> GetMyCodeAsync(CancelToken ct) override;
    Task<FriendCodeResolveResult> ResolveAsync(std::string code, CancelToken ct) override;

private:
    IAuthService* _auth;
    IFirebaseCallable* _callable;
    std::string _myCode, _myCodeUid;
};

}  // namespace quenrel
