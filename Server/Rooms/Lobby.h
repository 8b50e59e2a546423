// The rooms of one region and version, and the players who watch their list.
#pragma once

#include <map>

#include "Engine/Base/Text.h"
#include "Server/Rooms/Room.h"

namespace quenrel::server {

class Lobby {
public:
    Room* Find(const std::string& name);
    Room& Add(Room room);  // in place of an empty one of that name
    // To be said whenever somebody has entered, left or changed a room.
    void Changed(const Room& room, UnixMillis now);
    bool HasRooms() const { return !_rooms.empty(); }

    void Watch(IRoomsPeer& peer, UnixMillis now);      // sends the list at once
    void WatchSoon(IRoomsPeer& peer, UnixMillis now);  // within a second
    void Unwatch(IRoomsPeer& peer) { _watchers.erase(&peer); }

    void Tick(UnixMillis now);

private:
    struct Watcher {
        uint64_t edition = 0;  // of the list it has; they start at 1
        UnixMillis told = 0;
    };

    struct IgnoringCase {
        bool operator()(const std::string& a, const std::string& b) const {
            return ToLowerInvariant(a) < ToLowerInvariant(b);
        }
    };

    void RenewList();

    std::map<std::string, Room, IgnoringCase> _rooms;
    std::map<std::string, UnixMillis, IgnoringCase> _emptySince;
    std::map<IRoomsPeer*, Watcher> _watchers;
    IRoomsPeer* _lastTold = nullptr;  // may be gone
    std::string _list;                // one frame for all watchers
    uint64_t _edition = 0;
    bool _listIsStale = true;
};

}  // namespace quenrel::server
