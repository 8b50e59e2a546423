#pragma once

#include "Game/Robot/Parcel.h"

namespace quenrel {

// A network without sockets: somebody carries its parcels to a LocalServer and back, whatever host they name.
class ParcelNetwork : public INetwork, public Object {
public:
    Task<HttpAnswer> Send(HttpRequest request, CancelToken giveUp) override;
    std::unique_ptr<ILine> Connect(std::string url, Listener listener) override;

    Parcels TakeSent() { return std::exchange(_sent, {}); }
    void Deliver(Parcels parcels);

private:
    class Line;

    int _lastId = 0;
    Parcels _sent;
    std::map<int, CompletionSource<HttpAnswer>> _requests;
    std::map<int, Listener> _lines;
};

}  // namespace quenrel
