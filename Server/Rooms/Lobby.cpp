/*
 * Keeps the rooms by name and sends their list to those who watch. Changed only marks the list as
 * stale, and RenewList builds it anew when somebody is to get it. Each new text has its own
 * edition, by which Tick sees who lacks it. Tick also removes rooms that have stood empty too
 * long.
 */
#include "Server/Rooms/Lobby.h"

#include <fmt/format.h>

#include "Server/Common/RateLimit.h"

namespace quenrel::server {

namespace {
constexpr size_t kMostListed = 200;
constexpr size_t kMostToldATick = 512 * 1024;  // bytes; all rooms wait meanwhile
constexpr UnixMillis kEmptyRoomWaits = 90 * kSecond;
}  // namespace

Room* Lobby::Find(const std::string& name) {
    const auto found = _rooms.find(name);
    return found == _rooms.end() ? nullptr : &found->second;
}

Room& Lobby::Add(Room room) {
    // Copied first, because the room is moved from in the next line.
    std::string name = room.Name();
    return _rooms.insert_or_assign(std::move(name), std::move(room)).first->second;
}

void Lobby::Changed(const Room& room, UnixMillis now) {
    _listIsStale = true;
    if (room.IsEmpty()) {
        _emptySince[room.Name()] = now;
    } else {
        _emptySince.erase(room.Name());
    }
}

void Lobby::Watch(IRoomsPeer& peer, UnixMillis now) {
    RenewList();
    _watchers[&peer] = {_edition, now};
    peer.Send(_list);
}

void Lobby::WatchSoon(IRoomsPeer& peer, UnixMillis now) {
    // No list has edition 0, so the next one due is sent even if nothing changed. A watcher
    // already there keeps its time and doesn't wait longer.
    _watchers.try_emplace(&peer, Watcher{.told = now}).first->second.edition = 0;
}

void Lobby::Tick(UnixMillis now) {
    _listIsStale |= 0 < std::erase_if(_emptySince, [&](const auto& entry) {
                        return now - entry.second >= kEmptyRoomWaits && _rooms.erase(entry.first);
                    });
    // They take turns: where the list is long and many watch, some hear of a change later.
    auto next = _watchers.upper_bound(_lastTold);
    size_t told = 0;
    // Goes round once at most. The limit is checked before each send, so lists of 100 KiB go to
    // six watchers, not five.
    for (size_t left = _watchers.size(); left > 0 && told < kMostToldATick; --left, ++next) {
        if (next == _watchers.end()) next = _watchers.begin();
        const auto& [peer, watcher] = *next;
        // With abs, a clock that was set back doesn't silence anybody for long.
        if (std::abs(now - watcher.told) < kSecond) continue;
        RenewList();
        if (watcher.edition == _edition) continue;
        // Its entry exists already, so writing to it leaves `next` valid.
        Watch(*peer, now);
        told += _list.size();
        _lastTold = peer;
    }
}

void Lobby::RenewList() {
    if (!std::exchange(_listIsStale, false)) return;
    // Where not all fit, those in which somebody waits for players must not be crowded out.
    std::vector<std::string> entries;
    for (const bool inviting : {true, false}) {
        for (const auto& [name, room] : _rooms) {
            if (entries.size() == kMostListed) break;
            if (room.IsListed() && inviting == (room.IsOpen() && !room.IsFull() && !room.IsEmpty()))
                entries.push_back(room.LobbyEntry());
        }
    }
    std::string list = fmt::format(R"({{"type":"rooms","rooms":[{}]}})", fmt::join(entries, ","));
    // Changes that don't show in the list, as in a hidden room, are not worth a send.
    if (list == _list) return;
    _list = std::move(list);
    ++_edition;
}

}  // namespace quenrel::server
