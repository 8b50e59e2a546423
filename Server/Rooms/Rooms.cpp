#include "Server/Rooms/Rooms.h"

#include <fmt/format.h>

#include "Engine/Data/Json.h"
#include "Server/Common/RateLimit.h"
#include "Server/Rooms/Lobby.h"

namespace quenrel::server {

namespace {

constexpr size_t kLongestVersion = 64;
constexpr int kMostConnectionsOfAnAddress = 300;

struct No {
    const char *code, *message;
};
constexpr No kMissing{"missing", "Game does not exist"}, kFull{"full", "Game full"}, kClosed{"closed", "Game closed"},
    kTaken{"taken", "Room name already exists"}, kPassword{"password", "Wrong password"},
    kLimit{"limit", "Too many tries"}, kInvalid{"invalid", "Invalid request"};

struct Guest {
    IRoomsPeer& peer;
    std::string address;
    std::shared_ptr<Lobby> lobby;
    Room* room = nullptr;
    Actor actor = 0;

    void Refuse(const No& no) {
        peer.Send(fmt::format(R"({{"type":"refused","code":"{}","message":"{}"}})", no.code, no.message));
    }

    void Enter(Room& entered, const Knock& knock, UnixMillis now) {
        lobby->Unwatch(peer);
        room = &entered;
        actor = room->Enter(knock, peer);
        lobby->Changed(*room, now);
    }

    void Leave(UnixMillis now) {
        room->Leave(actor);
        lobby->Changed(*std::exchange(room, nullptr), now);
    }
};

}  // namespace

// Everybody who is connected: takes each frame to its room or lobby, and counts what is limited.
class Rooms::Hall {
public:
    explicit Hall(RoomsOptions options) : _options(std::move(options)) {}

    Admission Connect(const Origin& origin, IRoomsPeer& peer, UnixMillis now) {
        if (std::ranges::count(_options.regions, origin.region) == 0) return {.status = 404};
        if (origin.version.size() > kLongestVersion) return {.status = 400};
        if (!_connects.Admit(origin.address, now)) return {.status = 429};
        int& connected = _connected[origin.address];
        if (_options.limits && connected >= kMostConnectionsOfAnAddress) return {.status = 429};
        ++connected;

        std::shared_ptr<Lobby>& lobby = _lobbies[{origin.region, origin.version}];
        if (!lobby) lobby = std::make_shared<Lobby>();
        _guests.emplace(++_lastId, Guest{peer, origin.address, lobby});
        peer.Send(fmt::format(R"({{"type":"welcome","region":{},"timeMs":{}}})", ToJson(origin.region), now));
        return {.id = _lastId};
    }

    void Receive(ConnectionId id, std::string_view text, UnixMillis now) {
        Take(id, 1, now, [&](Guest& guest) {
            if (text.size() > kMaxFrameBytes) throw Offence{CloseCode::TooBig, "The frame is too large"};
            const std::optional<RawObject> frame = RawObject::Parse(text);
            if (!frame) throw Offence{CloseCode::BadFrame, "A frame is one JSON object"};
            Handle(guest, *frame, now);
        });
    }

    void CountOthers(ConnectionId id, int frames, UnixMillis now) {
        Take(id, frames, now, [](Guest&) {});
    }

    void Disconnect(ConnectionId id, UnixMillis now) {
        const auto gone = _guests.extract(id);
        if (!gone) return;
        Guest& guest = gone.mapped();
        if (guest.room) guest.Leave(now);
        guest.lobby->Unwatch(guest.peer);
        if (--_connected[guest.address] == 0) _connected.erase(guest.address);
    }

    void Tick(UnixMillis now) {
        for (const auto& [key, lobby] : _lobbies) lobby->Tick(now);
        std::erase_if(_lobbies, [](const auto& entry) {
            return entry.second.use_count() == 1 && !entry.second->HasRooms();  // no guest holds it
        });
    }

private:
    // Whoever sends too many, or offends by what is in them, is closed.
    void Take(ConnectionId id, int frames, UnixMillis now, auto handle) {
        const auto found = _guests.find(id);
        if (found == _guests.end()) return;
        Guest& guest = found->second;
        try {
            if (!_frames.Admit(std::to_string(id), now, frames)) {
                guest.Refuse(kLimit);
                throw Offence{CloseCode::Policy, "Too many frames"};
            }
            handle(guest);
        } catch (const Offence& offence) {
            IRoomsPeer& peer = guest.peer;
            Disconnect(id, now);
            peer.Close(offence.code, offence.reason);
        }
    }

