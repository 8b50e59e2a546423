// Every player's finished strokes in the room's order, and everybody's stats. Each game keeps one, so that whoever
// is master can tell a returning player what it has missed. It trusts what it is given.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <unordered_set>

#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeDrawingSnapshotDto.h"

namespace quenrel {

class RealtimeDrawingStateStore {
public:
    using Item = RealtimeFinalStrokeSnapshotItemDto;

    // What goes beyond these isn't kept. A match has up to four actors and a few for rejoins, with some 60 strokes
    // each.
    static constexpr int kMostStrokesOfAnActor = 6000;
    static constexpr int kMostPointsOfAnActor = 200'000;
    static constexpr size_t kMostActors = 64;

    int Revision() const { return _revision; }  // grows with every change
    int StrokeCount() const { return static_cast<int>(_strokes.size()); }
    void Clear() { *this = {}; }

    void AddFinalStroke(int actorNumber, FinalStrokeData stroke);  // thinned; one that is known changes nothing
    // When this actor has none left, the latest of those that the same player drew under an earlier number.
    bool RemoveLatestStroke(int actorNumber, const std::function<bool(const Item&)>& isFromEarlierStay = {});

    void AddOrUpdateStats(const DrawStatsDTO& stats);
    std::optional<DrawStatsDTO> TryGetStats(int actorNumber) const;
    std::map<int, DrawStatsDTO> GetAllStats() const;

    RealtimeDrawingSnapshotDto BuildSnapshot(int ownerActorNumber) const;
    bool ApplySnapshot(const RealtimeDrawingSnapshotDto& snapshot);  // only ever adds; true if anything changed

    // Strokes with the same key and sorting order are one: owner, step, brush, number of points and both ends.
    static std::string BuildStrokeKey(int actorNumber, const FinalStrokeData& stroke);
    static std::string RoundKey(float value);

private:
    struct Share {
        int strokes = 0, points = 0;
    };

    bool Keep(int actorNumber, int sequence, FinalStrokeData thinned);
    bool Keep(const DrawStatsDTO& stats);

    std::vector<Item> _strokes;  // by sequence
    std::unordered_set<std::string> _keys;
    std::map<int, Share> _shares;      // by actor
    std::vector<DrawStatsDTO> _stats;  // in the order of each actor's first
    std::set<int> _removedActors;
    int _nextSequence = 0;  // the highest so far
    int _revision = 0;
};

}  // namespace quenrel
