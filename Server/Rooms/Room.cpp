#include "Server/Rooms/Room.h"

#include <fmt/compile.h>

#include "Engine/Data/Json.h"
#include "Server/Common/PlayerName.h"

namespace quenrel::server {

namespace {

constexpr size_t kLongestRoomName = 64, kMostListedBytes = 1024;
constexpr Offence kMistyped{CloseCode::BadFrame, "A key is missing or mistyped"};
constexpr Offence kOvergrown{CloseCode::TooBig, "Too many or too large props"};

std::optional<std::string> TextOrEmpty(RawJson value) { return value.IsNull() ? "" : value.Text(); }
std::optional<bool> BoolOr(RawJson value, bool otherwise) { return value.IsNull() ? otherwise : value.Bool(); }

}  // namespace

std::optional<Knock> Knock::Read(const RawObject& frame) {
    const auto room = frame["name"].Text(), password = TextOrEmpty(frame["password"]);
    const auto player = RawObject::Parse(frame["player"].Source());
    if (!room || room->empty() || room->size() > kLongestRoomName || !password || !player) return std::nullopt;
    const auto name = TextOrEmpty((*player)["name"]);
    const auto props = Props().With((*player)["props"]);
    if (!name || !IsPlayerName(*name) || !props) return std::nullopt;
    return Knock{*room, *password, *name, *props};
}

std::optional<Room> Room::Read(const Knock& knock, const RawObject& frame) {
    const auto open = BoolOr(frame["open"], true), visible = BoolOr(frame["visible"], true);
    const int64_t maxPlayers = frame["maxPlayers"].Integer().value_or(0);
    const RawJson listed = frame["lobbyProps"];
    if (!open || !visible || maxPlayers < 2 || maxPlayers > 4 || !(listed.IsList() || listed.IsNull()))
        return std::nullopt;

    Room room;
    room._name = knock.room;
    room._password = knock.password;
    room._maxPlayers = maxPlayers;
    room._open = *open;
    room._visible = room._createdVisible = *visible;
    for (const RawJson name : listed.Items()) {
        if (!name.IsText() || room._lobbyProps.size() == Props::kMost) return std::nullopt;
        room._lobbyProps.push_back(*name.Text());
    }
    if (!room.TakeProps(frame["props"])) return std::nullopt;
    return room;
}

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

std::string Room::Member::Json() const {
    return fmt::format(R"({{"actor":{},"name":{},"props":{}}})", actor, ToJson(name), props.Json());
}

Actor Room::Enter(const Knock& knock, IRoomsPeer& peer) {
    Member newcomer{++_lastActor, &peer, knock.playerName, knock.playerProps};
    TellAll(fmt::format(R"({{"type":"entered","player":{}}})", newcomer.Json()));
    _members.push_back(std::move(newcomer));

    std::vector<std::string> players;
    for (const Member& member : _members) players.push_back(member.Json());
    peer.Send(fmt::format(R"({{"type":"joined","actor":{},"master":{},)"
                          R"("room":{{"name":{},"maxPlayers":{},"open":{},"visible":{},"props":{}}},"players":[{}]}})",
                          _lastActor, Master(), ToJson(_name), _maxPlayers, _open, _visible, _props.Json(),
                          fmt::join(players, ",")));
    return _lastActor;
}

void Room::Leave(Actor actor) {
    std::erase_if(_members, [&](const Member& member) { return member.actor == actor; });
    if (!IsEmpty()) TellAll(fmt::format(R"({{"type":"gone","actor":{},"master":{}}})", actor, Master()));
}

void Room::Change(Actor from, const RawObject& frame) {
    const RawJson props = frame["props"];
    const auto open = BoolOr(frame["open"], _open), visible = BoolOr(frame["visible"], _visible);
    if (!open || !visible || !(props.IsObject() || props.IsNull())) throw kMistyped;
    if (!TakeProps(props)) throw kOvergrown;
    _open |= *open;  // or a member could shut out who has lost the connection
    _visible = *visible;

    std::string told = fmt::format(R"({{"type":"room","from":{})", from);
    for (const char* key : {"props", "open", "visible"}) {
        if (!frame[key].IsNull()) told += fmt::format(R"(,"{}":{})", key, frame[key].Source());
    }
    TellAll(told + "}");
}

void Room::ChangePlayer(Actor from, const RawObject& frame) {
    const RawJson changes = frame["props"];
    if (!changes.IsObject()) throw kMistyped;
    Props& props = std::ranges::find(_members, from, &Member::actor)->props;
    std::optional<Props> merged = props.With(changes);
    if (!merged) throw kOvergrown;
    props = std::move(*merged);
    TellAll(fmt::format(R"({{"type":"player","actor":{},"props":{}}})", from, changes.Source()));
}

void Room::Call(Actor from, const RawObject& frame) {
    const RawJson to = frame["to"], method = frame["method"], args = frame["args"];
    const std::optional<Actor> one = to.Is("master") ? Master() : to.Integer();
    if (!(one || to.Is("others")) || !method.IsText() || !args.IsList()) throw kMistyped;

    fmt::memory_buffer call;
    fmt::format_to(fmt::appender(call), FMT_COMPILE(R"({{"type":"call","from":{},"method":{},"args":{}}})"), from,
                   method.Source(), args.Source());
    for (const Member& member : _members) {
        if (one ? member.actor == *one : member.actor != from) member.peer->Send({call.data(), call.size()});
    }
}

void Room::TellAll(std::string_view frame) const {
    for (const Member& member : _members) member.peer->Send(frame);
}

}  // namespace quenrel::server
