/*
 * Turns the server's JSON answers into friend, request, block and invitation records, and builds
 * the JSON for sending and for answering an invitation. Reading is lenient: a missing list gives
 * no entries, odd fields fall back to defaults, and an item is dropped only when it lacks the ids
 * or the code it can't do without. Names that other players chose go through PlainLine on the way
 * in. No state is kept between calls, so the functions can be called in any order.
 */
#include "Game/Social/Friends/FriendsMessages.h"

#include <climits>

#include "Engine/Base/PlainLine.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Game/Social/Cloud/FirebaseValue.h"

namespace quenrel {

namespace {

using Value = FirebaseValue::Value;

// Under the first of the keys that holds anything, even an empty text.
std::string TextUnder(const Value& item, std::initializer_list<std::string_view> keys) {
    for (const std::string_view key : keys) {
        // A key that is present stops the search: {"inviteId": "", "id": "hidden"} gives "", and
        // ParseGameInvites then drops that invitation.
        if (!FirebaseValue::At(item, key).is_null()) return FirebaseValue::AsString(item, key);
    }
    return {};
}

std::optional<AvatarConfig> ParseAvatarConfig(const Value& avatar) {
    AvatarConfig config;
    // Clamped before the cast, so that a huge number can't wrap around in an int; a version of 0
    // becomes 1.
    config.Version =
        static_cast<int>(std::clamp<int64_t>(FirebaseValue::AsLong(avatar, "schemaVersion", 1), 1, INT_MAX));
    for (const Value& layer : FirebaseValue::AsList(avatar, "layers")) {
        const auto id = [&layer](const char* key) { return std::string(Trim(FirebaseValue::AsString(layer, key))); };
        const std::string alias = id("alias");
        // The trimmed alias is the layer's key. A layer without one is skipped, and of two with
        // the same alias the first wins: " Hat " followed by "Hat" leaves one layer, "Hat".
        if (!alias.empty() && !config.FindLayer(alias)) config.Layers.push_back({alias, id("optionId"), id("colorId")});
    }
    // Without a usable layer there is no avatar, whatever version was given.
    if (config.IsEmpty()) return std::nullopt;
    return config;
}

// Each list names players, and tells since when they are on it.
template <class Entry>
std::vector<Entry> ParseEntries(const Value& answer, std::string_view list) {
    std::vector<Entry> entries;
    for (const Value& item : FirebaseValue::AsList(answer, list)) {
        Entry entry{.Uid = FirebaseValue::AsString(item, "uid"),
                    .DisplayName = PlainLine(FirebaseValue::AsString(item, "displayName")),
                    .CreatedAtUnix = FirebaseValue::AsLong(item, "createdAtUnix")};
        // Only friends have these members; for the other entry types the branch is discarded at
        // compile time, where a plain `if` would not compile.
        if constexpr (std::is_same_v<Entry, FriendBackendEntry>) {
            entry.LastPlayedAtUnix = FirebaseValue::AsLong(item, "lastPlayedAtUnix");
            entry.LastSeenUnix = FirebaseValue::AsLong(item, "lastSeenUnix");
            entry.IsOnline = FirebaseValue::AsBool(item, "isOnline");
            entry.AvatarConfig = ParseAvatarConfig(FirebaseValue::At(item, "avatar"));
        }
        // Blocking, local data and sorting all go by the uid, so an entry without one is left out
        // while its neighbours stay.
        if (!entry.Uid.empty()) entries.push_back(std::move(entry));
    }
    return entries;
}

int64_t ServerTimeIn(const Value& answer) {
    const int64_t serverTime = FirebaseValue::AsLong(answer, "serverTimeUnix");
    // A time that is missing, zero or negative is replaced by this device's clock.
    return serverTime > 0 ? serverTime : WallClock::UnixSeconds();
}

const char* ToServerResponse(GameInviteResponse response) {
    if (response == GameInviteResponse::Accepted) return "accepted";
    return response == GameInviteResponse::Declined ? "declined" : "dismissed";
}

}  // namespace

FriendsBackendSnapshot ParseSnapshot(const Value& answer) {
    return {.Friends = ParseEntries<FriendBackendEntry>(answer, "friends"),
            .Incoming = ParseEntries<RequestBackendEntry>(answer, "incoming"),
            .Outgoing = ParseEntries<RequestBackendEntry>(answer, "outgoing"),
            .Blocked = ParseEntries<BlockBackendEntry>(answer, "blocked"),
            .ServerTimeUnix = ServerTimeIn(answer)};
}

std::vector<GameInviteVM> ParseGameInvites(const Value& answer) {
    Value list;
    for (const char* key : {"invites", "gameInvites", "pending"}) {
        // The first key that holds a list is used and lists are never merged. With "invites":
        // "none" the search goes on to "gameInvites".
        if (list.is_null()) list = FirebaseValue::AsList(answer, key);
    }
    std::vector<GameInviteVM> invites;
    for (const Value& item : list) {
        GameInviteVM invite{
            .InviteId = TextUnder(item, {"inviteId", "id"}),
            .FromUid = TextUnder(item, {"fromUid", "senderUid"}),
            .FromDisplayName = PlainLine(TextUnder(item, {"fromDisplayName", "senderDisplayName", "displayName"})),
            .InviteCode = TextUnder(item, {"inviteCode", "invite"}),
            .Password = TextUnder(item, {"invitePassword", "password", "pwd"}),
            .DrawingId = TextUnder(item, {"drawingId", "did"}),
            .RoomName = PlainLine(TextUnder(item, {"roomName"})),
            .CreatedAtUnix = FirebaseValue::AsLong(item, "createdAtUnix"),
            .ExpiresAtUnix = FirebaseValue::AsLong(item, "expiresAtUnix"),
            .ServerTimeUnix = ServerTimeIn(answer)};
        // Only the id and the invite code are required; the other fields may be empty or 0.
        if (!IsBlank(invite.InviteId) && !IsBlank(invite.InviteCode)) invites.push_back(std::move(invite));
    }
    // A creation time of 300 comes before 100; invitations with equal times have no fixed order.
    std::ranges::sort(invites, std::greater(), &GameInviteVM::CreatedAtUnix);
    return invites;
}

Value InvitePayload(const std::string& myUid, const std::string& friendUid, const GameInviteVM& room) {
    // A braced list whose elements are all pairs starting with a string becomes a JSON object, not
    // an array. One element of another shape would turn the whole payload into an array.
    return {{"uid", myUid},
            {"targetUid", Trim(friendUid)},
            {"inviteCode", Trim(room.InviteCode)},
            {"invitePassword", room.Password},
            {"drawingId", room.DrawingId},
            {"roomName", room.RoomName},
            {"mode", "realtime_draw"}};
}

Value ResponsePayload(const std::string& myUid, const std::string& inviteId, GameInviteResponse response) {
    return {{"uid", myUid}, {"inviteId", Trim(inviteId)}, {"response", ToServerResponse(response)}};
}

}  // namespace quenrel
