/*
 * Turns the server's text into a ServerFrame in one pass, and builds the texts that the client
 * sends. On the way in, ReadObject hands each key to a small function that stores the value in its
 * place, and skips the keys that nobody takes. Each reading helper starts at a value and leaves
 * the reader just behind it, which the next one relies on. On the way out, Frame opens an object
 * with its type, lets the caller write the rest and closes it.
 */
#include "Game/RealtimeMultiplayer/Networking/Client/RoomFrames.h"

#include "Engine/Base/PlainLine.h"
#include "Engine/Data/Json.h"

namespace quenrel {

namespace {

// --- reading ---------------------------------------------------------------------------------------------------------

template <class Number>
bool IsAllOf(std::string_view text, Number& number) {
    // from_chars is content with a number at the start of the text, so the end has to be checked
    // too: for "1.5" read as an int64_t it stops at the point. A number out of range comes back as
    // an error.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

// Tries the kinds from narrow to wide. Whole numbers come before doubles, so 7 stays an int64_t,
// 7.0 becomes a double, and 99999999999999999999, too large for an int64_t, falls through to
// double. Null, lists, objects and numbers beyond a double end as the empty value instead of an
// error, since other players choose what stands here.
RoomValue ReadValue(JsonReader& in) {
    if (in.IsText()) return in.Text();
    const char* start = in.Position();
    in.SkipValue();
    const std::string_view source(start, in.Position());
    if (source == "true" || source == "false") return source == "true";
    if (int64_t whole; IsAllOf(source, whole)) return whole;
    if (double number; IsAllOf(source, number)) return number;
    return {};
}

// `read` takes the value of a key that it knows, and says whether it did.
template <class Read>
void ReadObject(JsonReader& in, Read read) {
    for (in.Begin('{'); !in.End('}'); in.Next('}')) {
        // `read` must leave the value untouched when it returns false, because it is skipped here.
        // Taking it and still returning false would lose the next part of the object.
        if (const std::string key = in.Key(); !read(key)) in.SkipValue();
    }
}

// Up to as many as the server lists rooms; all other lists are shorter.
template <class Read>
auto ReadList(JsonReader& in, Read read) {
    constexpr size_t kMost = 200;
    std::vector<decltype(read(in))> items;
    for (in.Begin('['); !in.End(']'); in.Next(']')) {
        // Items beyond the limit are still passed over, so the reader ends behind the list: of 205
        // items the first 200 are kept and 5 skipped.
        items.size() < kMost ? items.push_back(read(in)) : in.SkipValue();
    }
    return items;
}

// With `sizes` it also counts the bytes of each property. A key that comes twice keeps its last
// value, and the last size with it.
Properties ReadProperties(JsonReader& in, RoomPropertySizes* sizes = nullptr) {
    Properties properties;
    for (in.Begin('{'); !in.End('}'); in.Next('}')) {
        const char* keyStart = in.Position();
        const std::string key = in.Key();
        const char* valueStart = in.Position();
        properties[key] = ReadValue(in);
        // Measured in the source and not from `key`, which has lost its quotes and escapes. For
        // "go": true the key takes 4 bytes, the colon 1 and the value 4, which makes 9 however
        // many blanks follow the colon.
        const size_t keyBytes = std::string_view(keyStart, valueStart).rfind('"') + 1;  // without colon and blanks
        if (sizes) sizes->Set(key, keyBytes + 1 + static_cast<size_t>(in.Position() - valueStart));
    }
    return properties;
}

RealtimePlayer ReadPlayer(JsonReader& in) {
    RealtimePlayer player;
    ReadObject(in, [&](std::string_view key) {
        // The comma stores the value first and then returns true, which tells ReadObject that it
        // has been taken.
        if (key == "actor") return player.ActorNumber = in.Integer<int>(), true;
        if (key == "name") return player.NickName = PlainLine(in.Text()), true;
        if (key == "props") return player.CustomProperties = ReadProperties(in), true;
        if (key == "player") return player.Number = in.Integer<int>(), true;
        if (key == "seat") return player.Seat = in.Integer<int>(), true;
        if (key == "guest") return player.IsGuest = in.Bool(), true;
        return false;
    });
    // Has to wait until the whole object is read, as "actor" may come after the other keys.
    if (player.Number == 0) player.Number = player.ActorNumber;  // a server of an earlier build has no word for it
    return player;
}

// Fills the caller's room in place, so what the text doesn't mention keeps the value it had.
void ReadRoom(JsonReader& in, RealtimeRoom& room, RoomPropertySizes& sizes) {
    ReadObject(in, [&](std::string_view key) {
        if (key == "name") return room.Name = in.Text(), true;
        if (key == "maxPlayers") return room.MaxPlayers = in.Integer<int>(), true;
        if (key == "open") return room.IsOpen = in.Bool(), true;
        if (key == "visible") return room.IsVisible = in.Bool(), true;
        if (key == "begun") return room.HasBegun = in.Bool(), true;
        if (key == "props") return room.CustomProperties = ReadProperties(in, &sizes), true;
        return false;
    });
}

LobbyRoom ReadLobbyRoom(JsonReader& in) {
    LobbyRoom room;
    ReadObject(in, [&](std::string_view key) {
        if (key == "name") return room.Name = in.Text(), true;
        if (key == "playerCount") return room.PlayerCount = in.Integer<int>(), true;
        if (key == "maxPlayers") return room.MaxPlayers = in.Integer<int>(), true;
        if (key == "props") return room.CustomProperties = ReadProperties(in), true;
        return false;
    });
    return room;
}

// A code that isn't in the table becomes Invalid, the same as a frame without any code.
RoomRefusal RefusalOf(std::string_view code) {
    using enum RoomRefusal;
    constexpr std::pair<std::string_view, RoomRefusal> kCodes[] = {{"missing", Missing},   {"full", Full},
                                                                   {"closed", Closed},     {"taken", Taken},
                                                                   {"password", Password}, {"limit", Limit}};
    for (const auto& [name, refusal] : kCodes) {
        if (name == code) return refusal;
    }
    return Invalid;
}

// --- writing ---------------------------------------------------------------------------------------------------------

void Write(JsonWriter& out, const RoomValue& value) {
    std::visit(
        [&]<class T>(const T& held) {
            // Decided for each type at compile time, so WriteJson is never asked to take a
            // monostate.
            if constexpr (std::is_same_v<T, std::monostate>) {
                out.Null();
            } else {
                detail::WriteJson(out, held);
            }
        },
        value);
}

void Write(JsonWriter& out, std::string_view key, const RoomValue& value) {
    out.AnyKey(key);
    Write(out, value);
}

void WriteProperties(JsonWriter& out, const Properties& properties, const char* name = "props") {
    out.Key(name);
    out.Begin('{');
    for (const auto& [key, value] : properties) Write(out, key, value);
    out.End('}');
}

template <class Items>
void WriteList(JsonWriter& out, std::string_view key, const Items& items) {
    out.Key(key);
    out.Begin('[');
    for (const auto& item : items) Write(out, item);
    out.End(']');
}

// The part that Create and Join share, written into an object that is already open. The player's
// properties go into an object of their own, so their "props" doesn't clash with the room's
// "props" in Create.
void WriteKnock(JsonWriter& out, const std::string& name, const std::string& password, const RealtimePlayer& player) {
    Write(out, "name", name);
    Write(out, "password", password);
    out.Key("player");
    out.Begin('{');
    Write(out, "name", player.NickName);
    WriteProperties(out, player.CustomProperties);
    out.End('}');
}

template <class WriteRest>
std::string Frame(const char* type, WriteRest writeRest) {
    std::string text;
    {
        // Without the point 1.0 would be written as 1, and ReadValue at the other end would make
        // an int64_t of it. The writer refers to `text`, so its block ends before `text` is
        // returned.
        JsonWriter out(text, {.wholeFloatsWithPoint = true});
        out.Begin('{');
        Write(out, "type", type);
        writeRest(out);
        out.End('}');
    }
    return text;
}

}  // namespace

ServerFrame ServerFrame::Read(std::string_view text) {
    // Members that the text doesn't name keep their defaults: {"type": "gone", "actor": 2} leaves
    // master at 0 and the lists empty. Whoever uses the frame has to look at the type first.
    ServerFrame frame;
    std::vector<RealtimePlayer> players, away;
    JsonReader in(text);
    ReadObject(in, [&](std::string_view key) {
        if (key == "type") return frame.type = in.Text(), true;
        if (key == "from") return frame.from = in.Integer<int>(), true;
        if (key == "method") return frame.call.Method = in.Text(), true;
        if (key == "args") return frame.call.Arguments = ReadList(in, ReadValue), true;
        if (key == "actor") return frame.actor = in.Integer<int>(), true;
        if (key == "master") return frame.master = in.Integer<int>(), true;
        if (key == "props") return frame.props = ReadProperties(in, &frame.sizes), true;
        if (key == "open") return frame.open = in.Bool(), true;
        if (key == "visible") return frame.visible = in.Bool(), true;
        if (key == "player") return frame.player = ReadPlayer(in), true;
        if (key == "players") return players = ReadList(in, ReadPlayer), true;
        if (key == "away") return away = ReadList(in, ReadPlayer), true;
        if (key == "begun") return frame.begun = in.Bool(), true;
        if (key == "ticket") return frame.ticket = in.Text(), true;
        if (key == "room") return ReadRoom(in, frame.room, frame.sizes), true;
        if (key == "rooms") return frame.rooms = ReadList(in, ReadLobbyRoom), true;
        if (key == "code") return frame.refusal = RefusalOf(in.Text()), true;
        if (key == "message") return frame.message = in.Text(), true;
        if (key == "timeMs") return frame.timeMs = in.Integer<int64_t>(), true;
        return false;
    });
    in.ExpectEnd();
    // The master and the players stand beside "room" in the text and not inside it. They are put
    // in once everything is read, so the order of the keys doesn't matter.
    frame.room.MasterActor = frame.master;
    for (const RealtimePlayer& player : players) frame.room.Players[player.ActorNumber] = player;
    // The absent are filed under Number, those present under ActorNumber. If two share a number,
    // the later one in the list stays.
    for (const RealtimePlayer& player : away) frame.room.Away[player.Number] = player;
    return frame;
}

namespace ClientFrames {

std::string Create(const std::string& name, const RoomOptions& options, const RealtimePlayer& player) {
    return Frame("create", [&](JsonWriter& out) {
        WriteKnock(out, name, options.Password, player);
        Write(out, "maxPlayers", options.MaxPlayers);
        Write(out, "open", true);
        Write(out, "visible", options.IsVisible);
        WriteProperties(out, options.CustomProperties);
        WriteList(out, "lobbyProps", options.LobbyProperties);
    });
}

std::string Join(const std::string& name, const std::string& password, const std::string& ticket,
                 const Properties& unless, const RealtimePlayer& player) {
    return Frame("join", [&](JsonWriter& out) {
        WriteKnock(out, name, password, player);
        // An empty ticket is left out altogether, whereas an empty password is written as an empty
        // text.
        if (!ticket.empty()) Write(out, "ticket", ticket);
        if (!unless.empty()) WriteProperties(out, unless, "unless");
    });
}

std::string RoomProperties(const Properties& changes, bool beginsMatch) {
    return Frame("room", [&](JsonWriter& out) {
        WriteProperties(out, changes);
        // "begun" is written only as true. With beginsMatch false the key is missing, so this
        // frame can't take a begun match back.
        if (beginsMatch) Write(out, "begun", true);
    });
}

std::string RoomDoors(bool isOpen, bool isVisible) {
    return Frame("room", [&](JsonWriter& out) {
        // Both doors are written each time, so a caller who changes one has to pass the present
        // state of the other as well.
        Write(out, "open", isOpen);
        Write(out, "visible", isVisible);
    });
}

std::string PlayerProperties(const Properties& changes) {
    return Frame("player", [&](JsonWriter& out) { WriteProperties(out, changes); });
}

std::string Call(const RoomValue& to, std::string_view method, const std::vector<RoomValue>& arguments) {
    return Frame("call", [&](JsonWriter& out) {
        // As a RoomValue the receiver keeps its kind: "master" is written as text and 3 as a
        // number.
        Write(out, "to", to);
        // A view doesn't turn into a string by itself, and the value has to hold a string.
        Write(out, "method", std::string(method));
        WriteList(out, "args", arguments);
    });
}

}  // namespace ClientFrames

}  // namespace quenrel
