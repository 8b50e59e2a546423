/*
 * Keeps one entry for each seat taken by another player and turns room events into changes of that
 * entry. People can come, go and return under the same seat, so entries are found by seat on
 * arrival and by player number for messages. Nothing is ever removed: who leaves or is reported is
 * only flagged, which keeps each Index equal to its position. Every accepted change ends in
 * Changed, so listeners need only redraw the entry they are given.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeOpponents.h"

#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeDrawingSnapshotDto.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

// The order matters. Present players come first, then absent ones whose strokes are in the
// snapshot, and only then the stats, because stats for an unknown player are dropped. The same
// handlers serve the later events.
RealtimeOpponents::RealtimeOpponents(IRealtimeMultiplayerService& realtime,
                                     RealtimeProgressRecoveryCache& progressMemory, MakeDisplay makeDisplay)
    : _realtime(realtime), _progressMemory(progressMemory), _makeDisplay(std::move(makeDisplay)) {
    if (const RealtimeRoom* room = realtime.CurrentRoom()) {
        for (const auto& [actor, player] : room->Players) {
            if (actor != realtime.LocalActorNumber()) OnPlayerEntered(player);
        }
    }
    OnDrawingSnapshotApplied(realtime.BuildDrawingSnapshot());
    for (const auto& [_, stats] : realtime.GetAllStats()) OnRemoteDrawStatsReceived(stats);
    realtime.OnPlayerEnteredRoomEvent.Subscribe(this, &RealtimeOpponents::OnPlayerEntered);
    realtime.OnPlayerLeftRoomEvent.Subscribe(this, &RealtimeOpponents::OnPlayerLeft);
    realtime.OnProgressReceived.Subscribe(this, &RealtimeOpponents::OnRemoteProgress);
    realtime.OnDrawStatsReceived.Subscribe(this, &RealtimeOpponents::OnRemoteDrawStatsReceived);
    realtime.OnDrawingSnapshotApplied.Subscribe(this, &RealtimeOpponents::OnDrawingSnapshotApplied);
}

// The realtime service outlives this object and would otherwise call into a destroyed one.
RealtimeOpponents::~RealtimeOpponents() {
    _realtime.OnPlayerEnteredRoomEvent.UnsubscribeAll(this);
    _realtime.OnPlayerLeftRoomEvent.UnsubscribeAll(this);
    _realtime.OnProgressReceived.UnsubscribeAll(this);
    _realtime.OnDrawStatsReceived.UnsubscribeAll(this);
    _realtime.OnDrawingSnapshotApplied.UnsubscribeAll(this);
}

// Takes away the displays only. The entries stay, with names, progress and stats.
void RealtimeOpponents::RemoveDisplays() {
    for (const RealtimeOpponent& opponent : _all) {
        if (opponent.Viz) opponent.Viz->RemoveVisualizer();
    }
}

RealtimeOpponent* RealtimeOpponents::Find(int player) {
    const auto found = std::ranges::find(_all, player, &RealtimeOpponent::Player);
    return found == _all.end() ? nullptr : &*found;
}

// A seat keeps its entry while the player in it may change, so this finds the entry that a
// newcomer takes over.
RealtimeOpponent* RealtimeOpponents::InSeat(int seat) {
    const auto found = std::ranges::find(_all, seat, &RealtimeOpponent::Seat);
    return found == _all.end() ? nullptr : &*found;
}

// --- coming and going ---------------------------------------------------------------------------------------------

void RealtimeOpponents::Add(const RealtimePlayer& player) {
    RealtimeOpponent& added = _all.emplace_back();
    added.Viz = _makeDisplay();
    // Counted after the new entry is in, so the first one gets 0.
    added.Index = static_cast<int>(_all.size()) - 1;
    added.Seat = player.Seat;
    if (added.Viz) added.Viz->Initialize(&_realtime, player.Number, added.Index);
}

// Serves a newcomer, a returning player and an absent member found in a snapshot. The seat decides
// whether an entry is reused, and the player number decides whether its progress and stats still
// hold.
void RealtimeOpponents::OnPlayerEntered(const RealtimePlayer& player) {
    if (!InSeat(player.Seat)) Add(player);
    RealtimeOpponent& opponent = *InSeat(player.Seat);
    // Set before the lookup below, which needs the number and the id together.
    opponent.PlayerId = PropertyText(player.CustomProperties, PlayerKeys::PlayerId);
    // The same player coming back skips this block and keeps progress, stats and a report.
    // Somebody else in the seat starts from their remembered progress, or from 0, and without
    // stats.
    if (std::exchange(opponent.Player, player.Number) != player.Number) {
        opponent.Progress = _progressMemory.TryGet(player.Number, opponent.PlayerId).value_or(0);
        opponent.Stats.reset();
        if (opponent.Viz) opponent.Viz->SetPlayer(player.Number);
        // It was a guest who was reported, and whose seat it is has come back.
        const bool isToBeSeen = !player.IsGuest && !_reported.contains(player.Number);
        // The test comes first for a reason: were the flag exchanged before it, a guest taking
        // over the seat would lift the report.
        if (isToBeSeen && std::exchange(opponent.IsReported, false) && opponent.Viz) {
            opponent.Viz->Enable();
            opponent.Viz->Initialize(&_realtime, player.Number, opponent.Index);
        }
    }
    // A blank name for player 3 becomes "Player_3".
    opponent.Name = IsBlank(player.NickName) ? "Player_" + std::to_string(player.Number) : player.NickName;
    // A member without an actor number is known to the room but not connected, so the entry starts
    // out as left.
    opponent.HasLeft = player.ActorNumber == 0;
    Changed.Raise(opponent);
}

void RealtimeOpponents::OnPlayerLeft(const RealtimePlayer& player) {
    RealtimeOpponent* opponent = Find(player.Number);
    if (!opponent) return;
    opponent->HasLeft = true;
    // Changed comes before Left, so the row is already marked when the banner is queued.
    Changed.Raise(*opponent);
    Left.Raise(*opponent);
}

// Hides one player for the rest of the match. Later progress and stats from them are ignored, and
// a second report does nothing.
void RealtimeOpponents::Report(int player) {
    RealtimeOpponent* opponent = Find(player);
    if (!opponent || std::exchange(opponent->IsReported, true)) return;
    // The flag belongs to the entry and can be cleared when the seat changes hands. This set
    // remembers the player, so that their own return does not lift the report.
    _reported.insert(player);
    if (opponent->Viz) opponent->Viz->Disable(true);
    opponent->Progress = 0;
    opponent->Stats.reset();
    Changed.Raise(*opponent);
}

// --- what they say ------------------------------------------------------------------------------------------------

void RealtimeOpponents::OnRemoteProgress(int player, float progress) {
    RealtimeOpponent* opponent = Find(player);
    if (!opponent || opponent->IsReported) return;
    // The value comes over the network, so it is brought into 0 to 1: 1.2 is kept as 1. It is then
    // stored for the case that the player's seat changes hands and they return.
    opponent->Progress = Clamp01(progress);
    _progressMemory.Store(player, opponent->PlayerId, opponent->Progress);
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

// Who is away just now, or has finished and gone: their part belongs to the picture all the same.
void RealtimeOpponents::OnDrawingSnapshotApplied(const RealtimeDrawingSnapshotDto& drawn) {
    // Without a room no owner can be looked up, and nobody is added.
    const RealtimeRoom* room = _realtime.CurrentRoom();
    for (const FinalStrokeData& stroke : drawn.strokes) {
        const RealtimePlayer* owner = room ? room->FindMember(stroke.actorNumber) : nullptr;
        const bool isOurs = stroke.actorNumber == _realtime.LocalPlayer().Number;
        // An owner usually has many strokes. The first one adds the entry, and the seat check
        // skips the others.
        if (owner && !isOurs && !InSeat(owner->Seat)) OnPlayerEntered(*owner);
    }
}

}  // namespace quenrel
