/*
 * Checks what is asked of one room, changes its state and tells its members. A Knock and the new
 * room are read before anybody is seated; then Enter seats a player, Leave moves one to _away, and
 * Change, ChangePlayer and Call treat what members say. Those three check their whole frame before
 * they change or send anything, so a throw leaves the room as it was. A seat is free, under a
 * member, or held back for a player who finished and left. _members stays in order of actor, and
 * its front is the master.
 */
#include "Server/Rooms/Room.h"

#include <fmt/compile.h>

#include <numeric>

#include "Engine/Base/Random.h"
#include "Engine/Data/Json.h"
#include "Server/Common/PlayerName.h"

namespace quenrel::server {

namespace {

// Both count bytes, not letters: a name of 33 times ä has 66 and is refused. The second bounds the
// props that LobbyEntry repeats.
constexpr size_t kLongestRoomName = 64, kMostListedBytes = 1024;
constexpr Offence kMistyped{CloseCode::BadFrame, "A key is missing or mistyped"};
constexpr Offence kOvergrown{CloseCode::TooBig, "Too many or too large props"};

// A missing key and a null both give the default, while a value of another type gives none, so
// callers can still refuse it.
std::optional<std::string> TextOrEmpty(RawJson value) { return value.IsNull() ? "" : value.Text(); }
std::optional<bool> BoolOr(RawJson value, bool otherwise) { return value.IsNull() ? otherwise : value.Bool(); }

}  // namespace

std::optional<Knock> Knock::Read(const RawObject& frame) {
    const auto room = frame["name"].Text(), password = TextOrEmpty(frame["password"]),
               ticket = TextOrEmpty(frame["ticket"]);
    // A missing player reads as null, which is no object, so it is refused here too.
    const auto player = RawObject::Parse(frame["player"].Source());
    if (!room || room->empty() || room->size() > kLongestRoomName || !password || !ticket || !player)
        return std::nullopt;
    const auto name = TextOrEmpty((*player)["name"]);
    const auto props = Props().With((*player)["props"]), unless = Props().With(frame["unless"]);
    if (!name || !IsPlayerName(*name) || !props || !unless) return std::nullopt;
    return Knock{*room, *password, *ticket, *name, *props, *unless};
}

Room::Room() : _id(NewGuid()) {}

std::optional<Room> Room::Read(const Knock& knock, const RawObject& frame) {
    const auto open = BoolOr(frame["open"], true), visible = BoolOr(frame["visible"], true);
    // Missing or mistyped becomes 0, which fails the test for at least 2.
    const int64_t maxPlayers = frame["maxPlayers"].Integer().value_or(0);
    const RawJson listed = frame["lobbyProps"];
    if (!open || !visible || maxPlayers < 2 || maxPlayers > 4 || !(listed.IsList() || listed.IsNull()))
        return std::nullopt;

    Room room;
    room._name = knock.room;
    room._password = knock.password;
    room._maxPlayers = maxPlayers;
    room._freeSeats.resize(static_cast<size_t>(maxPlayers));
    // Seats 0 to maxPlayers - 1, lowest first, so whoever enters first sits in seat 0.
    std::iota(room._freeSeats.begin(), room._freeSeats.end(), 0);
    room._open = *open;
    // Change may set _visible later, but IsListed needs both: a room made hidden stays out of the
    // list.
    room._visible = room._createdVisible = *visible;
    for (const RawJson name : listed.Items()) {
        if (!name.IsText() || room._lobbyProps.size() == Props::kMost) return std::nullopt;
        room._lobbyProps.push_back(*name.Text());
    }
    // Has to follow the names, because TakeProps measures the props that _lobbyProps picks out.
    if (!room.TakeProps(frame["props"])) return std::nullopt;
    return room;
}

// Merges into a new value and stores it only when the bounds hold, so false means that _props are
// as before.
bool Room::TakeProps(RawJson changes) {
    std::optional<Props> merged = _props.With(changes);
    if (!merged || merged->Only(_lobbyProps).Json().size() > kMostListedBytes) return false;
    _props = std::move(*merged);
    return true;
}

std::string Room::LobbyEntry() const {
    return fmt::format(R"({{"name":{},"playerCount":{},"maxPlayers":{},"props":{}}})", ToJson(_name), _members.size(),
                       _maxPlayers, _props.Only(_lobbyProps).Json());
}

// Leaves the ticket out: whoever has it can take the seat, so it goes to its own player alone, in
// `joined`.
std::string Room::Player::Json() const {
    return fmt::format(R"({{"actor":{},"player":{},"seat":{},"guest":{},"name":{},"props":{}}})", actor, number, seat,
                       isGuest, ToJson(name), props.Json());
}

std::string Room::ListOf(const std::vector<Player>& players) {
    std::vector<std::string> list;
    for (const Player& player : players) list.push_back(player.Json());
    return fmt::format("[{}]", fmt::join(list, ","));
}

// --- who sits where --------------------------------------------------------------------------------------------------

const Room::Player* Room::FindPlayer(const std::string& ticket) const {
    for (const auto* players : {&_members, &_away}) {
        const auto found = std::ranges::find(*players, ticket, &Player::ticket);
        if (found != players->end()) return &*found;
    }
    return nullptr;
}

// A known ticket gives a copy of the stored player, with number, seat and hasFinished. Otherwise
// the number is the actor that Enter gives next, and a seat must be free, or front() has nothing
// to return.
Room::Player Room::Admit(const std::string& ticket) const {
    if (const Player* known = FindPlayer(ticket)) return *known;
    const int64_t seat = _freeSeats.front();
    const auto isOwner = [seat](const Player& player) { return player.seat == seat && !player.isGuest; };
    return {_lastActor + 1, seat, _id + NewGuid(), _hasBegun && std::ranges::any_of(_away, isOwner)};
}

Room::Entry Room::Enter(const Knock& knock, Rooms::ConnectionId connection, IRoomsPeer& peer) {
    Player player = Admit(knock.ticket);
    player.actor = ++_lastActor;
    player.connection = connection;
    player.peer = &peer;
    player.name = knock.playerName;
    player.props = knock.playerProps;

    // Whoever still sits there is the same player on an older connection, or a guest whose owner
    // returns. A copy is taken because erase invalidates the iterator; actor 0 means that nobody
    // was displaced.
    const auto sitter = std::ranges::find(_members, player.seat, &Player::seat);
    const Player displaced = sitter == _members.end() ? Player{} : *sitter;
    if (displaced.actor) _members.erase(sitter);
    std::erase_if(_away, [&](const Player& other) {  // only a seat's owner outlasts a guest
        return other.seat == player.seat && (other.isGuest || !player.isGuest);
    });
    // Finds nothing when the seat was not given back, as after a displacement or when a finished
    // player returns.
    std::erase(_freeSeats, player.seat);

    // The newcomer is added only after both messages, and learns of itself from `joined`. If the
    // displaced one was alone, the room is empty for a moment and TellGone stays silent, as there
    // is no master to name.
    TellAll(fmt::format(R"({{"type":"entered","player":{}}})", player.Json()));
    if (displaced.actor) TellGone(displaced.actor);
    // The highest actor goes to the back, so a master who returns does not get the role back while
    // others are here.
    _members.push_back(player);
    peer.Send(fmt::format(R"({{"type":"joined","actor":{},"master":{},"ticket":{},)"
                          R"("room":{{"name":{},"maxPlayers":{},"open":{},"visible":{},"begun":{},"props":{}}},)"
                          R"("players":{},"away":{}}})",
                          player.actor, Master(), ToJson(player.ticket), ToJson(_name), _maxPlayers, _open, _visible,
                          _hasBegun, _props.Json(), ListOf(_members), ListOf(_away)));
    return {player.actor, player.ticket, displaced.actor ? std::optional(displaced.connection) : std::nullopt};
}

void Room::Leave(Actor actor) {
    const auto leaving = std::ranges::find(_members, actor, &Player::actor);
    // A finished player's seat stays taken, and only the ticket leads back to it.
    if (!leaving->hasFinished) _freeSeats.push_back(leaving->seat);
    leaving->actor = 0;
    _away.push_back(std::move(*leaving));
    _members.erase(leaving);
    TellGone(actor);
}

void Room::TellGone(Actor actor) const {
    if (!IsEmpty()) TellAll(fmt::format(R"({{"type":"gone","actor":{},"master":{}}})", actor, Master()));
}

// --- what members say ------------------------------------------------------------------------------------------------

void Room::Change(Actor from, const RawObject& frame) {
    const RawJson props = frame["props"];
    const auto open = BoolOr(frame["open"], _open), visible = BoolOr(frame["visible"], _visible),
               begun = BoolOr(frame["begun"], _hasBegun);
    if (!open || !visible || !begun || !(props.IsObject() || props.IsNull())) throw kMistyped;
    // Comes last of the checks, since on success it has already stored the props.
    if (!TakeProps(props)) throw kOvergrown;
    _open |= *open;  // or a member could shut out who has lost the connection
    _visible = *visible;
    std::vector<const char*> heard = {"props", "open", "visible"};
    if (from == Master()) {  // or a stranger in the lobby could make a guest of the next friend to come
        heard.push_back("begun");
        if (*begun && !std::exchange(_hasBegun, true)) _away.clear();  // from here on a seat is its player's
    }

    std::string told = fmt::format(R"({{"type":"room","from":{})", from);
    for (const char* key : heard) {
        // The types were checked above, so the source can go out as it came. Other keys, such as a
        // `from` of the sender's own, are dropped.
        if (!frame[key].IsNull()) told += fmt::format(R"(,"{}":{})", key, frame[key].Source());
    }
    TellAll(told + "}");
}

void Room::ChangePlayer(Actor from, const RawObject& frame) {
    const RawJson changes = frame["props"];
    const auto finished = BoolOr(frame["finished"], false);
    if (!changes.IsObject() || !finished) throw kMistyped;
    Player& player = *std::ranges::find(_members, from, &Player::actor);
    std::optional<Props> merged = player.props.With(changes);
    if (!merged) throw kOvergrown;
    player.props = std::move(*merged);
    player.hasFinished |= *finished && _hasBegun;  // a lobby has nothing to finish, and needs its seats
    TellAll(fmt::format(R"({{"type":"player","actor":{},"props":{}}})", from, changes.Source()));
}

void Room::Call(Actor from, const RawObject& frame) {
    const RawJson to = frame["to"], method = frame["method"], args = frame["args"];
    // A number that no member has is no offence and reaches nobody. The master calling "master"
    // hears itself.
    const std::optional<Actor> one = to.Is("master") ? Master() : to.Integer();
    if (!(one || to.Is("others")) || !method.IsText() || !args.IsList()) throw kMistyped;

    fmt::memory_buffer call;
    fmt::format_to(fmt::appender(call), FMT_COMPILE(R"({{"type":"call","from":{},"method":{},"args":{}}})"), from,
                   method.Source(), args.Source());
    for (const Player& member : _members) {
        if (one ? member.actor == *one : member.actor != from) member.peer->Send({call.data(), call.size()});
    }
}

void Room::TellAll(std::string_view frame) const {
    for (const Player& member : _members) member.peer->Send(frame);
}

}  // namespace quenrel::server
