/*
 * Turns a function's name and the caller's data into a JSON answer. CallFunction looks the name up
 * in one table, checks whose uid the data carries, notes that the player is here and only then
 * runs the function. A Question returns JSON, which is wrapped as the result; an Order returns
 * nothing and is answered with an empty object. A Refusal from any of these steps goes through to
 * the caller of CallFunction.
 */
#include "Server/Friends/Functions.h"

#include "Engine/Base/Log.h"
#include "Server/Accounts/Secrets.h"
#include "Server/Friends/Friendships.h"
#include "Server/Friends/Invitations.h"
#include "Server/Friends/Profiles.h"
#include "Server/Push/Devices.h"

namespace quenrel::server {

namespace {

std::string DeviceOf(const Call& call) {
    const std::string& token = call.data.Text("token");
    if (token.empty()) throw Refusal{Refused::InvalidArgument, "the token is empty"};
    // Registering and unregistering hand on this hash instead of the token, so both must get it
    // here to mean the same device.
    return HashOf(token);
}

void RegisterPushToken(const Call& call) { RegisterDevice(call.database, call.me.id, DeviceOf(call), call.Seconds()); }
void UnregisterPushToken(const Call& call) { UnregisterDevice(call.database, call.me.id, DeviceOf(call)); }
void TouchPresence(const Call&) {}  // as every call does

using Question = std::string (*)(const Call&);  // gives the result's JSON
using Order = void (*)(const Call&);            // its result is empty

// The signature alone picks the alternative: a function that returns a string becomes a Question,
// one that returns void an Order. Names must be unique, as the first match wins.
constexpr std::pair<std::string_view, std::variant<Question, Order>> kFunctions[] = {
    {"friends_fetchSnapshot", FetchSnapshot},
    {"friends_getMyCode", GetMyCode},
    {"friends_resolveCode", ResolveCode},
    {"friends_touchPresence", TouchPresence},
    {"friends_updateMyPublicProfile", UpdateMyPublicProfile},
    {"friends_setCustomDisplayName", SetCustomDisplayName},
    {"avatar_saveCurrent", SaveAvatar},
    {"friends_sendRequest", SendRequest},
    {"friends_acceptIncoming", AcceptIncoming},
    {"friends_declineIncoming", DeclineIncoming},
    {"friends_cancelOutgoing", CancelOutgoing},
    {"friends_removeFriend", RemoveFriend},
    {"friends_block", Block},
    {"friends_unblock", Unblock},
    {"friends_sendGameInvite", SendGameInvite},
    {"friends_fetchPendingGameInvites", FetchPendingGameInvites},
    {"friends_respondGameInvite", RespondGameInvite},
    {"friends_registerPushToken", RegisterPushToken},
    {"friends_unregisterPushToken", UnregisterPushToken},
};

void NotePresence(const Call& call) {
    // A player already noted in this second costs no further write.
    if (call.me.seen == call.Seconds()) return;
    try {
        call.database.Run("UPDATE players SET seen = $2 WHERE id = $1", {call.me.id, call.Seconds()});
        // Comes after the row, so that a failed write leaves the card as it was.
        call.cards.NoteSeen(call.me.id, call.Seconds());
    } catch (const DatabaseError&) {
        LogWarning(Describe());  // with a full disk one still gets to see one's friends
    }
}

}  // namespace

std::string CallFunction(std::string_view name, const Call& call) {
    const auto found = std::ranges::find_if(kFunctions, [&](const auto& function) { return function.first == name; });
    if (found == std::end(kFunctions)) throw Refusal{Refused::NotFound, "there is no such function"};
    // Stands before NotePresence, so that a refused uid changes no row.
    if (call.data.Text("uid") != call.me.uid) throw Refusal{Refused::PermissionDenied, "that is another player's uid"};
    NotePresence(call);
    if (const Order* order = std::get_if<Order>(&found->second)) {
        (*order)(call);
        return R"({"result":{}})";
    }
    const std::string result = std::get<Question>(found->second)(call);
    std::string answer = R"({"result":)";
    // For a result of 60000 bytes this reserves 60011: ten for the opening and one for the
    // bracket.
    answer.reserve(answer.size() + result.size() + 1);  // or the last bracket would double a long one
    answer.append(result).push_back('}');
    return answer;
}

}  // namespace quenrel::server
