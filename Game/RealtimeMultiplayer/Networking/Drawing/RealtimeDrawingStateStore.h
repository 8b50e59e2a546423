// Every player's finished strokes in the room's order, and everybody's stats and animation plans. Each game keeps one,
// so that whoever is master can tell a returning player what it has missed. It trusts what it is given, except that
// nobody gets more space than their seat has.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <unordered_set>

#include "Game/RealtimeMultiplayer/Networking/Client/RoomSeats.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeDrawingSnapshotDto.h"

namespace quenrel {

class RealtimeDrawingStateStore {
public:
    using Item = RealtimeFinalStrokeSnapshotItemDto;

    // What goes beyond these isn't kept. A part has some 60 strokes.
    static constexpr int kMostStrokesOfASeat = 6000;
    static constexpr int kMostPointsOfASeat = 200'000;

    explicit RealtimeDrawingStateStore(const RoomSeats& seats) : _seats(&seats) {}

    const RoomSeats& Seats() const { return *_seats; }
    int Revision() const { return _revision; }  // grows with every change
    int StrokeCount() const { return static_cast<int>(_strokes.size()); }
    void Clear() { *this = RealtimeDrawingStateStore(*_seats); }
    // Leaves the room, and stays ready for a return. The player's own strokes are kept by the match, which also knows
    // those that the room has missed.
    void KeepWhatOthersDrew();

    // Thinned; one that is known changes nothing. Whether it is painted, or else plain ink.
    bool AddFinalStroke(int actorNumber, FinalStrokeData stroke);
    // When this actor has none left, the latest of those that the same player drew under an earlier number.
    std::optional<FinalStrokeData> RemoveLatestStroke(int actorNumber);
    // One that isn't there yet stays out when it comes with a snapshot.
    std::optional<FinalStrokeData> RemoveStroke(int actorNumber, uint32_t name);
    static uint32_t NameOf(const FinalStrokeData& stroke);  // the same in every store

    void AddOrUpdateStats(const DrawStatsDTO& stats);
    std::optional<DrawStatsDTO> TryGetStats(int actorNumber) const;
    std::map<int, DrawStatsDTO> GetAllStats() const;
    void KeepPlan(int actorNumber, const FinalDrawingAnimationPlan& plan);

    RealtimeDrawingSnapshotDto BuildSnapshot(int ownerActorNumber) const;
    bool ApplySnapshot(const RealtimeDrawingSnapshotDto& snapshot);  // only ever adds; true if anything changed

    // Strokes with the same key and sorting order are one: owner, step, brush, number of points and both ends.
    static std::string BuildStrokeKey(int actorNumber, const FinalStrokeData& stroke);
    static std::string RoundKey(float value);

private:
    using Name = std::pair<int, uint32_t>;  // the player, and the stroke's name
    struct Kept : Item {
        uint32_t name;
    };
    struct Space {
        int strokes = 0, points = 0;
        double paint = 0;
    };
    struct Share {                    // of a seat
        Space byAll;                  // bounds its guests
        Space byHost;                 // bounds whose seat it is, so that no guest takes away anything
        std::map<Name, bool> undone;  // whether a snapshot that still has it can only be older
        std::optional<RealtimePlanSnapshotItemDto> plan;
    };

    bool Keep(int actorNumber, int sequence, FinalStrokeData thinned);
    bool Keep(const DrawStatsDTO& stats);
    void ShareOutPaint();
    Space& SpaceFor(int actorNumber);
    void Count(const Item& item, int times);  // -1 gives its space back
    std::string KeyOf(int actorNumber, const FinalStrokeData& stroke) const;
    std::vector<Kept>::iterator FindLatest(int actorNumber, uint32_t name);
    FinalStrokeData Take(std::vector<Kept>::iterator place);
    void NoteUndo(int actorNumber, uint32_t name);
    int LastDrewAs(int actorNumber) const;

    const RoomSeats* _seats;
    std::vector<Kept> _strokes;  // by sequence
    std::unordered_set<std::string> _keys;
    std::map<int, Share> _shares;
    std::vector<DrawStatsDTO> _stats;  // one for each seat
    std::set<int> _removedActors;
    int _nextSequence = 0;  // the highest so far
    int _revision = 0;
};

}  // namespace quenrel
