#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"

namespace quenrel {

namespace {

using Optimizer = RealtimeFinalStrokeTrafficOptimizer;

constexpr int kLastSequence = std::numeric_limits<int>::max() - 1;

// A long stroke loses points each time it is thinned, and their number is part of its key. Thinned until nothing more
// goes, it is the same stroke in every store, by however many hands it got there.
FinalStrokeData Thinned(FinalStrokeData stroke) {
    for (;;) {
        const int before = Optimizer::GetPointCount(stroke);
        stroke = Optimizer::SimplifyFinalStroke(std::move(stroke));
        if (Optimizer::GetPointCount(stroke) == before) return stroke;
    }
}

// A double click leaves two dots that differ in nothing but their place in the drawing order, and takes two undos.
std::string KeyOf(int actorNumber, const FinalStrokeData& stroke) {
    return fmt::format("{}|{}", RealtimeDrawingStateStore::BuildStrokeKey(actorNumber, stroke), stroke.sortingOrder);
}

}  // namespace

// --- strokes -----------------------------------------------------------------------------------------------------

void RealtimeDrawingStateStore::AddFinalStroke(int actorNumber, FinalStrokeData stroke) {
    if (actorNumber <= 0 || Optimizer::GetPointCount(stroke) < 2) return;
    _removedActors.erase(actorNumber);
    if (Keep(actorNumber, _nextSequence + 1, Thinned(std::move(stroke)))) ++_revision;
}

bool RealtimeDrawingStateStore::Keep(int actorNumber, int sequence, FinalStrokeData thinned) {
    if (_shares.size() == kMostActors && !_shares.contains(actorNumber)) return false;
    Share& share = _shares[actorNumber];
    const int points = Optimizer::GetPointCount(thinned);
    if (share.strokes == kMostStrokesOfAnActor || share.points + points > kMostPointsOfAnActor) {
        LogWarning(fmt::format("[RTM] No more strokes are stored of actor {}", actorNumber));
        return false;
    }
    if (!_keys.insert(KeyOf(actorNumber, thinned)).second) return false;
    ++share.strokes;
    share.points += points;
    _nextSequence = std::max(_nextSequence, sequence);
    thinned.actorNumber = actorNumber;
    _strokes.push_back({actorNumber, sequence, std::move(thinned)});
    return true;
}

bool RealtimeDrawingStateStore::RemoveLatestStroke(int actorNumber,
                                                   const std::function<bool(const Item&)>& isFromEarlierStay) {
    if (actorNumber <= 0) return false;
    auto latest = std::ranges::find(_strokes.rbegin(), _strokes.rend(), actorNumber, &Item::actorNumber);
    if (latest == _strokes.rend() && isFromEarlierStay) {
        latest = std::find_if(_strokes.rbegin(), _strokes.rend(), isFromEarlierStay);
    }
    if (latest == _strokes.rend()) return false;

    Share& share = _shares[latest->actorNumber];
    --share.strokes;
    share.points -= Optimizer::GetPointCount(latest->stroke);
    _keys.erase(KeyOf(latest->actorNumber, latest->stroke));
    _strokes.erase(std::next(latest).base());
    ++_revision;
    return true;
}

std::string RealtimeDrawingStateStore::BuildStrokeKey(int actorNumber, const FinalStrokeData& stroke) {
    const std::string owner =
        IsBlank(stroke.playerId) ? fmt::format("actor:{}", actorNumber) : std::string(Trim(stroke.playerId));
    const int step = std::max(stroke.stepIndex, 0);
    const auto count = static_cast<size_t>(Optimizer::GetPointCount(stroke));
    if (count == 0) return fmt::format("{}|{}|{}|empty", owner, step, stroke.lineType);
    return fmt::format("{}|{}|{}|{}|{},{}|{},{}|{}|{},{},{},{}", owner, step, stroke.lineType, count,
                       RoundKey(stroke.xs[0]), RoundKey(stroke.ys[0]), RoundKey(stroke.xs[count - 1]),
                       RoundKey(stroke.ys[count - 1]), RoundKey(stroke.lineWidth), RoundKey(stroke.r),
                       RoundKey(stroke.g), RoundKey(stroke.b), RoundKey(stroke.a));
}

std::string RealtimeDrawingStateStore::RoundKey(float value) {
    const double thousandths = std::round(static_cast<double>(value) * 1000);
    return thousandths == 0 ? "0" : fmt::format("{}", thousandths / 1000);  // never "-0"
}

// --- stats -------------------------------------------------------------------------------------------------------

void RealtimeDrawingStateStore::AddOrUpdateStats(const DrawStatsDTO& stats) {
    if (Keep(stats)) ++_revision;
}

bool RealtimeDrawingStateStore::Keep(const DrawStatsDTO& stats) {
    if (stats.actorNumber <= 0) return false;
    const auto known = std::ranges::find(_stats, stats.actorNumber, &DrawStatsDTO::actorNumber);
    if (known != _stats.end()) {
        *known = stats;
    } else {
        _stats.push_back(stats);
    }
    return true;
}

std::optional<DrawStatsDTO> RealtimeDrawingStateStore::TryGetStats(int actorNumber) const {
    const auto known = std::ranges::find(_stats, actorNumber, &DrawStatsDTO::actorNumber);
    return known == _stats.end() ? std::nullopt : std::optional(*known);
}

std::map<int, DrawStatsDTO> RealtimeDrawingStateStore::GetAllStats() const {
    std::map<int, DrawStatsDTO> all;
    for (const DrawStatsDTO& stats : _stats) all[stats.actorNumber] = stats;
    return all;
}

// --- snapshots ---------------------------------------------------------------------------------------------------

RealtimeDrawingSnapshotDto RealtimeDrawingStateStore::BuildSnapshot(int ownerActorNumber) const {
    return {ownerActorNumber, _revision, _strokes, _stats, {_removedActors.begin(), _removedActors.end()}};
}

bool RealtimeDrawingStateStore::ApplySnapshot(const RealtimeDrawingSnapshotDto& snapshot) {
    const size_t heard = _strokes.size();
    bool changed = false;
    for (const Item& item : snapshot.strokes) {
        const int actor = item.actorNumber > 0 ? item.actorNumber : item.stroke.actorNumber;
        if (actor <= 0 || Optimizer::GetPointCount(item.stroke) < 2) continue;
        changed |= Keep(actor, item.sequence > 0 ? item.sequence : _nextSequence + 1, Thinned(item.stroke));
    }
    // What was heard of an actor while the snapshot was on its way is later than what only the snapshot has of it.
    std::set<int> caughtUp;
    for (const Item& item : std::span(_strokes).subspan(heard)) caughtUp.insert(item.actorNumber);
    for (Item& item : std::span(_strokes).first(heard)) {
        if (caughtUp.contains(item.actorNumber) && _nextSequence < kLastSequence) item.sequence = ++_nextSequence;
    }
    std::ranges::sort(_strokes, {}, &Item::sequence);
    for (const DrawStatsDTO& stats : snapshot.stats) changed |= Keep(stats);
    for (const int actor : snapshot.removedActors) changed |= actor > 0 && _removedActors.insert(actor).second;
    if (changed) _revision = std::max(_revision, snapshot.revision) + 1;
    return changed;
}

}  // namespace quenrel
