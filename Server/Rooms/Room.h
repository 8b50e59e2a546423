// One room: who is in it, its props, and who hears what. It knows no other room.
#pragma once

#include <deque>

#include "Server/Rooms/Props.h"
#include "Server/Rooms/Rooms.h"

namespace quenrel::server {

using Actor = int64_t;

// What `create` and `join` have in common.
struct Knock {
    static std::optional<Knock> Read(const RawObject& frame);  // none when it is mistyped or past a bound

    std::string room, password;
    std::string ticket;  // of who comes back
    std::string playerName;
    Props playerProps;
    Props unless;  // the room has any of these
};

// Thrown for a frame that ends its sender's connection. Nothing has changed by then.
struct Offence {
    CloseCode code;
    const char* reason;
};

class Room {
public:
    // The room that a `create` asks for, still empty; none when it is mistyped or past a bound.
    static std::optional<Room> Read(const Knock& knock, const RawObject& frame);

    const std::string& Name() const { return _name; }
    bool HasPassword(const std::string& password) const { return password == _password; }
    bool HasIssued(const std::string& ticket) const { return ticket.starts_with(_id); }
    bool Knows(const std::string& ticket) const { return FindPlayer(ticket); }
    bool IsEmpty() const { return _members.empty(); }
    bool IsFull() const { return _freeSeats.empty(); }
    bool IsOpen() const { return _open; }
    bool IsOpenTo(const Knock& knock) const { return _open && !_props.HasAnyOf(knock.unless); }
    bool IsListed() const { return _visible && _createdVisible; }
    std::string LobbyEntry() const;

    struct Entry {
        Actor actor;
        std::string ticket;
        // Has to be closed: the player's own that still hung, or that of a guest in the seat.
        std::optional<Rooms::ConnectionId> displaced;
    };
    // By a ticket that it knows, or else into a free seat.
    Entry Enter(const Knock& knock, Rooms::ConnectionId connection, IRoomsPeer& peer);
    void Leave(Actor actor);

    // A member's frames `room`, `player` and `call`. They throw Offence.
    void Change(Actor from, const RawObject& frame);
    void ChangePlayer(Actor from, const RawObject& frame);
    void Call(Actor from, const RawObject& frame);

private:
    struct Player {
        Actor number;  // the first actor: stays through all returns
        int64_t seat;
        std::string ticket;
        bool isGuest = false;  // in a seat whose owner is away
        bool hasFinished = false;
        Actor actor = 0;
        Rooms::ConnectionId connection = 0;
        IRoomsPeer* peer = nullptr;
        std::string name = {};
        Props props = {};

        std::string Json() const;
    };
    static std::string ListOf(const std::vector<Player>& players);

    Room();
    bool TakeProps(RawJson changes);
    const Player* FindPlayer(const std::string& ticket) const;
    Player Admit(const std::string& ticket) const;
    Actor Master() const { return _members.front().actor; }
    void TellAll(std::string_view frame) const;
    void TellGone(Actor actor) const;

    std::string _id;  // begins all its tickets, and no other room's
    std::string _name, _password;
    int64_t _maxPlayers = 0;
    bool _open = true, _visible = true, _createdVisible = true, _hasBegun = false;
    Props _props;
    std::vector<std::string> _lobbyProps;
    std::vector<Player> _members;    // who are here, by actor
    std::vector<Player> _away;       // and may come back: for each seat its owner, and the latest guest
    std::deque<int64_t> _freeSeats;  // the one left longest ago first
    Actor _lastActor = 0;
};

}  // namespace quenrel::server
