// A fresh game plays on a server of its own, where nobody can join: whatever leads to friends says so there.
#pragma once

namespace quenrel {

class IAppNotificationService;
class IGameServer;

class OwnServerHint {
public:
    OwnServerHint(IGameServer* server, IAppNotificationService* banners) : _server(server), _banners(banners) {}

    void ShowIfAlone() const;  // after other banners that come in the same moment

private:
    IGameServer* _server;
    IAppNotificationService* _banners;
};

}  // namespace quenrel
