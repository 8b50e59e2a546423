#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"

#include <fmt/format.h>

#include "Engine/Base/Hash.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/PaintCost.h"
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

// All that makes a stroke what it is, without its owner.
std::string LookOf(const FinalStrokeData& stroke) {
    const int step = std::max(stroke.stepIndex, 0);
    const auto count = static_cast<size_t>(Optimizer::GetPointCount(stroke));
    if (count == 0) return fmt::format("{}|{}|empty", step, stroke.lineType);
    const auto round = RealtimeDrawingStateStore::RoundKey;
    return fmt::format("{}|{}|{}|{},{}|{},{}|{}|{},{},{},{}", step, stroke.lineType, count, round(stroke.xs[0]),
                       round(stroke.ys[0]), round(stroke.xs[count - 1]), round(stroke.ys[count - 1]),
                       round(stroke.lineWidth), round(stroke.r), round(stroke.g), round(stroke.b), round(stroke.a));
}

// A double click leaves two dots that differ in nothing but their place in the drawing order, and takes two undos.
std::string LookAndOrderOf(const FinalStrokeData& stroke) {
    return fmt::format("{}|{}", LookOf(stroke), stroke.sortingOrder);
}

}  // namespace

// --- strokes -----------------------------------------------------------------------------------------------------

bool RealtimeDrawingStateStore::AddFinalStroke(int actorNumber, FinalStrokeData stroke) {
    if (actorNumber <= 0 || Optimizer::GetPointCount(stroke) < 2) return true;
    _removedActors.erase(actorNumber);
    stroke = Thinned(std::move(stroke));
    const uint32_t name = NameOf(stroke);
    _shares[_seats->SeatOf(actorNumber)].undone.erase({_seats->PlayerOf(actorNumber), name});
    if (Keep(actorNumber, _nextSequence + 1, std::move(stroke))) ++_revision;
    const auto kept = FindLatest(actorNumber, name);
    return kept != _strokes.end() && !kept->stroke.isPlain;
}

RealtimeDrawingStateStore::Space& RealtimeDrawingStateStore::SpaceFor(int actorNumber) {
    Share& share = _shares[_seats->SeatOf(actorNumber)];
    return _seats->IsGuest(actorNumber) ? share.byAll : share.byHost;
}

void RealtimeDrawingStateStore::Count(const Item& item, int times) {
    Share& share = _shares[_seats->SeatOf(item.actorNumber)];
    const auto count = [&](Space& space) {
        space.strokes += times;
        space.points += times * Optimizer::GetPointCount(item.stroke);
        space.paint += times * PaintCostOf(item.stroke);
    };
    count(share.byAll);
    if (!_seats->IsGuest(item.actorNumber)) count(share.byHost);
}

bool RealtimeDrawingStateStore::Keep(int actorNumber, int sequence, FinalStrokeData thinned) {
    const int seat = _seats->SeatOf(actorNumber);
    if (seat == RoomSeats::kNone) return false;
    const Space& space = SpaceFor(actorNumber);
    const int points = Optimizer::GetPointCount(thinned);
    if (space.strokes >= kMostStrokesOfASeat || space.points + points > kMostPointsOfASeat) {
        LogWarning(fmt::format("[RTM] No more strokes are stored of actor {}", actorNumber));
        return false;
    }
    if (!_keys.insert(KeyOf(actorNumber, thinned)).second) return false;
    _nextSequence = std::max(_nextSequence, sequence);
    thinned.actorNumber = actorNumber;
    if (!_seats->IsLocal(actorNumber)) thinned.playerId = _seats->Find(actorNumber)->Id;  // whatever it claims
    const uint32_t name = NameOf(thinned);
    Kept& kept = _strokes.emplace_back(Item{actorNumber, sequence, std::move(thinned)}, name);
    Count(kept, 1);
    kept.stroke.isPlain = space.paint > kPaintShare;
    return true;
}

std::optional<FinalStrokeData> RealtimeDrawingStateStore::RemoveLatestStroke(int actorNumber) {
    auto latest = std::ranges::find(_strokes.rbegin(), _strokes.rend(), actorNumber, &Item::actorNumber);
    if (latest == _strokes.rend()) {
        latest = std::ranges::find(_strokes.rbegin(), _strokes.rend(), _seats->PlayerOf(actorNumber),
                                   [this](const Item& item) { return _seats->PlayerOf(item.actorNumber); });
    }
    if (latest == _strokes.rend()) return std::nullopt;
    NoteUndo(actorNumber, latest->name);
    return Take(std::next(latest).base());
}

