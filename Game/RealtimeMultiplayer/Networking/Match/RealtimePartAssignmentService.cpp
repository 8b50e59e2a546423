/*
 * Agrees on a split of parts through room properties rather than through state of its own: each
 * call reads the room afresh. Publishing writes mode, version, seed and map together under a new
 * version number. A player then looks up their own number in the map and writes that version back,
 * and the master compares what came back with the current version. Stepping the version is what
 * makes acknowledgements of the previous start stop counting. Since the properties are read as
 * numbers or as text, the helpers at the top turn either into a bounded int.
 */
#include "Game/RealtimeMultiplayer/Networking/Match/RealtimePartAssignmentService.h"

#include <fmt/format.h>

#include <charconv>
#include <numeric>

#include "Engine/Base/Hash.h"
#include "Engine/Base/SeededRandom.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

namespace {

using Service = RealtimePartAssignmentService;

constexpr char kOrder[] = "order", kRandom[] = "random";

// The whole trimmed text must be a number, so "1:1" or an empty text gives none. from_chars takes
// no leading plus, so one is removed first; "+-5" keeps its plus and fails instead of passing as
// -5.
std::optional<int> ParseInt(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

// A stored integer is clamped rather than cut down, so INT64_MAX reads as INT32_MAX and not as -1.
// Anything else goes through its text form.
std::optional<int> TryReadInt(const Properties& properties, std::string_view key) {
    const int64_t* number = FindProperty<int64_t>(properties, key);
    if (!number) return ParseInt(PropertyText(properties, key));
    return static_cast<int>(std::clamp<int64_t>(*number, INT32_MIN, INT32_MAX));
}

int Capabilities(const RealtimePlayer& player) {
    return TryReadInt(player.CustomProperties, PlayerKeys::Capabilities).value_or(0);
}

// Capabilities are bits: a player with 6 lacks bit 1 and holds the whole room to order mode, as
// does a player who has published none.
bool CanUseRandomAssignment(const RealtimeRoom& room) {
    return std::ranges::all_of(room.Players, [](const auto& entry) {
        return (Capabilities(entry.second) & Service::CapabilityRandomPartAssignment) != 0;
    });
}

std::string ReadAssignmentMode(const RealtimeRoom& room) {
    return PropertyText(room.CustomProperties, RoomKeys::PartMode);
}

int ReadAssignmentVersion(const RealtimeRoom& room) {
    return std::max(TryReadInt(room.CustomProperties, RoomKeys::PartVersion).value_or(0), 0);
}

bool HasAssignment(const RealtimeRoom* room) {
    return room && ReadAssignmentVersion(*room) > 0 && !IsBlank(ReadAssignmentMode(*room));
}

// Wraps to 1 instead of overflowing. It must not come to 0, which HasAssignment takes for no
// assignment at all.
int NextVersion(const RealtimeRoom& room) {
    const int version = ReadAssignmentVersion(room);
    return version == INT32_MAX ? Service::MinSupportedPartAssignmentVersion : version + 1;
}

}  // namespace

// --- the master --------------------------------------------------------------------------------------------------

std::optional<Service::Published> Service::PrepareAssignmentForStart(int totalParts, bool preferRandom) {
    const RealtimeRoom* room = _client.CurrentRoom();
    if (!room || !_client.IsMasterClient()) return std::nullopt;
    const bool isRandom = preferRandom && CanUseRandomAssignment(*room);
    // The dereference relies on PublishOrderFallback making the same two checks that have just
    // passed here; a further condition there would need handling here too.
    return Published{isRandom, isRandom ? PublishRandomAssignment(*room, totalParts) : *PublishOrderFallback()};
}

std::optional<int> Service::PublishOrderFallback() {
    const RealtimeRoom* room = _client.CurrentRoom();
    if (!room || !_client.IsMasterClient()) return std::nullopt;
    return Publish(NextVersion(*room), kOrder, 0, "");
}

int Service::PublishRandomAssignment(const RealtimeRoom& room, int totalParts) {
    const int version = NextVersion(room), seed = BuildSeed(room, version);
    const std::vector<int> parts = BuildShuffledParts(totalParts, room.PlayerCount(), seed);
    std::map<int, int> partByPlayer;
    // Hands out the shuffled parts in the iteration order of Players. It advances once per entry
    // without an end check, so PlayerCount must be no less than the number of entries.
    for (auto part = parts.begin(); const auto& [_, player] : room.Players) partByPlayer[player.Number] = *part++;
    return Publish(version, kRandom, seed, BuildPartMap(partByPlayer));
}

int Service::Publish(int version, const char* mode, int seed, std::string map) {
    // All four go out in one call, so that a new version comes with its own map. Order mode
    // overwrites the seed and map of an earlier draw with 0 and an empty text.
    _client.SetRoomProperties({{RoomKeys::PartMode, std::string(mode)},
                               {RoomKeys::PartVersion, version},
                               {RoomKeys::PartSeed, seed},
                               {RoomKeys::PartMap, std::move(map)}});
    return version;
}

// It only makes one start differ from the next: the others read the map, and nobody shuffles again.
int Service::BuildSeed(const RealtimeRoom& room, int version) const {
    const auto milliseconds = static_cast<int64_t>(Time::RealNow() * 1000);
    const int64_t name = room.Name.empty() ? 0 : Fnv1a32(room.Name);
    // The version is widened before the multiplication, as 397 times a large int would overflow.
    // The cast then keeps the low 32 bits, so the seed may be negative.
    const auto seed = static_cast<int>(milliseconds ^ _client.ServerTimestampMs() ^ name ^ (int64_t{version} * 397));
    // A random draw thus never carries the seed 0 that order mode publishes.
    return seed != 0 ? seed : 1357911;
}

std::vector<int> Service::BuildShuffledParts(int totalParts, int neededCount, int seed) {
    // At least one part, so that the modulo below has a divisor and 0 or fewer parts give
    // everybody part 0.
    std::vector<int> all(static_cast<size_t>(std::max(totalParts, 1)));
    std::iota(all.begin(), all.end(), 0);
    SeededRandom random(seed);
    // Fisher-Yates from the back: with 3 parts, place 2 swaps with one of places 0 to 2, then
    // place 1 with one of 0 to 1. Next(n) has to stay below n.
    for (int n = totalParts; n >= 2; --n) std::iter_swap(all.begin() + n - 1, all.begin() + random.Next(n));

    std::vector<int> parts(static_cast<size_t>(std::max(neededCount, 1)));
    for (size_t i = 0; i < parts.size(); ++i) parts[i] = all[i % all.size()];
    return parts;
}

// Order mode counts as accepted at once, because nobody needs a map for it. In random mode a
// missing acknowledgement is an empty optional, which equals no version, so that player holds the
// answer at false.
bool Service::HasAllPlayersAcceptedCurrentAssignment() const {
    const RealtimeRoom* room = _client.CurrentRoom();
    if (!_client.IsMasterClient() || !HasAssignment(room)) return false;
    return ReadAssignmentMode(*room) == kOrder || std::ranges::all_of(room->Players, [&](const auto& entry) {
               return TryReadInt(entry.second.CustomProperties, PlayerKeys::PartAck) == ReadAssignmentVersion(*room);
           });
}

// --- everybody ---------------------------------------------------------------------------------------------------

void Service::ApplyLocalCapabilitiesToPlayer() {
    // Adds its bit to those already set, so 6 becomes 7 and the other capabilities survive.
    const int capabilities = Capabilities(_client.LocalPlayer()) | CapabilityRandomPartAssignment;
    _client.SetLocalProperties({{PlayerKeys::Capabilities, capabilities}});
}

std::optional<Service::Accepted> Service::AcceptCurrentAssignment(int totalParts) {
    const RealtimeRoom* room = _client.CurrentRoom();
    if (!HasAssignment(room)) return std::nullopt;
    const int version = ReadAssignmentVersion(*room);
    // Acknowledges before the part is looked up, so a player whom the map leaves out still counts
    // as having accepted and gets -1.
    _client.SetLocalProperties({{PlayerKeys::PartAck, version}});
    return Accepted{TryResolveLocalRandomPartIndex(totalParts).value_or(-1), version};
}

std::optional<int> Service::TryResolveLocalRandomPartIndex(int totalParts) const {
    const RealtimeRoom* room = _client.CurrentRoom();
    if (!room || ReadAssignmentMode(*room) != kRandom) return std::nullopt;
    const std::map<int, int> partByPlayer = TryParsePartMap(PropertyText(room->CustomProperties, RoomKeys::PartMap));
    const auto own = partByPlayer.find(_client.LocalPlayer().Number);
    if (own == partByPlayer.end()) return std::nullopt;
    // A part beyond the range is pulled back to the last one: 9 with 3 parts becomes 2. The lower
    // end needs no check, since TryParsePartMap drops negative parts.
    return std::min(own->second, std::max(totalParts, 1) - 1);
}

// --- the map as text ---------------------------------------------------------------------------------------------

std::string Service::BuildPartMap(const std::map<int, int>& partByPlayer) {
    std::string text;
    for (const auto [player, part] : partByPlayer)
        text += fmt::format("{}{}:{}", text.empty() ? "" : ";", player, part);
    return text;
}

std::map<int, int> Service::TryParsePartMap(std::string_view text) {
    std::map<int, int> partByPlayer;
    while (!text.empty()) {
        const std::string_view entry = text.substr(0, text.find(';'));
        // Skips the semicolon along with the entry; the last entry may have none, hence the min.
        text.remove_prefix(std::min(entry.size() + 1, text.size()));
        const size_t colon = entry.find(':');
        if (colon == entry.npos) continue;
        const std::optional<int> player = ParseInt(entry.substr(0, colon)), part = ParseInt(entry.substr(colon + 1));
        // An empty optional compares less than any number, so these bounds also reject whatever
        // ParseInt could not read. When a player appears twice, the later entry wins.
        if (player >= 1 && part >= 0) partByPlayer[*player] = *part;
    }
    return partByPlayer;
}

}  // namespace quenrel
