#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeOpponents.h"

#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeDrawingSnapshotDto.h"

namespace quenrel {

RealtimeOpponents::RealtimeOpponents(IRealtimeMultiplayerService& realtime,
                                     RealtimeProgressRecoveryCache& progressMemory, MakeDisplay makeDisplay)
    : _realtime(realtime), _progressMemory(progressMemory), _makeDisplay(std::move(makeDisplay)) {
    if (const RealtimeRoom* room = realtime.CurrentRoom()) {
        for (const auto& [actor, _] : room->Players) {
            if (realtime.Seats().Sits(actor)) OnSeatTaken(*realtime.Seats().Find(actor));
        }
    }
    OnDrawingSnapshotApplied(realtime.BuildDrawingSnapshot());
    realtime.OnSeatTaken.Subscribe(this, &RealtimeOpponents::OnSeatTaken);
    realtime.OnPlayerLeftRoomEvent.Subscribe(this, &RealtimeOpponents::OnPlayerLeft);
    realtime.OnProgressReceived.Subscribe(this, &RealtimeOpponents::OnRemoteProgress);
    realtime.OnDrawStatsReceived.Subscribe(this, &RealtimeOpponents::OnRemoteDrawStatsReceived);
    realtime.OnDrawingSnapshotApplied.Subscribe(this, &RealtimeOpponents::OnDrawingSnapshotApplied);
}

RealtimeOpponents::~RealtimeOpponents() {
    _realtime.OnSeatTaken.UnsubscribeAll(this);
    _realtime.OnPlayerLeftRoomEvent.UnsubscribeAll(this);
    _realtime.OnProgressReceived.UnsubscribeAll(this);
    _realtime.OnDrawStatsReceived.UnsubscribeAll(this);
    _realtime.OnDrawingSnapshotApplied.UnsubscribeAll(this);
}

void RealtimeOpponents::RemoveDisplays() {
    for (const RealtimeOpponent& opponent : _all) {
        if (opponent.Viz) opponent.Viz->RemoveVisualizer();
    }
}

RealtimeOpponent* RealtimeOpponents::Find(int actorNumber) {
    const RoomSeats& seats = _realtime.Seats();
    const auto found = std::ranges::find_if(_all, [&](const RealtimeOpponent& opponent) {
        return seats.PlayerOf(opponent.ActorNumber) == seats.PlayerOf(actorNumber);
    });
    return found == _all.end() ? nullptr : &*found;
}

RealtimeOpponent& RealtimeOpponents::InSeat(const RoomSeats::Player& player) {
    const auto known = std::ranges::find(_all, player.Seat, &RealtimeOpponent::Seat);
    if (known != _all.end()) return *known;
    RealtimeOpponent& added = _all.emplace_back();
    added.Viz = _makeDisplay();
    added.Index = static_cast<int>(_all.size()) - 1;
    added.Seat = player.Seat;
    if (added.Viz) added.Viz->Initialize(&_realtime, player.ActorNumber, added.Index);
    return added;
}

// --- coming and going ---------------------------------------------------------------------------------------------

void RealtimeOpponents::OnSeatTaken(const RoomSeats::Player& player) {
    const int actor = player.ActorNumber;
    if (_realtime.Seats().IsLocal(actor)) return;
    RealtimeOpponent& opponent = InSeat(player);
    if (_realtime.Seats().PlayerOf(opponent.ActorNumber) != player.FirstActorNumber) {
        opponent.Progress = _progressMemory.TryGet(actor, player.Id).value_or(0);
        opponent.Stats.reset();
    }
    _progressMemory.RemoveActor(std::exchange(opponent.ActorNumber, actor));
    if (opponent.Viz) opponent.Viz->RebindActorNumber(actor);
    opponent.PlayerId = player.Id;
    opponent.Name = IsBlank(player.Name) ? "Player_" + std::to_string(actor) : player.Name;
    opponent.HasLeft = !_realtime.CurrentRoom() || !_realtime.CurrentRoom()->FindPlayer(actor);
    _progressMemory.Store(actor, opponent.PlayerId, opponent.Progress);
    Changed.Raise(opponent);
}

void RealtimeOpponents::OnPlayerLeft(const RealtimePlayer& player) {
    RealtimeOpponent* opponent = Find(player.ActorNumber);
    if (!opponent || opponent->ActorNumber != player.ActorNumber) return;  // back already under another number
    opponent->HasLeft = true;
    Changed.Raise(*opponent);
    Left.Raise(*opponent);
}

void RealtimeOpponents::Report(int actorNumber) {
    RealtimeOpponent* opponent = Find(actorNumber);
    if (!opponent || std::exchange(opponent->IsReported, true)) return;
    if (opponent->Viz) opponent->Viz->Disable(true);
    opponent->Progress = 0;
    opponent->Stats.reset();
    Changed.Raise(*opponent);
}

// --- what they say ------------------------------------------------------------------------------------------------

void RealtimeOpponents::OnRemoteProgress(int actorNumber, float progress) {
    RealtimeOpponent* opponent = Find(actorNumber);
    if (!opponent || opponent->IsReported) return;
    opponent->Progress = Clamp01(progress);
    _progressMemory.Store(actorNumber, opponent->PlayerId, opponent->Progress);
    Changed.Raise(*opponent);
}

void RealtimeOpponents::OnRemoteDrawStatsReceived(const DrawStatsDTO& stats) {
    RealtimeOpponent* opponent = Find(stats.actorNumber);
    if (!opponent || opponent->IsReported) return;
    opponent->Stats = stats;
    opponent->Progress = 1;  // their last word on it may have been held back, or said while we were away
    if (opponent->Viz) opponent->Viz->CompleteAndPlayFinalAnimation();
    Changed.Raise(*opponent);
}

// --- what they drew while we did not look -------------------------------------------------------------------------

void RealtimeOpponents::OnDrawingSnapshotApplied(const RealtimeDrawingSnapshotDto& snapshot) {
    const RoomSeats& seats = _realtime.Seats();
    for (const RealtimeFinalStrokeSnapshotItemDto& item : snapshot.strokes) {
        if (seats.IsLocal(item.actorNumber)) continue;
        const int seat = seats.SeatOf(item.actorNumber);
        // Who is away just now, or has finished and gone: their part belongs to the picture all the same.
        if (std::ranges::count(_all, seat, &RealtimeOpponent::Seat) == 0) OnSeatTaken(*seats.SitterIn(seat));
        const auto owner = std::ranges::find(_all, seat, &RealtimeOpponent::Seat);
        if (owner != _all.end() && owner->Viz) owner->Viz->RestoreFinalStroke(item.stroke);
    }
    for (const auto& [actor, plan] : snapshot.plans) {
        if (RealtimeOpponent* owner = Find(actor); owner && owner->Viz) owner->Viz->SetFinalAnimationPlan(&plan);
    }
    // Only now: a restored stroke brings its picture to rest.
    for (const DrawStatsDTO& stats : snapshot.stats) OnRemoteDrawStatsReceived(stats);
}

}  // namespace quenrel
