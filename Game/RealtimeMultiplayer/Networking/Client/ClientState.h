#pragma once

namespace quenrel {

// In the order of a visit.
enum class ClientState {
    Initial,
    ConnectingToNameServer,  // asking for the regions and, unless one is fixed, pinging them
    ConnectingToMaster,
    ConnectedToMaster,
    JoiningLobby,
    JoinedLobby,
    Joining,
    Joined,
    Leaving,
    Disconnecting,
    Disconnected,
};

// The player is shown these names.
enum class DisconnectCause {
    None,
    ConnectFailed,
    ServerTimeout,   // the server said nothing for too long
    ConnectionLost,  // it broke off without a word
    ByServer,
    ByClient,
    InvalidRegion,
    InvalidAuthentication,
};

}  // namespace quenrel
