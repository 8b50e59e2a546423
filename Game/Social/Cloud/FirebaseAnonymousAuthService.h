// An account is made at the first sign-in and belongs to its server: each has a file of its own in the player's
// folder, so that going to another server and coming back loses nothing.
#pragma once

#include "Engine/Base/Fields.h"
#include "Engine/Data/Files.h"
#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/ServerConnection.h"

namespace quenrel {

class FirebaseAnonymousAuthService : public IAuthService, public Object {
public:
    FirebaseAnonymousAuthService(ServerConnection* connection, IServerAddress* address,
                                 const Path& folder = Files::DataFolder());

    bool IsSignedIn() const override { return !_account.uid.empty(); }
    std::string UserId() const override { return _account.uid; }
    // Always asks the server, and throws NetworkError when that fails. Calls that overlap share one sign-in.
    Task<std::string> EnsureSignedInAsync(CancelToken ct) override;

    const std::string& IdToken() const { return _idToken; }  // that of the last sign-in in this run, or empty

private:
    struct Account {
        std::string uid, refreshToken;
        FIELDS(uid, refreshToken)
    };

    bool TryLoad();
    Task<> SignIn();
    Task<bool> Refresh();  // false when the server doesn't know the account
    Task<> MakeAccount();
    Task<> Save();

    ServerConnection* _connection;
    const Path _file;
    Account _account;
    bool _isSaved = true;
    std::string _idToken;
    Task<> _signingIn;
};

}  // namespace quenrel
