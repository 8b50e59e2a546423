/*
 * Stores what the caller shows to others and reads what others show to the caller. A new name or
 * avatar goes into the player's row first, and then the card is forgotten, so that later lists
 * don't show the old one. FetchSnapshot takes links and cards from Cards::EachLinkedTo one at a
 * time and appends each to a single JSON text as it comes.
 */
#include "Server/Friends/Profiles.h"

#include <fmt/compile.h>

#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Server/Common/PlayerName.h"
#include "Server/Friends/Pair.h"

namespace quenrel::server {

namespace {

constexpr size_t kLargestAvatar = 8 * 1024;
// Around it lie the answer's object, its result, the friends' array and the friend: four levels,
// which leaves 28 of 32.
constexpr int kDeepestAvatar = kDeepestJson - 4;  // it lies that deep in a friend's snapshot
// At second 1000 a friend seen at 940 is online, one seen at 939 is not.
constexpr UnixSeconds kOnlineFor = 60;

std::string Quoted(std::string_view text) { return ToJson(std::string(text)); }

}  // namespace

std::string GetMyCode(const Call& call) {
    return R"({"code":)" + ToJson(call.database.Text("SELECT code FROM players WHERE id = $1", {call.me.id})) + "}";
}

std::string ResolveCode(const Call& call) {
    // Typed as " ab12 ", the code still finds AB12.
    const std::string code = ToUpperInvariant(Trim(call.data.Text("code")));
    // Spent before the search, so that wrong codes count too.
    call.Spend(call.limits.codesTried);
    std::string result;
    call.database.Each("SELECT uid, name FROM players WHERE code = $1", {code}, [&](const IRow& row) {
        result = fmt::format(R"({{"targetUid":"{}","displayName":{}}})", row.Text(0), Quoted(row.Text(1)));
    });
    // A row that was found leaves some JSON here, so empty means no match.
    if (result.empty()) throw Refusal{Refused::NotFound, "nobody has this code"};
    return result;
}

void UpdateMyPublicProfile(const Call& call) {
    const std::string& name = call.data.Text("displayName");
    if (!IsPlayerName(name)) throw Refusal{Refused::InvalidArgument, "the name is too long or has control characters"};
    call.database.Run("UPDATE players SET name = $2 WHERE id = $1", {call.me.id, name});
    call.cards.Forget(call.me.id);
}

void SetCustomDisplayName(const Call& call) {
    if (IsBlank(call.data.Text("displayName"))) throw Refusal{Refused::InvalidArgument, "the name is empty"};
    UpdateMyPublicProfile(call);
}

void SaveAvatar(const Call& call) {
    // Written anew, since it goes into friends' answers unread.
    const std::string avatar = Payload::Parse(call.data.Text("avatarJson", kLargestAvatar), kDeepestAvatar).Json();
    // Writing anew can make the text longer, as 1e9 becomes 1000000000.0, so the limit is checked
    // a second time.
    if (avatar.size() > kLargestAvatar) throw Refusal{Refused::InvalidArgument, "the avatar is too large"};
    call.database.Run("UPDATE players SET avatar = $2 WHERE id = $1", {call.me.id, avatar});
    call.cards.Forget(call.me.id);
}

std::string FetchSnapshot(const Call& call) {
    fmt::basic_memory_buffer<char, 64 * 1024> text;  // on the stack, for all but the longest lists
    const auto put = [&](std::string_view more) { text.append(more); };
    put(fmt::format(R"({{"serverTimeUnix":{},"friends":[)", call.Seconds()));

    // They come list by list.
    int64_t list = Link::Friend;
    const auto goOnTo = [&](int64_t kind) {
        // Entry n closes list n and opens the next. If a player's first link is a block, all three
        // are put before it. This works only while the kinds come in ascending order. The minimum
        // keeps the index inside the array.
        constexpr std::string_view kAfter[] = {R"(],"incoming":[)", R"(],"outgoing":[)", R"(],"blocked":[)"};
        while (list < std::min<int64_t>(kind, Link::Blocked)) put(kAfter[list++]);
    };
    call.cards.EachLinkedTo(call.me.id, [&](int64_t kind, UnixSeconds since, const Card& card) {
        goOnTo(kind);
        // A bracket at the end means that the list was just opened; after an entry the last
        // character is a brace.
        if (text[text.size() - 1] != '[') put(",");
        fmt::format_to(fmt::appender(text), FMT_COMPILE(R"({{"uid":"{}","displayName":{},"createdAtUnix":{})"),
                       card.uid, Quoted(card.name), since);
        if (list == Link::Friend) {
            // Who has played with whom only the game knows.
            fmt::format_to(fmt::appender(text), FMT_COMPILE(R"(,"lastPlayedAtUnix":0,"lastSeenUnix":{},"isOnline":{})"),
                           card.seen,
                           // Not after now either: the clock may have been ahead.
                           std::abs(call.Seconds() - card.seen) <= kOnlineFor);
            if (!card.avatar.empty()) {
                put(R"(,"avatar":)");
                put(card.avatar);
            }
        }
        put("}");
    });
    // Opens the lists that are still to come, so the answer has all four even for a player without
    // links.
    goOnTo(Link::Blocked);
    put("]}");
    return fmt::to_string(text);
}

}  // namespace quenrel::server
