// An account is made when the server knows none that the player has had there.
#pragma once

#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/KeptAccounts.h"
#include "Game/Social/Cloud/ServerConnection.h"

namespace quenrel {

class FirebaseAnonymousAuthService : public IAuthService, public Object {
public:
    FirebaseAnonymousAuthService(ServerConnection* connection, IServerAddress* address,
                                 const Path& folder = Files::DataFolder());

    bool IsSignedIn() const override { return !_accounts.uid.empty(); }
    std::string UserId() const override { return _accounts.uid; }
    // Always asks the server, and throws NetworkError when that fails. Calls that overlap share one sign-in.
    Task<std::string> EnsureSignedInAsync(CancelToken ct) override;

    const std::string& IdToken() const { return _idToken; }  // that of the last sign-in in this run, or empty

private:
    bool TryLoad();
    Task<> SignIn();
    Task<bool> FindAccount();
    Task<bool> Refresh(const Account& account);  // false when the server doesn't know it
    Task<> MakeAccount();
    Task<> Save();

    ServerConnection* _connection;
    const Path _file;
    KeptAccounts _accounts;
    bool _isSaved = false;  // the first sign-in of a run notes the visit
    std::string _idToken;
    Task<> _signingIn;
};

}  // namespace quenrel
