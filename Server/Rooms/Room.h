// One room: who is in it, its props, and who hears what. It knows no other room.
#pragma once

#include "Server/Rooms/Props.h"
#include "Server/Rooms/Rooms.h"

namespace quenrel::server {

using Actor = int64_t;

// What `create` and `join` have in common.
struct Knock {
    static std::optional<Knock> Read(const RawObject& frame);  // none when it is mistyped or past a bound

    std::string room, password;
    std::string playerName;
    Props playerProps;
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
    bool IsEmpty() const { return _members.empty(); }
    bool IsFull() const { return std::ssize(_members) >= _maxPlayers; }
    bool IsOpen() const { return _open; }
    bool IsListed() const { return _visible && _createdVisible; }
    std::string LobbyEntry() const;

    Actor Enter(const Knock& knock, IRoomsPeer& peer);
    void Leave(Actor actor);

    // A member's frames `room`, `player` and `call`. They throw Offence.
    void Change(Actor from, const RawObject& frame);
    void ChangePlayer(Actor from, const RawObject& frame);
    void Call(Actor from, const RawObject& frame);

private:
    struct Member {
        Actor actor;
        IRoomsPeer* peer;
        std::string name;
        Props props;

        std::string Json() const;
    };

    Room() = default;
    bool TakeProps(RawJson changes);
    Actor Master() const { return _members.front().actor; }
    void TellAll(std::string_view frame) const;

    std::string _name, _password;
    int64_t _maxPlayers = 0;
    bool _open = true, _visible = true, _createdVisible = true;
    Props _props;
    std::vector<std::string> _lobbyProps;
    std::vector<Member> _members;  // by actor
    Actor _lastActor = 0;
};

}  // namespace quenrel::server
