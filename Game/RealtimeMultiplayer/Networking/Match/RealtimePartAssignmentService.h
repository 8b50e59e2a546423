// Who draws which part of the picture. The master publishes that in the room's properties, and every player
// acknowledges it in their own. In order mode there is no map: the parts go by the players' order in the room.
// Outside a room, and where only the master may act, the answer is none or false.
#pragma once

#include <optional>

#include "Game/RealtimeMultiplayer/Networking/Client/RoomClient.h"

namespace quenrel {

class RealtimePartAssignmentService {
public:
    static constexpr int CapabilityRandomPartAssignment = 1;
    static constexpr int MinSupportedPartAssignmentVersion = 1;

    struct Published {
        bool randomMode = false;
        int version = 0;
    };
    struct Accepted {
        int partIndex = -1;  // -1 when the parts go by order, or the map has none for this player
        int version = 0;
    };

    explicit RealtimePartAssignmentService(RoomClient& client) : _client(client) {}

    // The master. Parts are drawn by lot only if every game in the room understands that.
    std::optional<Published> PrepareAssignmentForStart(int totalParts, bool preferRandom);
    std::optional<int> PublishOrderFallback();  // its version
    bool HasAllPlayersAcceptedCurrentAssignment() const;

    // Everybody.
    void ApplyLocalCapabilitiesToPlayer();
    std::optional<Accepted> AcceptCurrentAssignment(int totalParts);
    std::optional<int> TryResolveLocalRandomPartIndex(int totalParts) const;

    // With more players than parts, the parts repeat.
    static std::vector<int> BuildShuffledParts(int totalParts, int neededCount, int seed);
    static std::string BuildPartMap(const std::map<int, int>& partByPlayer);
    static std::map<int, int> TryParsePartMap(std::string_view text);  // leaves out the entries that make no sense

private:
    int PublishRandomAssignment(const RealtimeRoom& room, int totalParts);
    int Publish(int version, const char* mode, int seed, std::string map);
    int BuildSeed(const RealtimeRoom& room, int version) const;

    RoomClient& _client;
};

}  // namespace quenrel
