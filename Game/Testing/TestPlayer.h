// For tests with several players on one loop: one player's way to the server.
//
//   TestServer server;
//   TestPlayer mia(server), tom(server);
//   tom.network.state = NetworkState::Silent;
#pragma once

#include "Game/Social/Cloud/CloudStorage.h"
#include "Game/Social/Cloud/FirebaseFunctionsCallable.h"
#include "Game/Social/Cloud/GameServer.h"
#include "Game/Testing/TestNetwork.h"

namespace quenrel {

// The services of the game that stand directly on the network.
struct CloudServices {
    CloudServices(INetwork& network, IServerAddress& address, const Path& folder)
        : connection(&network, &address), auth(&connection, &address, folder), server(&address, &connection, &auth) {}

    ServerConnection connection;
    FirebaseAnonymousAuthService auth;
    GameServer server;
    FirebaseFunctionsCallable callable{&server, &auth};
    CloudStorage storage{&server};
};

struct TestDevice {
    explicit TestDevice(LocalServer& server) : network(server) {}

    TemporaryFolder folder;
    TestNetwork network;
    FixedServerAddress address{"http://quenrel.test"};
};

struct TestPlayer : TestDevice, CloudServices {
    explicit TestPlayer(LocalServer& server) : TestDevice(server), CloudServices(network, address, folder) {}
};

}  // namespace quenrel
