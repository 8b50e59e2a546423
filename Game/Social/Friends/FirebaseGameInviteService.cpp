#include "Game/Social/Friends/FirebaseGameInviteService.h"

#include "Engine/Base/Text.h"
#include "Game/Social/Friends/FriendsMessages.h"

namespace quenrel {

namespace {

using enum GameInviteError;

GameInviteOpResult MapError(const FirebaseCallableException& refusal) {
    constexpr std::pair<std::string_view, GameInviteError> kErrors[] = {
        {"Unauthenticated", NotSignedIn},  {"InvalidArgument", InvalidArgument}, {"PermissionDenied", NotFriends},
        {"NotFound", InviteNotFound},      {"DeadlineExceeded", InviteExpired},  {"FailedPrecondition", InviteExpired},
        {"ResourceExhausted", RateLimited}};
    for (const auto& [category, error] : kErrors) {
        if (refusal.Is(category)) return GameInviteOpResult::Fail(error, refusal.what());
    }
    return GameInviteOpResult::Fail(NetworkError, refusal.what());
}

void LogRefusal(const std::string& operation, const FirebaseCallableException& refusal) {
    LogWarning("[GameInvite] " + operation + " callable failed. Code=" + refusal.Code() +
               ", Message=" + refusal.what());
}

}  // namespace

Task<> FirebaseGameInviteService::InitializeAsync(CancelToken ct) {
    if (IsInitialized()) co_return;
    const std::string uid = co_await _auth->EnsureSignedInAsync(ct);
    if (IsBlank(uid)) throw std::runtime_error("[GameInvite] Auth returned empty uid.");
    _isInitialized = true;
}

Task<GameInviteOpResult> FirebaseGameInviteService::SendGameInviteAsync(std::string toUid, std::string inviteCode,
                                                                        std::string password, std::string drawingId,
                                                                        std::string roomName, CancelToken ct) {
    if (IsBlank(toUid)) co_return GameInviteOpResult::Fail(InvalidArgument, "targetUid is empty.");
    if (IsBlank(inviteCode)) co_return GameInviteOpResult::Fail(InvalidArgument, "inviteCode is empty.");
    co_await InitializeAsync(ct);
    try {
        const GameInviteVM room{
            .InviteCode = inviteCode, .Password = password, .DrawingId = drawingId, .RoomName = roomName};
        co_await _callable->CallAsync("friends_sendGameInvite", InvitePayload(MyUid(), toUid, room), ct);
        co_return GameInviteOpResult::Ok();
    } catch (const FirebaseCallableException& refusal) {
        co_return MapError(refusal);
    } catch (...) {
        LogException("[GameInvite] SendGameInviteAsync failed");
        co_return GameInviteOpResult::Fail(Unknown, Describe());
    }
}

Task<std::vector<GameInviteVM>> FirebaseGameInviteService::FetchPendingGameInvitesAsync(CancelToken ct) {
    co_await InitializeAsync(ct);
    try {
        co_return ParseGameInvites(
            co_await _callable->CallAsync("friends_fetchPendingGameInvites", {{"uid", MyUid()}}, ct));
    } catch (const FirebaseCallableException& refusal) {
        LogRefusal("FetchPendingGameInvitesAsync", refusal);
    } catch (...) {
        LogWarning("[GameInvite] FetchPendingGameInvitesAsync failed: " + Describe());
    }
    co_return std::vector<GameInviteVM>();
}

Task<GameInviteOpResult> FirebaseGameInviteService::RespondGameInviteAsync(std::string inviteId, bool accepted,
                                                                           CancelToken ct) {
    if (IsBlank(inviteId)) co_return GameInviteOpResult::Fail(InvalidArgument, "inviteId is empty.");
    co_await InitializeAsync(ct);
    try {
        const auto response = accepted ? GameInviteResponse::Accepted : GameInviteResponse::Declined;
        const nlohmann::json answer = co_await _callable->CallAsync("friends_respondGameInvite",
                                                                    ResponsePayload(MyUid(), inviteId, response), ct);
        LogInfo("[GameInvite] RespondGameInviteAsync success. Raw response: " + answer.dump());
        co_return GameInviteOpResult::Ok();
    } catch (const FirebaseCallableException& refusal) {
        LogRefusal("RespondGameInviteAsync", refusal);
        co_return MapError(refusal);
    } catch (...) {
        LogException("[GameInvite] RespondGameInviteAsync failed");
        co_return GameInviteOpResult::Fail(Unknown, Describe());
    }
}

}  // namespace quenrel
