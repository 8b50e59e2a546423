// What each player of a match has drawn, in their order: finished strokes, and in the end stats and an animation plan.
// Each game keeps it for everybody, and so can tell who comes back what they have missed. It trusts what it is given,
// except that nobody gets more space than a part can need.
#pragma once

#include <map>
#include <optional>

#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeDrawingSnapshotDto.h"

namespace quenrel {

class RealtimeDrawingStateStore {
public:
    // Of one player; what goes beyond isn't kept. A part has some 60 strokes, which count as 270,000 bytes.
    static constexpr size_t kMostStrokes = 6000, kMostBytes = 2'000'000;

    int Revision() const { return _revision; }  // grows with every change
    int StrokeCount() const;
    void Clear() { *this = {}; }

    // Whoever is new has drawn nothing yet, so we shall have heard all of it.
    void Open(int player) { _parts[player].isKnown = true; }
    void Forget(int player) { _parts.erase(player); }
    bool Knows(int player) const;  // from the first stroke on, though we may have been away since
    std::vector<int> Players() const;

    // As it is kept: thinned, and plain ink beyond the player's share of paint. None for one that is known already, for
    // a dot without a length, and where no space is left.
    const FinalStrokeData* AddFinalStroke(int player, FinalStrokeData stroke);
    std::optional<FinalStrokeData> RemoveLatestStroke(int player);
    std::optional<FinalStrokeData> RemoveStroke(int player, uint32_t name);
    static uint32_t NameOf(int player, const FinalStrokeData& stroke);  // the same in every store

    void AddOrUpdateStats(const DrawStatsDTO& stats);
    std::optional<DrawStatsDTO> TryGetStats(int player) const;
    std::map<int, DrawStatsDTO> GetAllStats() const;
    void KeepPlan(int player, const FinalDrawingAnimationPlan& plan) { _parts[player].plan = plan; }

    RealtimeDrawingSnapshotDto BuildSnapshot(int player = 0) const;  // 0 for everybody's
    void ApplySnapshot(const RealtimeDrawingSnapshotDto& snapshot);  // in place of what was known of its owner

    // Two strokes with the same key and sorting order are one: owner, step, brush, number of points and both ends.
    static std::string BuildStrokeKey(int player, const FinalStrokeData& stroke);
    static std::string RoundKey(float value);

private:
    struct Part {
        bool isKnown = false;
        std::vector<FinalStrokeData> strokes;
        std::vector<uint32_t> names;  // of those
        size_t bytes = 0;
        double paint = 0;
        std::optional<DrawStatsDTO> stats;
        std::optional<FinalDrawingAnimationPlan> plan;
    };

    std::optional<FinalStrokeData> Take(Part& part, std::vector<uint32_t>::iterator name);

    std::map<int, Part> _parts;
    int _revision = 0;
};

}  // namespace quenrel
