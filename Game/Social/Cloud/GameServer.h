#pragma once

#include "Game/Social/Cloud/FirebaseAnonymousAuthService.h"
#include "Game/Social/Cloud/IGameServer.h"

namespace quenrel {

class GameServer : public IGameServer, public Object {
public:
    GameServer(IServerAddress* address, ServerConnection* connection, FirebaseAnonymousAuthService* auth)
        : _address(address), _connection(connection), _auth(auth) {}

    std::string PublicAddress() const override { return _address->Public(); }
    Task<HttpAnswer> SendAsync(HttpRequest request, CancelToken ct) override;
    Task<HttpAnswer> SendAsPlayerAsync(HttpRequest request, CancelToken ct) override;
    Task<std::string> ChannelUrlAsync(std::string url, CancelToken ct) override;

private:
    Task<HttpAnswer> SignAndSend(HttpRequest request, CancelToken giveUp);

    IServerAddress* _address;
    ServerConnection* _connection;
    FirebaseAnonymousAuthService* _auth;
};

}  // namespace quenrel
