#include "Server/Friends/Profiles.h"

#include <fmt/compile.h>

#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Server/Common/PlayerName.h"
#include "Server/Friends/Pair.h"

namespace quenrel::server {

namespace {

constexpr size_t kLargestAvatar = 8 * 1024;
constexpr int kDeepestAvatar = kDeepestJson - 4;  // it lies that deep in a friend's snapshot
constexpr UnixSeconds kOnlineFor = 60;

std::string Quoted(std::string_view text) { return ToJson(std::string(text)); }

}  // namespace

std::string GetMyCode(const Call& call) {
    return R"({"code":)" + ToJson(call.database.Text("SELECT code FROM players WHERE id = $1", {call.me.id})) + "}";
}

std::string ResolveCode(const Call& call) {
    const std::string code = ToUpperInvariant(Trim(call.data.Text("code")));
    call.Spend(call.limits.codesTried);
    std::string result;
    call.database.Each("SELECT uid, name FROM players WHERE code = $1", {code}, [&](const IRow& row) {
        result = fmt::format(R"({{"targetUid":"{}","displayName":{}}})", row.Text(0), Quoted(row.Text(1)));
    });
    if (result.empty()) throw Refusal{Refused::NotFound, "nobody has this code"};
    return result;
}

void UpdateMyPublicProfile(const Call& call) {
    const std::string& name = call.data.Text("displayName");
    if (!IsPlayerName(name)) throw Refusal{Refused::InvalidArgument, "the name is too long or has control characters"};
    call.database.Run("UPDATE players SET name = $2 WHERE id = $1", {call.me.id, name});
}

void SetCustomDisplayName(const Call& call) {
    if (IsBlank(call.data.Text("displayName"))) throw Refusal{Refused::InvalidArgument, "the name is empty"};
    UpdateMyPublicProfile(call);
}

void SaveAvatar(const Call& call) {
    // Written anew, since it goes into friends' answers unread.
    const std::string avatar = Payload::Parse(call.data.Text("avatarJson", kLargestAvatar), kDeepestAvatar).Json();
    if (avatar.size() > kLargestAvatar) throw Refusal{Refused::InvalidArgument, "the avatar is too large"};
    call.database.Run("UPDATE players SET avatar = $2 WHERE id = $1", {call.me.id, avatar});
}

std::string FetchSnapshot(const Call& call) {
    std::array<fmt::memory_buffer, 4> lists;  // by Link
    const auto addEntry = [&](const IRow& row) {
        const int64_t kind = row.Number(0);
        fmt::memory_buffer& list = lists.at(static_cast<size_t>(kind));
        if (list.size() > 0) list.push_back(',');
        fmt::format_to(fmt::appender(list), FMT_COMPILE(R"({{"uid":"{}","displayName":{},"createdAtUnix":{})"),
                       row.Text(2), Quoted(row.Text(3)), row.Number(1));
        if (kind == Link::Friend) {
            // Who has played with whom only the game knows.
            const UnixSeconds seen = row.Number(4);
            fmt::format_to(fmt::appender(list), FMT_COMPILE(R"(,"lastPlayedAtUnix":0,"lastSeenUnix":{},"isOnline":{})"),
                           seen, call.Seconds() - seen <= kOnlineFor);
            if (const std::string_view avatar = row.Text(5); !avatar.empty()) {
                list.append(std::string_view(R"(,"avatar":)"));
                list.append(avatar);
            }
        }
        list.push_back('}');
    };
    call.database.Each(R"(SELECT kind, since, uid, name, seen, avatar FROM links JOIN players ON id = other
                          WHERE player = $1 ORDER BY kind, since, other)",
                       {call.me.id}, addEntry);
    const auto listOf = [&](Link::Kind kind) { return std::string_view(lists[kind].data(), lists[kind].size()); };
    return fmt::format(
        FMT_COMPILE(R"({{"serverTimeUnix":{},"friends":[{}],"incoming":[{}],"outgoing":[{}],"blocked":[{}]}})"),
        call.Seconds(), listOf(Link::Friend), listOf(Link::Incoming), listOf(Link::Outgoing), listOf(Link::Blocked));
}

}  // namespace quenrel::server
