/*
 * Looks for a room by its name, in the selected region if there is one, and otherwise through a
 * list until a region gives a definite answer. An attempt names its region, switches the service
 * there and then asks for the room. Attempts run one after another, because they share one service
 * that is moved between regions.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/RoomScan.h"

#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/RegionFinder.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

namespace {

using Outcome = JoinScanOutcome;

constexpr double kPauseSeconds = 0.35, kPauseAfterTroubleSeconds = 0.8;

bool IsDefinite(Outcome outcome) {
    return outcome == Outcome::Success || outcome == Outcome::WrongPassword || outcome == Outcome::RoomStarted;
}

}  // namespace

Task<Outcome> RoomScan::TryJoinRoomAutoScanAsync(std::string roomName, std::string password, CancelToken ct) {
    if (_regions->HasExplicitSelection()) {
        const Outcome outcome = co_await AttemptJoinInRegionAsync(_regions->SelectedRegion(), roomName, password, ct);
        if (IsDefinite(outcome)) co_return outcome;
        // Asked again, because the attempt may have ended the selection. If it still stands, even
        // a timeout is told as NotFound and no other region is tried.
        if (_regions->HasExplicitSelection()) co_return Outcome::NotFound;
        // The server has no such region.
    }
    std::vector<std::string> order = co_await _regions->GetJoinOrderAsync(ct);
    // This bounds the search: 15 regions that use up their 9 seconds and pause 0.8 take 147
    // seconds, switching not counted.
    order.resize(std::min(order.size(), MaxRegions));
    for (const std::string& region : order) {
        if (!_lifecycle->IsPlayerWithUs()) co_return Outcome::Cancelled;
        const Outcome outcome = co_await AttemptJoinInRegionAsync(region, roomName, password, ct);
        const bool wasTrouble = outcome == Outcome::OtherFail || outcome == Outcome::Timeout;
        // The pause comes before the outcome is looked at, so a success too is told 0.35 seconds
        // later.
        co_await Delay(wasTrouble ? kPauseAfterTroubleSeconds : kPauseSeconds, ct);
        if (IsDefinite(outcome)) co_return outcome;
    }
    co_return Outcome::NotFound;
}

Task<Outcome> RoomScan::AttemptJoinInRegionAsync(std::string region, std::string roomName, std::string password,
                                                 CancelToken ct) {
    ct.ThrowIfCancelled();
    OnTryingRegion.Raise(region);
    try {
        if (!co_await _realtime->SwitchRegionAsync(region, ct)) co_return Outcome::Timeout;
    } catch (const std::exception&) {
        // Caught here, so that one region out of reach doesn't end the whole scan. The check at
        // the top stands outside the try and does end it.
        co_return ct.IsCancelled() ? Outcome::Cancelled : Outcome::OtherFail;
    }
    const auto join = [&] { _realtime->JoinRoom(roomName, password); };
    co_return (co_await AskForRoomAsync(_realtime, join, SecondsPerRegion, ct)).outcome;
}

}  // namespace quenrel