std::optional<FinalStrokeData> RealtimeDrawingStateStore::RemoveStroke(int actorNumber, uint32_t name) {
    NoteUndo(actorNumber, name);
    const auto named = FindLatest(actorNumber, name);
    return named == _strokes.end() ? std::nullopt : std::optional(Take(named));
}

std::vector<RealtimeDrawingStateStore::Kept>::iterator RealtimeDrawingStateStore::FindLatest(int actorNumber,
                                                                                             uint32_t name) {
    const int player = _seats->PlayerOf(actorNumber);
    const auto latest = std::ranges::find_if(_strokes.rbegin(), _strokes.rend(), [&](const Kept& stroke) {
        return stroke.name == name && _seats->PlayerOf(stroke.actorNumber) == player;
    });
    return latest == _strokes.rend() ? _strokes.end() : std::next(latest).base();
}

void RealtimeDrawingStateStore::NoteUndo(int actorNumber, uint32_t name) {
    auto& undone = _shares[_seats->SeatOf(actorNumber)].undone;
    if (undone.size() < kMostStrokesOfASeat) undone[{_seats->PlayerOf(actorNumber), name}] = true;
}

FinalStrokeData RealtimeDrawingStateStore::Take(std::vector<Kept>::iterator place) {
    Count(*place, -1);
    _keys.erase(KeyOf(place->actorNumber, place->stroke));
    FinalStrokeData stroke = std::move(place->stroke);
    _strokes.erase(place);
    ++_revision;
    return stroke;
}

void RealtimeDrawingStateStore::KeepWhatOthersDrew() {
    std::erase_if(_strokes, [this](const Item& item) {
        if (!_seats->IsLocal(item.actorNumber)) return false;
        Count(item, -1);
        _keys.erase(KeyOf(item.actorNumber, item.stroke));
        return true;
    });
    std::erase_if(_stats, [this](const DrawStatsDTO& stats) { return _seats->IsLocal(stats.actorNumber); });
    for (auto& [_, share] : _shares) {
        for (auto& [stroke, isSure] : share.undone) isSure = false;  // it may be drawn again meanwhile
    }
    _revision = 0;
}

std::string RealtimeDrawingStateStore::KeyOf(int actorNumber, const FinalStrokeData& stroke) const {
    return fmt::format("{}|{}", _seats->PlayerOf(actorNumber), LookAndOrderOf(stroke));
}

uint32_t RealtimeDrawingStateStore::NameOf(const FinalStrokeData& stroke) { return Fnv1a32(LookAndOrderOf(stroke)); }

std::string RealtimeDrawingStateStore::BuildStrokeKey(int actorNumber, const FinalStrokeData& stroke) {
    const std::string owner =
        IsBlank(stroke.playerId) ? fmt::format("actor:{}", actorNumber) : std::string(Trim(stroke.playerId));
    return owner + "|" + LookOf(stroke);
}

std::string RealtimeDrawingStateStore::RoundKey(float value) {
    const double thousandths = std::round(static_cast<double>(value) * 1000);
    return thousandths == 0 ? "0" : fmt::format("{}", thousandths / 1000);  // never "-0"
}

// Anew, where strokes have come in between.
void RealtimeDrawingStateStore::ShareOutPaint() {
    for (auto& [_, share] : _shares) share.byAll = share.byHost = {};
    for (Kept& kept : _strokes) {
        Count(kept, 1);
        kept.stroke.isPlain = SpaceFor(kept.actorNumber).paint > kPaintShare;
    }
}

// --- stats -------------------------------------------------------------------------------------------------------

void RealtimeDrawingStateStore::AddOrUpdateStats(const DrawStatsDTO& stats) {
    if (Keep(stats)) ++_revision;
}

