#include "Server/Rooms/Rooms.h"

#include <fmt/format.h>

#include "Engine/Data/Json.h"
#include "Server/Common/RateLimit.h"
#include "Server/Rooms/Lobby.h"

namespace quenrel::server {

namespace {

constexpr size_t kLongestVersion = 64;
constexpr int kSchool = 300;                              // children behind one address, who may all come at once
constexpr int kMostConnectionsOfAnAddress = 3 * kSchool;  // old lines hang a while when all have broken

struct No {
    const char *code, *message;
};
constexpr No kMissing{"missing", "Game does not exist"}, kFull{"full", "Game full"}, kClosed{"closed", "Game closed"},
    kTaken{"taken", "Room name already exists"}, kPassword{"password", "Wrong password"},
    kLimit{"limit", "Too many tries"}, kInvalid{"invalid", "Invalid request"};

struct Visitor {
    Rooms::ConnectionId id;
    IRoomsPeer& peer;
    std::string address;
    std::shared_ptr<Lobby> lobby;
    std::string counted = std::to_string(id);  // by what its frames are: a player's returns are no new start
    Room* room = nullptr;
    Actor actor = 0;

    void Refuse(const No& no) {
        peer.Send(fmt::format(R"({{"type":"refused","code":"{}","message":"{}"}})", no.code, no.message));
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
        ++_lastId;
        _visitors.emplace(_lastId, Visitor{_lastId, peer, origin.address, lobby});
        peer.Send(fmt::format(R"({{"type":"welcome","region":{},"timeMs":{}}})", ToJson(origin.region), now));
        return {.id = _lastId};
    }

    void Receive(ConnectionId id, std::string_view text, UnixMillis now) {
        const auto count = static_cast<int>(1 + text.size() / 1024);  // or a flood of large ones would drown the others
        Take(id, count, now, [&](Visitor& visitor) {
            if (text.size() > kMaxFrameBytes) throw Offence{CloseCode::TooBig, "The frame is too large"};
            const std::optional<RawObject> frame = RawObject::Parse(text);
            if (!frame) throw Offence{CloseCode::BadFrame, "A frame is one JSON object"};
            Handle(visitor, *frame, now);
        });
    }

    void CountOthers(ConnectionId id, int frames, UnixMillis now) {
        Take(id, frames, now, [](Visitor&) {});
    }

    void Disconnect(ConnectionId id, UnixMillis now) {
        const auto gone = _visitors.extract(id);
        if (!gone) return;
        Visitor& visitor = gone.mapped();
        if (visitor.room) visitor.Leave(now);
        visitor.lobby->Unwatch(visitor.peer);
        if (--_connected[visitor.address] == 0) _connected.erase(visitor.address);
    }

    void Tick(UnixMillis now) {
        for (const auto& [key, lobby] : _lobbies) lobby->Tick(now);
        std::erase_if(_lobbies, [](const auto& entry) {
            return entry.second.use_count() == 1 && !entry.second->HasRooms();  // no visitor holds it
        });
    }

private:
    // Whoever sends too many, or offends by what is in them, is closed.
    void Take(ConnectionId id, int frames, UnixMillis now, auto handle) {
        const auto found = _visitors.find(id);
        if (found == _visitors.end()) return;
        Visitor& visitor = found->second;
        try {
            if (!_frames.Admit(visitor.counted, now, frames)) {
                visitor.Refuse(kLimit);
                throw Offence{CloseCode::Policy, "Too many frames"};
            }
            handle(visitor);
        } catch (const Offence& offence) {
            Close(id, offence, now);
        }
    }

    void Close(ConnectionId id, const Offence& why, UnixMillis now) {
        IRoomsPeer& peer = _visitors.at(id).peer;
        Disconnect(id, now);
        peer.Close(why.code, why.reason);
    }

    void Handle(Visitor& visitor, const RawObject& frame, UnixMillis now) {
        const RawJson type = frame["type"];
        Room* room = visitor.room;
        if (type.Is("call")) {
            if (room) room->Call(visitor.actor, frame);
        } else if (type.Is("player")) {
            if (room) room->ChangePlayer(visitor.actor, frame);
        } else if (type.Is("room")) {
            if (!room) return;
            room->Change(visitor.actor, frame);
            visitor.lobby->Changed(*room, now);
        } else if (type.Is("leave")) {
            if (!room) return;
            visitor.Leave(now);
            visitor.peer.Send(R"({"type":"left"})");
        } else if (type.Is("ping")) {
            visitor.peer.Send(fmt::format(R"({{"type":"pong","id":{}}})", frame["id"].Source()));
        } else if (type.Is("lobby")) {
            if (room) return;
            _lists.Admit(visitor.address, now) ? visitor.lobby->Watch(visitor.peer, now)
                                               : visitor.lobby->WatchSoon(visitor.peer, now);
        } else if (type.Is("create")) {
            Create(visitor, frame, now);
        } else if (type.Is("join")) {
            Join(visitor, frame, now);
        } else {
            throw Offence{CloseCode::BadFrame, "No such type of frame"};
        }
    }

