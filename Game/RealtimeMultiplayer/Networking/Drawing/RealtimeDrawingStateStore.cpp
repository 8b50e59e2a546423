/*
 * Keeps a part for each player, in which the strokes and their names stand at the same places and
 * two sums follow the cost of the strokes. A stroke comes in through AddFinalStroke and goes out
 * through Take, and both count its cost with the same functions. Its name is a hash of its rounded
 * key and drawing order, by which repeats are found and undos find their stroke. BuildSnapshot
 * copies parts out. ApplySnapshot starts a part anew and fills it through AddFinalStroke, so the
 * same limits hold there.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"

#include <fmt/format.h>

#include <ranges>

#include "Engine/Base/Hash.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/PaintCost.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"

namespace quenrel {

namespace {

using Optimizer = RealtimeFinalStrokeTrafficOptimizer;

// A long stroke loses points each time it is thinned, and their number is part of its key. Thinned until nothing more
// goes, it is the same stroke in every store, by however many hands it got there.
FinalStrokeData Thinned(FinalStrokeData stroke) {
    for (;;) {
        // Counted before the move, which may leave nothing in the stroke to count.
        const int before = Optimizer::GetPointCount(stroke);
        stroke = Optimizer::SimplifyFinalStroke(std::move(stroke));
        if (Optimizer::GetPointCount(stroke) == before) return stroke;
    }
}

// No stroke's text is longer, whatever its numbers and letters. It travels without the player's id.
size_t MostBytesOf(const FinalStrokeData& stroke) {
    // A stroke of 200 points without a layer counts as 320 + 16 * 400 = 6720 bytes, so 297 of them
    // fit into one player's 2,000,000. Take subtracts the same amount, so this may only depend on
    // what stays unchanged in a stored stroke.
    return 320 + 6 * stroke.sortingLayer.size() + 16 * (stroke.xs.size() + stroke.ys.size());
}

}  // namespace

int RealtimeDrawingStateStore::StrokeCount() const {
    int count = 0;
    for (const auto& [_, part] : _parts) count += static_cast<int>(part.strokes.size());
    return count;
}

bool RealtimeDrawingStateStore::Knows(int player) const {
    const auto part = _parts.find(player);
    // A part alone proves nothing, since a single stroke or stats create one too. Only Open and
    // ApplySnapshot mark it as known.
    return part != _parts.end() && part->second.isKnown;
}

std::vector<int> RealtimeDrawingStateStore::Players() const {
    const auto players = std::views::keys(_parts);
    return {players.begin(), players.end()};
}

// --- strokes -----------------------------------------------------------------------------------------------------

const FinalStrokeData* RealtimeDrawingStateStore::AddFinalStroke(int player, FinalStrokeData stroke) {
    if (player <= 0 || Optimizer::GetPointCount(stroke) < 2) return nullptr;
    // Thinning comes before the name, because the number of points is part of the key. A name made
    // earlier would differ from the one that other stores have.
    stroke = Thinned(std::move(stroke));
    stroke.actorNumber = player;
    Part& part = _parts[player];
    const uint32_t name = NameOf(player, stroke);
    if (std::ranges::find(part.names, name) != part.names.end()) return nullptr;
    const size_t bytes = MostBytesOf(stroke);
    // A refused stroke leaves the sums as they were, and an undo makes space again.
    if (part.strokes.size() >= kMostStrokes || part.bytes + bytes > kMostBytes) {
        LogWarning(fmt::format("[RTM] No more strokes are stored of player {}", player));
        return nullptr;
    }
    part.bytes += bytes;
    // The stroke's own paint is counted before the comparison, so the one that goes beyond the
    // share is plain already. If the share were 10 and 8 were used, a stroke of 3 would be plain.
    // Later undos don't change strokes that are stored.
    part.paint += PaintCostOf(stroke);
    stroke.isPlain = part.paint > kPaintShare;
    ++_revision;
    part.names.push_back(name);
    // The pointer leads into the vector and holds only until this player's strokes change again.
    return &part.strokes.emplace_back(std::move(stroke));
}

std::optional<FinalStrokeData> RealtimeDrawingStateStore::RemoveLatestStroke(int player) {
    Part& part = _parts[player];
    // An empty list has no last name to step back to. Its end tells Take that there is nothing to
    // remove.
    return Take(part, part.names.empty() ? part.names.end() : part.names.end() - 1);
}

std::optional<FinalStrokeData> RealtimeDrawingStateStore::RemoveStroke(int player, uint32_t name) {
    Part& part = _parts[player];
    return Take(part, std::ranges::find(part.names, name));
}

std::optional<FinalStrokeData> RealtimeDrawingStateStore::Take(Part& part, std::vector<uint32_t>::iterator name) {
    if (name == part.names.end()) return std::nullopt;
    // The place is worked out while the name is still in its list, since erasing it would shift
    // those behind it.
    const auto place = part.strokes.begin() + (name - part.names.begin());
    FinalStrokeData stroke = std::move(*place);
    part.strokes.erase(place);
    part.names.erase(name);
    // Counted from the stroke that was moved out, as its old place is gone by now.
    part.bytes -= MostBytesOf(stroke);
    part.paint -= PaintCostOf(stroke);
    ++_revision;
    return stroke;
}

// A double click leaves two dots that differ in nothing but their place in the drawing order, and takes two undos.
uint32_t RealtimeDrawingStateStore::NameOf(int player, const FinalStrokeData& stroke) {
    return Fnv1a32(fmt::format("{}|{}", BuildStrokeKey(player, stroke), stroke.sortingOrder));
}

std::string RealtimeDrawingStateStore::BuildStrokeKey(int player, const FinalStrokeData& stroke) {
    // The number counts where there is one. Without it the player's id stands in, trimmed, so " p1
    // " and "p1" are one owner.
    const std::string owner = player > 0 ? fmt::format("actor:{}", player) : std::string(Trim(stroke.playerId));
    const int step = std::max(stroke.stepIndex, 0);
    const auto count = static_cast<size_t>(Optimizer::GetPointCount(stroke));
    // Without points there are no ends to read below.
    if (count == 0) return fmt::format("{}|{}|{}|empty", owner, step, stroke.lineType);
    // Width and colour belong to the key too. Points between the ends don't, so two strokes that
    // differ only there have the same key.
    return fmt::format("{}|{}|{}|{}|{},{}|{},{}|{}|{},{},{},{}", owner, step, stroke.lineType, count,
                       RoundKey(stroke.xs[0]), RoundKey(stroke.ys[0]), RoundKey(stroke.xs[count - 1]),
                       RoundKey(stroke.ys[count - 1]), RoundKey(stroke.lineWidth), RoundKey(stroke.r),
                       RoundKey(stroke.g), RoundKey(stroke.b), RoundKey(stroke.a));
}

std::string RealtimeDrawingStateStore::RoundKey(float value) {
    // Halves go away from zero: -0.0625 becomes -62.5, then -63, and is written as "-0.063".
    const double thousandths = std::round(static_cast<double>(value) * 1000);
    return thousandths == 0 ? "0" : fmt::format("{}", thousandths / 1000);  // never "-0"
}

// --- stats -------------------------------------------------------------------------------------------------------

void RealtimeDrawingStateStore::AddOrUpdateStats(const DrawStatsDTO& stats) {
    if (stats.actorNumber <= 0) return;
    _parts[stats.actorNumber].stats = stats;
    ++_revision;
}

std::optional<DrawStatsDTO> RealtimeDrawingStateStore::TryGetStats(int player) const {
    const auto part = _parts.find(player);
    // A part may exist without stats, and gives none as well.
    return part == _parts.end() ? std::nullopt : part->second.stats;
}

std::map<int, DrawStatsDTO> RealtimeDrawingStateStore::GetAllStats() const {
    std::map<int, DrawStatsDTO> all;
    for (const auto& [player, part] : _parts) {
        if (part.stats) all[player] = *part.stats;
    }
    return all;
}

// --- snapshots ---------------------------------------------------------------------------------------------------

RealtimeDrawingSnapshotDto RealtimeDrawingStateStore::BuildSnapshot(int player) const {
    RealtimeDrawingSnapshotDto snapshot{.ownerActorNumber = player};
    for (const auto& [owner, part] : _parts) {
        // A snapshot of everybody keeps 0 as its owner, and ApplySnapshot refuses such a one.
        if (player != 0 && player != owner) continue;
        snapshot.strokes.insert(snapshot.strokes.end(), part.strokes.begin(), part.strokes.end());
        if (part.stats) snapshot.stats.push_back(*part.stats);
        if (part.plan) snapshot.plans.push_back({owner, *part.plan});
    }
    return snapshot;
}

void RealtimeDrawingStateStore::ApplySnapshot(const RealtimeDrawingSnapshotDto& snapshot) {
    const int player = snapshot.ownerActorNumber;
    if (player <= 0) return;
    // The old names go with the old strokes, otherwise AddFinalStroke would refuse as repeats
    // those that are told again. The reference stays good during the calls below, because a map
    // doesn't move its entries.
    Part& part = _parts[player] = {.isKnown = true};
    for (const FinalStrokeData& stroke : snapshot.strokes) AddFinalStroke(player, stroke);
    // If there are several, the last one stays.
    for (const DrawStatsDTO& stats : snapshot.stats) part.stats = stats;
    for (const RealtimePlanSnapshotItemDto& item : snapshot.plans) part.plan = item.plan;
    ++_revision;
}

}  // namespace quenrel