bool RealtimeDrawingStateStore::Keep(const DrawStatsDTO& stats) {
    const int seat = _seats->SeatOf(stats.actorNumber);
    if (seat == RoomSeats::kNone) return false;
    const auto known = std::ranges::find(
        _stats, seat, [this](const DrawStatsDTO& other) { return _seats->SeatOf(other.actorNumber); });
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

void RealtimeDrawingStateStore::KeepPlan(int actorNumber, const FinalDrawingAnimationPlan& plan) {
    if (const int seat = _seats->SeatOf(actorNumber); seat != RoomSeats::kNone)
        _shares[seat].plan = {actorNumber, plan};
}

// --- snapshots ---------------------------------------------------------------------------------------------------

RealtimeDrawingSnapshotDto RealtimeDrawingStateStore::BuildSnapshot(int ownerActorNumber) const {
    RealtimeDrawingSnapshotDto snapshot{.ownerActorNumber = ownerActorNumber,
                                        .revision = _revision,
                                        .strokes = {_strokes.begin(), _strokes.end()},
                                        .stats = _stats,
                                        .removedActors = {_removedActors.begin(), _removedActors.end()}};
    for (const auto& [_, share] : _shares) {
        for (const auto& [stroke, _] : share.undone) snapshot.undone.push_back({stroke.first, stroke.second});
        if (share.plan) snapshot.plans.push_back(*share.plan);
    }
    for (DrawStatsDTO& stats : snapshot.stats) stats.actorNumber = LastDrewAs(stats.actorNumber);
    for (RealtimePlanSnapshotItemDto& item : snapshot.plans) item.actorNumber = LastDrewAs(item.actorNumber);
    return snapshot;
}

// Who has come back only to finish has drawn nothing under the new number, and it would tell the others nothing.
int RealtimeDrawingStateStore::LastDrewAs(int actorNumber) const {
    const auto latest = std::ranges::find(_strokes.rbegin(), _strokes.rend(), _seats->PlayerOf(actorNumber),
                                          [this](const Item& item) { return _seats->PlayerOf(item.actorNumber); });
    return latest == _strokes.rend() ? actorNumber : latest->actorNumber;
}

bool RealtimeDrawingStateStore::ApplySnapshot(const RealtimeDrawingSnapshotDto& snapshot) {
    const size_t heard = _strokes.size();
    std::map<Name, size_t> known;
    for (size_t i = 0; i < heard; ++i) known[{_seats->PlayerOf(_strokes[i].actorNumber), _strokes[i].name}] = i;
    std::vector<bool> isConfirmed(heard);
    std::set<int> caughtUp;
    bool changed = false;
    for (const Item& item : snapshot.strokes) {
        const int actor = item.actorNumber > 0 ? item.actorNumber : item.stroke.actorNumber;
        if (actor <= 0 || Optimizer::GetPointCount(item.stroke) < 2) continue;
        FinalStrokeData stroke = Thinned(item.stroke);
        const Name name{_seats->PlayerOf(actor), NameOf(stroke)};
        auto& undone = _shares[_seats->SeatOf(actor)].undone;
        if (const auto taken = undone.find(name); taken != undone.end()) {
            if (taken->second) continue;  // while the snapshot was on its way
            undone.erase(taken);
        }
        const int sequence = item.sequence > 0 ? item.sequence : _nextSequence + 1;
        if (const auto same = known.find(name); same != known.end()) {
            _strokes[same->second].sequence = sequence;  // in one order with those that we have missed
            _nextSequence = std::max(_nextSequence, sequence);
            isConfirmed[same->second] = true;
        } else if (Keep(actor, sequence, std::move(stroke))) {
            caughtUp.insert(actor);
            changed = true;
        }
    }
    // What was heard of an actor while the snapshot was on its way is later than what only the snapshot has of it.
    for (size_t i = 0; i < heard; ++i) {
        Item& item = _strokes[i];
        const bool isLater = !isConfirmed[i] && caughtUp.contains(item.actorNumber);
        if (isLater && _nextSequence < kLastSequence) item.sequence = ++_nextSequence;
    }
    std::ranges::sort(_strokes, {}, &Item::sequence);
    ShareOutPaint();
    for (const DrawStatsDTO& stats : snapshot.stats) changed |= Keep(stats);
    for (const RealtimePlanSnapshotItemDto& item : snapshot.plans) KeepPlan(item.actorNumber, item.plan);
    for (const int actor : snapshot.removedActors) changed |= actor > 0 && _removedActors.insert(actor).second;
    if (changed) _revision = std::max(_revision, snapshot.revision) + 1;
    return changed;
}

}  // namespace quenrel