    void Handle(Guest& guest, const RawObject& frame, UnixMillis now) {
        const RawJson type = frame["type"];
        Room* room = guest.room;
        if (type.Is("call")) {
            if (room) room->Call(guest.actor, frame);
        } else if (type.Is("player")) {
            if (room) room->ChangePlayer(guest.actor, frame);
        } else if (type.Is("room")) {
            if (!room) return;
            room->Change(guest.actor, frame);
            guest.lobby->Changed(*room, now);
        } else if (type.Is("leave")) {
            if (!room) return;
            guest.Leave(now);
            guest.peer.Send(R"({"type":"left"})");
        } else if (type.Is("ping")) {
            guest.peer.Send(fmt::format(R"({{"type":"pong","id":{}}})", frame["id"].Source()));
        } else if (type.Is("lobby")) {
            if (room) return;
            _lists.Admit(guest.address, now) ? guest.lobby->Watch(guest.peer, now)
                                             : guest.lobby->WatchSoon(guest.peer, now);
        } else if (type.Is("create")) {
            Create(guest, frame, now);
        } else if (type.Is("join")) {
            Join(guest, frame, now);
        } else {
            throw Offence{CloseCode::BadFrame, "No such type of frame"};
        }
    }

    void Create(Guest& guest, const RawObject& frame, UnixMillis now) {
        const std::optional<Knock> knock = Knock::Read(frame);
        std::optional<Room> room = knock ? Room::Read(*knock, frame) : std::nullopt;
        if (!room || guest.room) return guest.Refuse(kInvalid);
        if (!_creations.Admit(guest.address, now)) return guest.Refuse(kLimit);  // `taken` tells a name too
        const Room* present = guest.lobby->Find(knock->room);
        if (present && !present->IsEmpty()) return guest.Refuse(kTaken);
        guest.Enter(guest.lobby->Add(std::move(*room)), *knock, now);
    }

    void Join(Guest& guest, const RawObject& frame, UnixMillis now) {
        const std::optional<Knock> knock = Knock::Read(frame);
        if (!knock || guest.room) return guest.Refuse(kInvalid);
        // Once a limit is reached a right guess is refused like a wrong one, or the guessing could go on.
        const std::string door =
            fmt::format("{} {} {}", guest.address, fmt::ptr(guest.lobby.get()), ToLowerInvariant(knock->room));
        if (_misses.IsSpent(guest.address, now) || _wrongPasswords.IsSpent(door, now)) return guest.Refuse(kLimit);
        Room* room = guest.lobby->Find(knock->room);
        if (!room) {
            CountGuess(door, _misses, guest.address, now);
            return guest.Refuse(kMissing);
        }
        if (!room->HasPassword(knock->password)) {
            CountGuess(door + ' ' + knock->password, _wrongPasswords, door, now);
            return guest.Refuse(kPassword);
        }
        if (room->IsFull()) return guest.Refuse(kFull);
        if (!room->IsOpen()) return guest.Refuse(kClosed);
        if (!_entries.Admit(guest.address, now)) return guest.Refuse(kLimit);
        guest.Enter(*room, *knock, now);
    }

    // The same one again tells nothing new: a child taps until the friend has made the room.
    void CountGuess(const std::string& guess, RateLimit& limit, const std::string& key, UnixMillis now) {
        if (_newGuesses.Admit(guess, now)) limit.Admit(key, now);
    }

    const RoomsOptions _options;
    std::map<std::pair<std::string, std::string>, std::shared_ptr<Lobby>> _lobbies;  // by region and version
    std::unordered_map<ConnectionId, Guest> _guests;
    ConnectionId _lastId = 0;

    std::unordered_map<std::string, int> _connected;  // by address
    RateLimit _connects{600, kMinute, _options.limits};
    RateLimit _creations{120, kMinute, _options.limits};
    // With these two a few bytes ask for very many, and everybody waits while they are put together.
    RateLimit _lists{200, kMinute, _options.limits};
    RateLimit _entries{600, kMinute, _options.limits};
    RateLimit _misses{100, kMinute, _options.limits};
    RateLimit _wrongPasswords{10, kMinute, _options.limits};
    RateLimit _newGuesses{1, kMinute, _options.limits};
    RateLimit _frames{20'000, 20 * kSecond, _options.limits};  // a whole drawing may come as 5,000 at once
};

Rooms::Rooms(RoomsOptions options) : _hall(std::make_unique<Hall>(std::move(options))) {}
Rooms::~Rooms() = default;

Rooms::Admission Rooms::Connect(const Origin& origin, IRoomsPeer& peer, UnixMillis now) {
    return _hall->Connect(origin, peer, now);
}
void Rooms::Receive(ConnectionId id, std::string_view frame, UnixMillis now) { _hall->Receive(id, frame, now); }
void Rooms::CountOthers(ConnectionId id, int frames, UnixMillis now) { _hall->CountOthers(id, frames, now); }
void Rooms::Disconnect(ConnectionId id, UnixMillis now) { _hall->Disconnect(id, now); }
void Rooms::Tick(UnixMillis now) { _hall->Tick(now); }

}  // namespace quenrel::server
