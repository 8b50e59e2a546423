/*
 * Keeps invitations as rows that one friend leaves for another. Sending replaces the pair's
 * earlier row and pushes to the receiver, fetching lists what is still valid, and answering
 * deletes the row. Both fetching and answering compare `expires` with the clock themselves, so the
 * sweep of expired rows may come late without an old invitation showing up.
 */
#include "Server/Friends/Invitations.h"

#include <fmt/format.h>

#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Server/Accounts/Secrets.h"
#include "Server/Friends/Pair.h"
#include "Server/Input/FileName.h"
#include "Server/Push/Devices.h"

namespace quenrel::server {

namespace {

// Sent at second 1000, an invitation expires at 1300: at 1299 it is still listed and can be
// answered, at 1300 it is neither, and the sweep deletes it.
constexpr UnixSeconds kLife = 5 * 60;
constexpr size_t kLongestText = 256;

// FetchPendingGameInvites fills the members by position, so their order must stay that of its
// columns.
struct Invitation {
    std::string inviteId, fromUid, fromDisplayName, inviteCode, password, drawingId, roomName;
    UnixSeconds createdAtUnix = 0, expiresAtUnix = 0;
    FIELDS(inviteId, fromUid, fromDisplayName, inviteCode, password, drawingId, roomName, createdAtUnix, expiresAtUnix)
};

}  // namespace

void SendGameInvite(const Call& call) {
    const std::string& code = call.data.Text("inviteCode", kLongestText);
    const std::string& password = call.data.Text("invitePassword", kLongestText);
    const std::string& drawing = call.data.Text("drawingId", kLongestText);
    const std::string& room = call.data.Text("roomName", kLongestText);
    if (IsBlank(code)) throw Refusal{Refused::InvalidArgument, "inviteCode is empty"};
    // The id may be empty, but not lead elsewhere: "a/b" and ".x" are refused.
    if (!drawing.empty() && !IsFileName(drawing)) throw Refusal{Refused::InvalidArgument, "no drawing has such an id"};
    // Spent after the checks above, so malformed data costs nothing of the limit.
    call.Spend(call.limits.invitations);

    // An unknown uid and a stranger's get the same refusal, so the answer doesn't tell which uids
    // exist.
    const Refusal noFriend{Refused::PermissionDenied, "only friends can be invited"};
    Pair::With(call, call.data.Text("targetUid"), noFriend, [&](const Pair& pair) {
        if (pair.mine != Link::Friend) throw noFriend;
        const UnixSeconds expires = call.Seconds() + kLife;
        // Leaves the receiver at most one invitation from each sender, the latest.
        call.database.Run("DELETE FROM invitations WHERE receiver = $1 AND sender = $2", {pair.other, pair.me});
        call.database.Run(
            R"(INSERT INTO invitations (receiver, sender, id, code, password, drawing, room, created, expires)
                             VALUES ($1, $2, $3, $4, $5, $6, $7, $8, $9))",
            {pair.other, pair.me, NewId(), code, password, drawing, room, call.Seconds(), expires});
        PushTo(call.database, pair.other, expires);
    });
}

std::string FetchPendingGameInvites(const Call& call) {
    std::vector<Invitation> pending;
    // Both tables have an `id` and a `code`, hence the `i.` before them.
    call.database.Each(R"(SELECT i.id, uid, name, i.code, password, drawing, room, created, expires
                          FROM invitations i JOIN players p ON p.id = sender
                          WHERE receiver = $1 AND expires > $2 ORDER BY created DESC, sender)",
                       {call.me.id, call.Seconds()}, [&](const IRow& row) {
                           const auto text = [&](int column) { return std::string(row.Text(column)); };
                           pending.push_back({text(0), text(1), text(2), text(3), text(4), text(5), text(6),
                                              row.Number(7), row.Number(8)});
                       });
    return fmt::format(R"({{"serverTimeUnix":{},"invites":{}}})", call.Seconds(), ToJson(pending));
}

void RespondGameInvite(const Call& call) {
    const std::string& response = call.data.Text("response");
    if (response != "accepted" && response != "declined" && response != "dismissed") {
        throw Refusal{Refused::InvalidArgument, "the response is accepted, declined or dismissed"};
    }
    // All three responses do the same: the row goes, and the sender isn't told here. With the
    // receiver in the condition nobody can answer for another player. If no row was deleted, the
    // id is wrong, the time is over or the invitation was answered before.
    if (!call.database.Run("DELETE FROM invitations WHERE receiver = $1 AND id = $2 AND expires > $3",
                           {call.me.id, call.data.Text("inviteId"), call.Seconds()})) {
        throw Refusal{Refused::NotFound, "there is no such invitation"};
    }
}

void ForgetExpiredInvitations(IDatabase& database, UnixSeconds now) {
    database.Run("DELETE FROM invitations WHERE expires <= $1", {now});
}

}  // namespace quenrel::server