    void Create(Visitor& visitor, const RawObject& frame, UnixMillis now) {
        const std::optional<Knock> knock = Knock::Read(frame);
        std::optional<Room> room = knock ? Room::Read(*knock, frame) : std::nullopt;
        if (!room || visitor.room) return visitor.Refuse(kInvalid);
        if (!_creations.Admit(visitor.address, now)) return visitor.Refuse(kLimit);  // `taken` tells a name too
        const Room* present = visitor.lobby->Find(knock->room);
        if (present && !present->IsEmpty()) return visitor.Refuse(kTaken);
        Enter(visitor, visitor.lobby->Add(std::move(*room)), *knock, now);
    }

    void Join(Visitor& visitor, const RawObject& frame, UnixMillis now) {
        const std::optional<Knock> knock = Knock::Read(frame);
        if (!knock || visitor.room) return visitor.Refuse(kInvalid);
        Room* room = visitor.lobby->Find(knock->room);
        // Nobody's guesses, no crowd in the room and no rush at its door keep out who belongs to it.
        const bool isBack = room && room->Knows(knock->ticket);
        if (const No* no = isBack ? nullptr : WhyNot(visitor, room, *knock, now)) return visitor.Refuse(*no);
        if (!_entries.Admit(isBack ? knock->ticket : DoorOf(visitor, *knock), now)) return visitor.Refuse(kLimit);
        Enter(visitor, *room, *knock, now);
    }

    static std::string DoorOf(const Visitor& visitor, const Knock& knock) {
        return fmt::format("{} {} {}", visitor.address, fmt::ptr(visitor.lobby.get()), ToLowerInvariant(knock.room));
    }

    const No* WhyNot(const Visitor& visitor, const Room* room, const Knock& knock, UnixMillis now) {
        // Once a limit is reached a right guess is refused like a wrong one, or the guessing could go on.
        const std::string door = DoorOf(visitor, knock);
        if (_misses.IsSpent(visitor.address, now) || _wrongPasswords.IsSpent(door, now)) return &kLimit;
        if (!room || !(knock.ticket.empty() || room->HasIssued(knock.ticket))) {
            CountGuess(door + ' ' + knock.ticket, _misses, visitor.address, now);
            return &kMissing;
        }
        if (!room->HasPassword(knock.password)) {
            CountGuess(door + ' ' + knock.password, _wrongPasswords, door, now);
            return &kPassword;
        }
        if (room->IsFull()) return &kFull;
        return room->IsOpenTo(knock) ? nullptr : &kClosed;
    }

    void Enter(Visitor& visitor, Room& room, const Knock& knock, UnixMillis now) {
        visitor.lobby->Unwatch(visitor.peer);
        const auto [actor, ticket, displaced] = room.Enter(knock, visitor.id, visitor.peer);
        visitor.room = &room;
        visitor.actor = actor;
        visitor.counted = ticket;
        visitor.lobby->Changed(room, now);
        if (!displaced) return;
        _visitors.at(*displaced).room = nullptr;
        Close(*displaced, {CloseCode::Normal, "The seat's owner is back"}, now);
    }

    // The same one again tells nothing new: a child taps until the friend has made the room. A guess may be long, so
    // only its hash is kept.
    void CountGuess(const std::string& guess, RateLimit& limit, const std::string& key, UnixMillis now) {
        const size_t hash = std::hash<std::string>()(guess);
        if (_newGuesses.Admit(fmt::format("{} {}", fmt::ptr(&limit), hash), now)) limit.Admit(key, now);
    }

    const RoomsOptions _options;
    std::map<std::pair<std::string, std::string>, std::shared_ptr<Lobby>> _lobbies;  // by region and version
    std::unordered_map<ConnectionId, Visitor> _visitors;
    ConnectionId _lastId = 0;

    std::unordered_map<std::string, int> _connected;  // by address
    // By address, so they have to suit a school: all make a room, mistype a name, and come back from a broken line.
    RateLimit _connects{10 * kSchool, kMinute, _options.limits};
    RateLimit _creations{2 * kSchool, kMinute, _options.limits};
    // A name may be guessed, since the password guards the room. Four digits of one last an address for hours.
    RateLimit _misses{3 * kSchool, kMinute, _options.limits};
    RateLimit _wrongPasswords{10, kMinute, _options.limits};  // of one room
    RateLimit _newGuesses{1, kMinute, _options.limits};
    // With these two a few bytes ask for very many, and everybody waits while they are put together.
    RateLimit _lists{200, kMinute, _options.limits};           // past it the list comes a second later
    RateLimit _entries{20, kMinute, _options.limits};          // of one player, or from one address into one room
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
