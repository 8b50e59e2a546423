#pragma once

#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/IFirebaseCallable.h"
#include "Game/Social/Cloud/IGameServer.h"

namespace quenrel {

class FirebaseFunctionsCallable : public IFirebaseCallable, public Object {
public:
    FirebaseFunctionsCallable(IGameServer* server, IAuthService* auth) : _server(server), _auth(auth) {}

    Task<nlohmann::json> CallAsync(std::string functionName, nlohmann::json payload, CancelToken ct) override;

private:
    IGameServer* _server;
    IAuthService* _auth;
};

}  // namespace quenrel
