// The rooms, for all loops. Under their lock frames are only put in order on the wires, which takes under a
// microsecond; the writing, which takes ten times as long, is left to each caller.
#pragma once

#include <algorithm>

#include "Server/Rooms/Rooms.h"
#include "Server/Sockets/Loop.h"

namespace quenrel::server {

class SharedRooms {
public:
    explicit SharedRooms(RoomsOptions options) : _regions(options.regions), _rooms(std::move(options)) {}

    bool Serves(const std::string& region) const { return std::ranges::count(_regions, region) > 0; }

    auto Use(OwedFlushes& owed, auto work) {
        const std::lock_guard lock(_mutex);
        _owed = &owed;
        return work(_rooms);
    }

    // Only within Use.
    void Queue(const std::shared_ptr<Wire>& wire, std::string_view head, std::string_view body) {
        if (wire->Queue(head, body)) _owed->push_back(wire);
    }

private:
    const std::vector<std::string> _regions;
    std::mutex _mutex;
    Rooms _rooms;
    OwedFlushes* _owed = nullptr;
};

}  // namespace quenrel::server
