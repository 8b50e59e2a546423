// Rooms and their players, as this game last heard of them.
#pragma once

#include <vector>

#include "Game/RealtimeMultiplayer/Networking/Client/RoomValues.h"

namespace quenrel {

struct RealtimePlayer {
    int ActorNumber = 0;  // from 1 and never used twice in a room; 0 outside a room
    std::string NickName;
    Properties CustomProperties;
};

struct RealtimeRoom {
    std::string Name;
    int MaxPlayers = 0;
    bool IsOpen = true;
    bool IsVisible = true;
    Properties CustomProperties;
    std::map<int, RealtimePlayer> Players;  // by actor number, the local one among them
    int MasterActor = 0;

    int PlayerCount() const { return static_cast<int>(Players.size()); }
    const RealtimePlayer* FindPlayer(int actorNumber) const {
        const auto found = Players.find(actorNumber);
        return found == Players.end() ? nullptr : &found->second;
    }
};

struct RoomOptions {
    std::string Password;  // the server lets in nobody without it
    int MaxPlayers = 2;
    bool IsVisible = false;
    Properties CustomProperties;
    std::vector<std::string> LobbyProperties;  // the keys that the lobby shows
};

// A visible room, seen from the lobby.
struct LobbyRoom {
    std::string Name;
    int PlayerCount = 0;
    int MaxPlayers = 0;
    Properties CustomProperties;
};

// Why a room was not created or joined. All but the first are the server's word.
enum class RoomRefusal : int16_t { NoAnswer = -1, Invalid = 1, Missing, Full, Closed, Taken, Password, Limit };

struct RoomCall {
    std::string Method;
    std::vector<RoomValue> Arguments;
    const RealtimePlayer* Sender = nullptr;  // on the server's word; never none in a call that the client hands over
};

}  // namespace quenrel
