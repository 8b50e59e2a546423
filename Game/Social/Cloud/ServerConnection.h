#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Engine/Network/Network.h"
#include "Game/Social/Cloud/IServerAddress.h"

namespace quenrel {

// Requests to paths of the game's server, in nobody's name: what signing in and IGameServer stand on.
class ServerConnection : public Object {
public:
    ServerConnection(INetwork* network, IServerAddress* address) : _network(network), _address(address) {}

    // The request's time includes waiting for a server that is just starting.
    Task<HttpAnswer> SendAsync(HttpRequest request, CancelToken ct);

private:
    Task<HttpAnswer> FindAndSend(HttpRequest request, CancelToken giveUp);

    INetwork* _network;
    IServerAddress* _address;
};

// An answer's body; null unless it is a JSON object of a sane depth.
nlohmann::json ReadAnswer(const HttpAnswer& answer);
// Such as "not-found"; empty unless this is a refusal in the server's own words, and not a proxy's.
std::string RefusalCode(const HttpAnswer& answer);

}  // namespace quenrel
