#pragma once

#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/IGameServer.h"
#include "Game/Social/Inbox/IPushMessaging.h"

namespace quenrel {

// Keeps one question open at the game's server, which answers it when it has something to push. Each account has a
// token of its own, so that no server learns the one that another knows.
class ServerPushMessaging : public IPushMessaging, public Object {
public:
    ServerPushMessaging(IGameServer* server, IAuthService* auth) : _server(server), _auth(auth) {}

    Task<std::string> GetTokenAsync() override;                           // throws when nobody is signed in
    Task<> RequestPermissionAsync() override { return CompletedTask(); }  // nothing is shown outside the game

private:
    std::string AccountToken() const;
    Task<> Listen();

    IGameServer* _server;
    IAuthService* _auth;
    bool _isListening = false;
};

}  // namespace quenrel
