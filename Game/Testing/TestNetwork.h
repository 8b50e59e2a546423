// For tests: a network that leads straight into the server's library, with a switch for off and silent.
#pragma once

#include "Engine/Data/TemporaryFolder.h"
#include "Game/Robot/LocalServer.h"
#include "Game/Robot/ParcelNetwork.h"
#include "Game/Robot/SwitchedNetwork.h"

namespace quenrel {

class TestServer : private TemporaryFolder, public LocalServer {
public:
    TestServer() : LocalServer(*this / "server") {}
};

// To be made once the frame loop is there.
class TestNetwork : public SwitchedNetwork {
public:
    explicit TestNetwork(LocalServer& server) : SwitchedNetwork(&_parcels), _server(server), _port(server) {
        RunSafe(CarryParcels(), "The test's network");
    }

    std::vector<std::string> asked;  // the address of every request that has reached the server

private:
    Task<> CarryParcels() {
        for (;;) {
            co_await NextFrame{};
            Parcels sent = _parcels.TakeSent();
            for (const Parcel& parcel : sent) {
                if (parcel.kind == Parcel::Kind::Request) asked.push_back(parcel.url);
            }
            _port.Send(std::move(sent));
            _server.Turn();
            _parcels.Deliver(_port.TakeAnswers());
        }
    }

    ParcelNetwork _parcels;
    LocalServer& _server;
    LocalServer::Port _port;
};

}  // namespace quenrel
