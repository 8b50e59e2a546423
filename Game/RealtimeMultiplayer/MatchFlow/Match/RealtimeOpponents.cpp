#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeOpponents.h"

#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeDrawingSnapshotDto.h"

namespace quenrel {

namespace {

constexpr size_t kMostOpponents = 3;

std::string NameOrNumber(const std::string& name, int actorNumber) {
    return IsBlank(name) ? "Player_" + std::to_string(actorNumber) : name;
}

std::string NormalizePlayerName(const std::string& name) { return ToLowerInvariant(Trim(name)); }

}  // namespace

RealtimeOpponents::RealtimeOpponents(IRealtimeMultiplayerService& realtime,
                                     RealtimeProgressRecoveryCache& progressMemory, MakeDisplay makeDisplay,
                                     int previousLocalActorNumber)
    : _realtime(realtime),
      _progressMemory(progressMemory),
      _makeDisplay(std::move(makeDisplay)),
      _previousLocalActorNumber(previousLocalActorNumber) {
    if (const RealtimeRoom* room = realtime.CurrentRoom()) {
        for (const auto& [actor, player] : room->Players) OnPlayerEntered(player);
    }
    OnDrawingSnapshotApplied(progressMemory.FinishedParts);
    ShowMissingStrokes();
    realtime.OnPlayerEnteredRoomEvent.Subscribe(this, &RealtimeOpponents::OnPlayerEntered);
    realtime.OnPlayerLeftRoomEvent.Subscribe(this, &RealtimeOpponents::OnPlayerLeft);
    realtime.OnProgressReceived.Subscribe(this, &RealtimeOpponents::OnRemoteProgress);
    realtime.OnDrawStatsReceived.Subscribe(this, &RealtimeOpponents::OnRemoteDrawStatsReceived);
    realtime.OnDrawingSnapshotApplied.Subscribe(this, &RealtimeOpponents::OnDrawingSnapshotApplied);
}

RealtimeOpponents::~RealtimeOpponents() {
    _realtime.OnPlayerEnteredRoomEvent.UnsubscribeAll(this);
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

// --- who is who ---------------------------------------------------------------------------------------------------

bool RealtimeOpponents::IsLocalPlayer(int actorNumber, const std::string& playerId) const {
    return actorNumber == _realtime.LocalActorNumber() || actorNumber == _previousLocalActorNumber ||
           (!IsBlank(playerId) && playerId == _realtime.GetLocalRealtimePlayerId());
}

std::string RealtimeOpponents::PlayerIdOf(int actorNumber) const {
    std::string id;
    return _realtime.TryGetPlayerRealtimeId(actorNumber, id) ? id : "";
}

RealtimeOpponent* RealtimeOpponents::Find(int actorNumber) {
    const auto found = std::ranges::find(_all, actorNumber, &RealtimeOpponent::ActorNumber);
    return found == _all.end() ? nullptr : &*found;
}

// The id also tells one who is back before the room has missed them. A name only stands in for one who has left.
RealtimeOpponent* RealtimeOpponents::FindReturning(const std::string& playerId, const std::string& name) {
    auto found = playerId.empty() ? _all.end() : std::ranges::find(_all, playerId, &RealtimeOpponent::PlayerId);
    if (found == _all.end()) {
        found = std::ranges::find_if(_all, [&](const RealtimeOpponent& opponent) {
            return opponent.HasLeft && NormalizePlayerName(opponent.Name) == NormalizePlayerName(name);
        });
    }
    return found == _all.end() ? nullptr : &*found;
}

RealtimeOpponent& RealtimeOpponents::Add(int actorNumber, std::string playerId, std::string name) {
    RealtimeOpponent added;
    added.Viz = _makeDisplay();
    added.Index = static_cast<int>(_all.size());
    added.ActorNumber = actorNumber;
    added.Progress = _progressMemory.TryGet(actorNumber, playerId).value_or(0);
    added.PlayerId = std::move(playerId);
    added.Name = std::move(name);
    if (added.Viz) added.Viz->Initialize(&_realtime, actorNumber, added.Index);
    return _all.emplace_back(std::move(added));
}

// --- coming and going ---------------------------------------------------------------------------------------------

void RealtimeOpponents::OnPlayerEntered(const RealtimePlayer& player) {
    const int actor = player.ActorNumber;
    const std::string id = PlayerIdOf(actor), name = NameOrNumber(player.NickName, actor);
    if (IsLocalPlayer(actor, id)) return;  // the room may still list us as we were before a break
    RealtimeOpponent* opponent = Find(actor);
    if (!opponent) opponent = FindReturning(id, name);
    if (!opponent) opponent = &Add(actor, id, name);

    _progressMemory.RemoveActor(std::exchange(opponent->ActorNumber, actor));
    if (opponent->Viz) opponent->Viz->RebindActorNumber(actor);
    if (!id.empty()) opponent->PlayerId = id;
    opponent->Name = name;
    opponent->HasLeft = false;
    _progressMemory.Store(actor, opponent->PlayerId, opponent->Progress);
    if (!id.empty()) _progressMemory.NamesByPlayerId[id] = name;
    Changed.Raise(*opponent);
}

void RealtimeOpponents::OnPlayerLeft(const RealtimePlayer& player) {
    RealtimeOpponent* opponent = Find(player.ActorNumber);
    if (!opponent) return;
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
    if (opponent->PlayerId.empty()) opponent->PlayerId = PlayerIdOf(actorNumber);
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

void RealtimeOpponents::ShowMissingStrokes() { OnDrawingSnapshotApplied(_realtime.BuildDrawingSnapshot()); }

// Who has finished doesn't come back after a break, and a room that has stood empty remembers nothing. Only a finished
// part is safe to keep: from any other its author may yet take strokes back.
void RealtimeOpponents::KeepFinishedParts() {
    RealtimeDrawingSnapshotDto& kept = _progressMemory.FinishedParts;
    const RealtimeDrawingSnapshotDto room = _realtime.BuildDrawingSnapshot();
    for (const RealtimeOpponent& opponent : _all) {
        const int actor = opponent.ActorNumber;
        if (!opponent.Stats || std::ranges::count(kept.stats, actor, &DrawStatsDTO::actorNumber) > 0) continue;
        kept.stats.push_back(*opponent.Stats);
        for (RealtimeFinalStrokeSnapshotItemDto item : room.strokes) {
            const bool hasTheirId = !opponent.PlayerId.empty() && item.stroke.playerId == opponent.PlayerId;
            if (item.actorNumber != actor && !hasTheirId) continue;
            item.actorNumber = item.stroke.actorNumber = actor;
            kept.strokes.push_back(std::move(item));
        }
    }
}

void RealtimeOpponents::OnDrawingSnapshotApplied(const RealtimeDrawingSnapshotDto& snapshot) {
    for (const RealtimeFinalStrokeSnapshotItemDto& item : snapshot.strokes) {
        FinalStrokeData stroke = item.stroke;
        if (stroke.actorNumber <= 0) stroke.actorNumber = item.actorNumber;
        if (stroke.actorNumber <= 0 || IsLocalPlayer(stroke.actorNumber, stroke.playerId)) continue;
        const RealtimeOpponent* owner = OwnerOf(stroke);
        if (!owner || !owner->Viz || owner->IsReported) continue;
        stroke.actorNumber = owner->ActorNumber;
        owner->Viz->RestoreFinalStroke(stroke);
    }
    // Only now: a restored stroke brings its picture to rest.
    for (const DrawStatsDTO& stats : snapshot.stats) OnRemoteDrawStatsReceived(stats);
}

RealtimeOpponent* RealtimeOpponents::OwnerOf(const FinalStrokeData& stroke) {
    if (RealtimeOpponent* owner = Find(stroke.actorNumber)) return owner;
    if (!IsBlank(stroke.playerId)) {
        const auto owner = std::ranges::find(_all, stroke.playerId, &RealtimeOpponent::PlayerId);
        if (owner != _all.end()) return &*owner;
    }
    if (_all.size() == 1 && (IsBlank(stroke.playerId) || _all.front().PlayerId.empty())) return &_all.front();
    if (IsBlank(stroke.playerId) || _all.size() >= kMostOpponents) return nullptr;

    // Somebody who is away just now, or has finished and gone. Their part belongs to the picture all the same.
    RealtimeOpponent& absent = Add(stroke.actorNumber, stroke.playerId,
                                   NameOrNumber(_progressMemory.NamesByPlayerId[stroke.playerId], stroke.actorNumber));
    absent.HasLeft = true;
    Changed.Raise(absent);
    return &absent;
}

}  // namespace quenrel
