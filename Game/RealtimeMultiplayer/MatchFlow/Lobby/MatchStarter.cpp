#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/MatchStarter.h"

#include "Engine/Base/Time.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/KnownRoom.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/ReadyMarks.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RoomClient.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RealtimePartAssignmentService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

namespace {

constexpr double kSecondsToAccept = 5, kSecondsBetweenLooks = 0.1;

// A seat has one part, whoever sits there: the one that was dealt to its owner (by their own number), or for who came
// after the start the next that is left. What was dealt to somebody who had gone by then is left too: they come back as
// somebody new, and the others can't tell who they were.
int PartOfSeat(int seat, const RealtimeRoom& room, std::map<int, int> dealt, int totalParts) {
    const std::map<int, int> seats = room.SeatsByOwner();
    std::erase_if(dealt, [&seats](const auto& entry) { return !seats.contains(entry.first); });
    const auto isLeft = [&dealt](int part) {
        return std::ranges::none_of(dealt, [part](const auto& entry) { return entry.second == part; });
    };
    for (const auto [owner, theirs] : seats) {
        int next = 0;
        while (next < totalParts && !isLeft(next)) ++next;
        if (next == totalParts) next = static_cast<int>(dealt.size()) % totalParts;  // more players than parts
        const int part = dealt.emplace(owner, next).first->second;
        if (theirs == seat) return part;
    }
    return 0;
}

}  // namespace

// --- the master ------------------------------------------------------------------------------------------------------

void MatchStarter::TryAutoStartIfAllReady() {
    if (IsStarting() || _room->IsStarted() || !_client->IsMasterClient() || !AllPlayersReadyAndCountOk(*_client))
        return;
    RunSafe(StartAsync(_start.Enter()), "[RT Lobby] Starting the match");
}

Task<> MatchStarter::StartAsync(CancelToken cancelled) {
    Outcome outcome = Outcome::Failed;
    try {
        outcome = co_await PreparePartAssignmentAndStartAsync(cancelled);
    } catch (const Cancelled&) {
        co_return;
    } catch (...) {
        LogWarning("[RT Lobby] PreparePartAssignmentAndStartAsync failed: " + Describe());
    }
    if (cancelled.IsCancelled()) co_return;
    _start.Exit();
    // With every mark standing, all would look at "Starting..." and have nothing to press.
    if (outcome != Outcome::Started && AllPlayersReadyAndCountOk(*_client)) SetLocalReady(*_client, false);
    Ended.Raise(outcome);
}

Task<MatchStarter::Outcome> MatchStarter::PreparePartAssignmentAndStartAsync(CancelToken cancelled) {
    bool isRandom = false;
    int version = 0;
    if (!_realtime->PreparePartAssignmentForStart(_room->TotalParts(), true, isRandom, version)) {
        co_return Outcome::CalledOff;
    }
    AcceptPartAssignment();
    if (isRandom) {
        const bool isAccepted = co_await WaitForPartAssignmentAcceptedAsync(cancelled);
        cancelled.ThrowIfCancelled();
        if (!isAccepted) {  // parts by order need nobody's word
            _realtime->PublishOrderPartAssignmentFallback(version);
            AcceptPartAssignment();
        }
    }
    if (!_client->IsMasterClient() || !AllPlayersReadyAndCountOk(*_client)) co_return Outcome::CalledOff;
    _realtime->StartMatch();
    co_return _room->IsStarted() ? Outcome::Started : Outcome::Failed;
}

Task<bool> MatchStarter::WaitForPartAssignmentAcceptedAsync(CancelToken cancelled) {
    const double start = Time::RealNow();
    while (!_realtime->HasAllPlayersAcceptedCurrentPartAssignment()) {
        if (Time::RealNow() - start >= kSecondsToAccept) co_return false;
        co_await Delay(kSecondsBetweenLooks, cancelled);
    }
    co_return true;
}

// --- everybody -------------------------------------------------------------------------------------------------------

void MatchStarter::AcceptPartAssignment() {
    int part = -1, version = 0;
    const bool isAccepted = _realtime->AcceptCurrentPartAssignment(_room->TotalParts(), part, version);
    if (isAccepted && part >= 0 && !_room->IsBackInMatch()) {
        _room->Facts.EntryPayload.localPartIndex = part;
    }
}

void MatchStarter::AcceptPartAssignmentSoon() {
    if (!std::exchange(_isAcceptDue, true)) RunSafe(AcceptLaterAsync(), "[RT Lobby] Accepting a part");
}

Task<> MatchStarter::AcceptLaterAsync() {
    co_await Delay(kSecondsBetweenLooks);
    _isAcceptDue = false;
    AcceptPartAssignment();
}

int MatchStarter::ResolveStableLocalPartIndex() const {
    const MultiplayerLobbyPayload& facts = _room->Facts;
    const int totalParts = _room->TotalParts();
    const auto isPart = [totalParts](int part) { return part >= 0 && part < totalParts; };

    // Whatever any member has written into the room since.
    if (_room->IsBackInMatch() && isPart(facts.EntryPayload.localPartIndex)) return facts.EntryPayload.localPartIndex;
    if (int part = -1; _realtime->TryResolveAssignedPartIndex(totalParts, part) && isPart(part)) return part;

    const RealtimeRoom* room = _client->CurrentRoom();
    if (!room) return 0;
    const RealtimePlayer& self = _client->LocalPlayer();
    const KnownRoom::Seat seat = _room->SeatAtStart();
    const std::map<int, int> dealt =
        RealtimePartAssignmentService::TryParsePartMap(PropertyText(room->CustomProperties, RoomKeys::PartMap));
    if (dealt.empty() && seat.player == self.Number) return seat.place % totalParts;
    const int part = PartOfSeat(self.Seat, *room, dealt, totalParts);  // the start came while the player was away
    return isPart(part) ? part : 0;
}

}  // namespace quenrel
