/*
 * Carries out one request to enter a room and turns whatever goes wrong into a text for the
 * player. RunAsync follows request.way: the create and invite ways bring back a whole RoomAnswer,
 * the search by name just an outcome. It also catches what these ways throw and makes answers of
 * that, so that Explain is the one place where a failure becomes words. Meanwhile the phases of
 * the region finder and the regions of the scan pass through OnPhase.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/RoomRequests.h"

#include "Engine/Base/Text.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RealtimeRoom.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::MultiplayerRoom;
using Outcome = JoinScanOutcome;
using Way = RoomRequest::Way;

// The server's own words are English. Raw, because the sentence around it puts Arabic in order.
std::string WhyRefused(const RoomAnswer& answer, const ILocalizationService& texts) {
    // The code has to be there, as it is read without a check; Explain comes here after it has
    // returned for answers without one.
    switch (static_cast<RoomRefusal>(*answer.code)) {
        case RoomRefusal::Taken:
            return texts.GetRaw(Keys::ErrorRoomNameTaken, answer.message);
        case RoomRefusal::Full:
            return texts.GetRaw(Keys::ErrorRoomFull, answer.message);
        case RoomRefusal::Limit:
            return texts.GetRaw(LocKeys::Friends::RateLimited, answer.message);
        default:
            return answer.message;
    }
}

}  // namespace

RoomRequests::RoomRequests(IRealtimeMultiplayerService* realtime, RegionFinder* regions,
                           ILocalizationService* localization, IAppLifecycleState* lifecycle)
    : _realtime(realtime), _regions(regions), _localization(localization), _scan(realtime, regions, lifecycle) {
    _regions->OnPhase.Subscribe(this, [this](const std::string& text) { OnPhase.Raise(text); });
    // The scan tells a bare region, so the sentence is made here: "eu" becomes "Finding room…
    // (EU)" with the English text.
    _scan.OnTryingRegion.Subscribe(this, [this](const std::string& region) {
        OnPhase.Raise(_localization->Format(Keys::OverlayFindingRoomRegion, "Finding room… ({region})",
                                            {{"region", ToUpperInvariant(region)}}));
    });
}

// The request comes by value, so that the coroutine keeps its own copy while it waits, even if the
// caller's is gone.
Task<std::optional<std::string>> RoomRequests::RunAsync(RoomRequest request, CancelToken ct) {
    RoomAnswer answer;
    try {
        if (request.way == Way::Create) {
            answer = co_await CreateAsync(request, ct);
        } else if (request.way == Way::JoinByInvite) {
            answer = co_await JoinByInviteAsync(request, ct);
        } else {
            // The scan tells no code and no message, so Explain has to find its text by the
            // outcome alone.
            answer.outcome = co_await _scan.TryJoinRoomAutoScanAsync(request.roomName, request.password, ct);
        }
    } catch (const Cancelled&) {
        // Explain has no case for Timeout, so this ends in its default, the text about regions.
        answer.outcome = Outcome::Timeout;  // on the way to a region
    } catch (const std::exception& error) {
        // The code -1 stands in for a missing one and leads Explain to the sentence with code and
        // message. A failed create then begins with "Create failed (-1): ".
        answer = {Outcome::OtherFail, error.what(), -1};
    }
    if (answer.outcome == Outcome::Success) co_return std::nullopt;
    co_return Explain(answer, request.way);
}

Task<RoomAnswer> RoomRequests::CreateAsync(RoomRequest request, CancelToken ct) {
    // The way to the region can be given up for two reasons, and this source joins them: 20
    // seconds have passed, or the caller's token was cancelled.
    const CancelSource limit;
    limit.CancelAfter(SecondsForRegion);
    const CancelRegistration givenUp = ct.OnCancel([limit] { limit.Cancel(); });
    co_await _regions->GoToRegionForNewRoomAsync(limit.Token());
    // The wait may come back without throwing although the caller has given up. Without this
    // check, a phase would still be told and a room created that nobody waits for.
    ct.ThrowIfCancelled();

    OnPhase.Raise(_localization->Get(Keys::StatusCreatingRoom, "Creating room…"));
    // This refers to the request in the coroutine's frame. Awaiting the answer below keeps that
    // frame alive; handing the task on without awaiting it would leave the references dangling.
    const auto create = [&] {
        // maxPlayers has to lie between 0 and 255, because the cast keeps the lowest eight bits:
        // 260 would become 4.
        _realtime->CreateRoom(request.roomName, static_cast<uint8_t>(request.maxPlayers), request.password,
                              request.isPublic, request.drawingId, request.forceSameDrawing);
    };
    co_return co_await AskForRoomAsync(_realtime, create, SecondsForAnswer, ct);
}

// The code names its region, and the service goes there by itself.
Task<RoomAnswer> RoomRequests::JoinByInviteAsync(RoomRequest request, CancelToken ct) {
    OnPhase.Raise(_localization->Get(Keys::StatusJoiningInvite, "Joining by invite…"));
    const auto join = [&] { _realtime->JoinRoomByInvite(request.inviteCode, request.password); };
    co_return co_await AskForRoomAsync(_realtime, join, SecondsForAnswer, ct);
}

// Sorts by outcome first. OtherFail alone goes on past the switch, where the code and the message
// decide. Success doesn't come here, since RunAsync has returned by then.
std::string RoomRequests::Explain(const RoomAnswer& answer, Way way) const {
    const ILocalizationService& texts = *_localization;
    switch (answer.outcome) {
        case Outcome::WrongPassword:
            return texts.Get(Keys::ErrorWrongPassword, "Wrong password");
        case Outcome::RoomStarted:
            return texts.Get(Keys::ErrorRoomAlreadyStarted, "Room already started");
        case Outcome::NotFound:
            // Who searched by name is pointed to the invite; the other ways share the second text.
            if (way == Way::JoinByName)
                return texts.Get(Keys::ErrorRoomNotFoundTryInvite, "Room not found. Try using the invite link/code.");
            return texts.Get(Keys::ErrorRoomNotFoundJoin,
                             "Room not found. Check the room name or use the invite code.");
        case Outcome::Cancelled:
            return "";
        case Outcome::OtherFail:
            break;
        default:
            return texts.Get(Keys::StatusErrorConnectionIssue,
                             "Could not determine available regions. Please try again.");
    }
    // Without a code the sentence below would have a hole, so the message stands alone, or a
    // general text if it is blank.
    if (!answer.code)
        return IsBlank(answer.message) ? texts.Get(Keys::ErrorUnknown, "Something went wrong") : answer.message;
    const TextArgs failure{{"code", std::to_string(*answer.code)}, {"msg", WhyRefused(answer, texts)}};
    return way == Way::Create ? texts.Format(Keys::ErrorCreateFailedTemplate, "Create failed ({code}): {msg}", failure)
                              : texts.Format(Keys::ErrorJoinFailedTemplate, "Join failed ({code}): {msg}", failure);
}

}  // namespace quenrel
