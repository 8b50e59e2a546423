#include "Game/Social/Friends/FirebaseFriendsBackend.h"

#include "Engine/Async/Workers.h"
#include "Engine/Base/Text.h"
#include "Game/Social/Friends/FriendsMessages.h"

namespace quenrel {

namespace {

using enum FriendsBackendError;
using Result = IFriendsBackend::Result;

nlohmann::json Pair(const std::string& myUid, const std::string& otherUid) {
    return {{"uid", myUid}, {"otherUid", otherUid}};
}

std::string NormalizeDisplayName(std::string_view displayName) {
    std::string name(Trim(displayName));
    name.erase(std::unique(name.begin(), name.end(), [](char a, char b) { return a == ' ' && b == ' '; }), name.end());
    return name;
}

}  // namespace

Task<FriendsBackendSnapshot> FirebaseFriendsBackend::FetchSnapshotAsync(std::string myUid, CancelToken ct) {
    nlohmann::json answer = co_await _callable->CallAsync("friends_fetchSnapshot", {{"uid", myUid}}, ct);
    // With many friends, going through the answer and freeing it take longer than a frame.
    co_return co_await Background([answer = std::move(answer)] { return ParseSnapshot(answer); });
}

Task<> FirebaseFriendsBackend::UpdateMyPublicProfileAsync(std::string myUid, std::string displayName, CancelToken ct) {
    if (IsBlank(myUid)) co_return;
    co_await _callable->CallAsync("friends_updateMyPublicProfile", {{"uid", myUid}, {"displayName", displayName}}, ct);
}

Task<> FirebaseFriendsBackend::TouchPresenceAsync(std::string myUid, CancelToken ct) {
    if (!IsBlank(myUid)) co_await _callable->CallAsync("friends_touchPresence", {{"uid", myUid}}, ct);
}

Task<> FirebaseFriendsBackend::SetCustomDisplayNameAsync(std::string myUid, std::string displayName, CancelToken ct) {
    if (IsBlank(myUid)) throw std::runtime_error("User is not signed in.");
    const std::string name = NormalizeDisplayName(displayName);
    if (name.empty()) throw std::runtime_error("Display name is empty.");
    co_await _callable->CallAsync("friends_setCustomDisplayName", {{"uid", myUid}, {"displayName", name}}, ct);
}

Task<std::vector<GameInviteBackendEntry>> FirebaseFriendsBackend::FetchPendingGameInvitesAsync(std::string myUid,
                                                                                               CancelToken ct) {
    auto invites =
        ParseGameInvites(co_await _callable->CallAsync("friends_fetchPendingGameInvites", {{"uid", myUid}}, ct));
    std::erase_if(invites, [](const GameInviteBackendEntry& invite) { return invite.FromUid.empty(); });
    co_return invites;
}

Result FirebaseFriendsBackend::SendFriendRequestAsync(std::string myUid, std::string targetUid, CancelToken ct) {
    FriendsBackendOpResult result =
        co_await CallOp("friends_sendRequest", Pair(myUid, targetUid),
                        {.alreadyExists = RequestAlreadySent, .notFound = CodeNotFound}, ct);
    const bool saysFriends = ToLowerInvariant(result.Message).find("already friends") != std::string::npos;
    if (result.Error == RequestAlreadySent && saysFriends) result.Error = AlreadyFriends;
    co_return result;
}

Result FirebaseFriendsBackend::CancelOutgoingRequestAsync(std::string myUid, std::string targetUid, CancelToken ct) {
    return CallOp("friends_cancelOutgoing", Pair(myUid, targetUid), {}, ct);
}

Result FirebaseFriendsBackend::AcceptIncomingRequestAsync(std::string myUid, std::string fromUid, CancelToken ct) {
    return CallOp("friends_acceptIncoming", Pair(myUid, fromUid), {.alreadyExists = AlreadyFriends}, ct);
}

Result FirebaseFriendsBackend::DeclineIncomingRequestAsync(std::string myUid, std::string fromUid, CancelToken ct) {
    return CallOp("friends_declineIncoming", Pair(myUid, fromUid), {}, ct);
}

Result FirebaseFriendsBackend::RemoveFriendAsync(std::string myUid, std::string friendUid, CancelToken ct) {
    return CallOp("friends_removeFriend", Pair(myUid, friendUid),
                  {.alreadyExists = AlreadyFriends, .notFound = AlreadyFriends}, ct);
}

Result FirebaseFriendsBackend::BlockAsync(std::string myUid, std::string targetUid, CancelToken ct) {
    return CallOp("friends_block", Pair(myUid, targetUid), {.alreadyExists = Blocked, .notFound = CodeNotFound}, ct);
}

Result FirebaseFriendsBackend::UnblockAsync(std::string myUid, std::string targetUid, CancelToken ct) {
    return CallOp("friends_unblock", Pair(myUid, targetUid), {.notFound = Blocked}, ct);
}

Result FirebaseFriendsBackend::SendGameInviteAsync(std::string myUid, std::string friendUid, std::string inviteCode,
                                                   std::string password, std::string roomName, std::string drawingId,
                                                   CancelToken ct) {
    const GameInviteVM room{
        .InviteCode = inviteCode, .Password = password, .DrawingId = drawingId, .RoomName = roomName};
    return CallOp("friends_sendGameInvite", InvitePayload(myUid, friendUid, room), {.alreadyExists = NetworkError}, ct);
}

Result FirebaseFriendsBackend::RespondGameInviteAsync(std::string myUid, std::string inviteId,
                                                      GameInviteResponse response, CancelToken ct) {
    return CallOp("friends_respondGameInvite", ResponsePayload(myUid, inviteId, response),
                  {.alreadyExists = NetworkError}, ct);
}

Result FirebaseFriendsBackend::CallOp(std::string function, nlohmann::json payload, Meaning meaning, CancelToken ct) {
    try {
        co_await _callable->CallAsync(function, std::move(payload), ct);
        co_return FriendsBackendOpResult::Ok();
    } catch (const FirebaseCallableException& refusal) {
        const std::pair<std::string_view, FriendsBackendError> errors[] = {
            {"Unauthenticated", NotSignedIn},       {"InvalidArgument", InvalidArgument},
            {"PermissionDenied", PermissionDenied}, {"ResourceExhausted", RateLimited},
            {"FailedPrecondition", Blocked},        {"AlreadyExists", meaning.alreadyExists},
            {"NotFound", meaning.notFound}};
        for (const auto& [category, error] : errors) {
            if (refusal.Is(category)) co_return FriendsBackendOpResult::Fail(error, refusal.what());
        }
        co_return FriendsBackendOpResult::Fail(NetworkError, refusal.what());
    } catch (...) {
        co_return FriendsBackendOpResult::Fail(Unknown, Describe());
    }
}

}  // namespace quenrel
