// Rooms and their players, as this game last heard of them. Who is who is the server's word alone: a player may come
// back under another name and id, and always has another actor number. Their own number and seat stay.
#pragma once

#include <vector>

#include "Game/RealtimeMultiplayer/Networking/Client/RoomValues.h"

namespace quenrel {

struct RealtimePlayer {
    int ActorNumber = 0;  // of this stay: from 1 and never used twice in a room; 0 while away
    std::string NickName;
    Properties CustomProperties;
    int Number = 0;        // of the player, through all returns: their first actor number
    int Seat = 0;          // from 0; each has one part of the picture, whoever sits there
    bool IsGuest = false;  // it is somebody else's, who gets it back
};

struct RealtimeRoom {
    std::string Name;
    int MaxPlayers = 0;
    bool IsOpen = true;
    bool IsVisible = true;
    bool HasBegun = false;  // its match, which may be over by now
    Properties CustomProperties;
    std::map<int, RealtimePlayer> Players;  // who are here, by actor number, the local one among them
    std::map<int, RealtimePlayer> Away;     // who may come back, by their own number
    int MasterActor = 0;

    int PlayerCount() const { return static_cast<int>(Players.size()); }
    const RealtimePlayer* FindPlayer(int actorNumber) const {
        const auto found = Players.find(actorNumber);
        return found == Players.end() ? nullptr : &found->second;
    }
    // By their own number, here or away. None for who was forgotten, and has no part in the picture any more.
    const RealtimePlayer* FindMember(int number) const;
    std::map<int, int> SeatsByOwner() const;  // by their own number, here or away

    bool IsTooLarge() const;  // several times what a server lets its members put there

    // As the server does it: who sits down is no longer away, and takes the seat from who was there. Only a seat's
    // owner outlasts a guest.
    void SitDown(const RealtimePlayer& player);
    void GetUp(const RealtimePlayer& player);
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
