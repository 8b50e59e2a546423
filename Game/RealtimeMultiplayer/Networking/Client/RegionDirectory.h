// The regions that the game's server knows, and which of them is the quickest from here.
#pragma once

#include <memory>
#include <vector>

#include "Engine/Network/Channel.h"

namespace quenrel {

class IGameServer;

// Games of different versions never meet.
inline constexpr const char* kRealtimeVersion = "mp-v1";

// Trimmed, in lower case and without what follows a slash: the form in which region codes are compared.
std::string NormalizeRegionCode(std::string_view code);

class RegionDirectory : public Object {
public:
    static constexpr double kSecondsToAnswer = 5;

    RegionDirectory(INetwork* network, IGameServer* server) : _network(network), _server(server) {}

    Task<> FetchAsync(CancelToken ct);       // throws NetworkError, and then keeps the list that it had
    std::vector<std::string> Codes() const;  // as the server spells them
    bool Has(std::string_view code) const;

    // The region that answers first, so that a dead one holds up nothing. Empty when none does.
    Task<std::string> PingAsync();
    bool IsPinging() const { return _pings > 0; }
    const std::string& Best() const { return _best; }  // empty until it is known

    // Of a region that it has. Throws NetworkError.
    Task<std::string> UrlAsync(std::string code, CancelToken ct);

private:
    struct Region {
        std::string code, url;
    };

    const Region* Find(std::string_view code) const;

    INetwork* _network;
    IGameServer* _server;
    std::vector<Region> _regions;
    std::string _best;
    int _pings = 0;
};

}  // namespace quenrel
