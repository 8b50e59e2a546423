#include "Game/RealtimeMultiplayer/Networking/Client/RoomPropertySizes.h"

#include <algorithm>

namespace quenrel {

namespace {

constexpr size_t kMostProperties = 64;
// The server's bound for those that the lobby lists. Only the room's creator knows which they are, so all count as
// listed. A match needs about a quarter of it.
constexpr size_t kMostBytes = 1024;

}  // namespace

void RoomPropertySizes::Merge(const RoomPropertySizes& changes) {
    for (const auto& [key, bytes] : changes._bytes) Set(key, bytes);
}

bool RoomPropertySizes::HasSpaceFor(const RoomPropertySizes& changes) const {
    const auto takesNoMore = [this](const auto& change) {
        const auto old = _bytes.find(change.first);
        return old != _bytes.end() && change.second <= old->second;
    };
    if (std::ranges::all_of(changes._bytes, takesNoMore)) return true;  // so a match can start in the fullest room

    RoomPropertySizes merged = *this;
    merged.Merge(changes);
    size_t total = 1;  // a brace before them, and a comma or a brace after each
    for (const auto& [key, bytes] : merged._bytes) total += bytes + 1;
    return merged._bytes.size() <= kMostProperties && total <= kMostBytes;
}

}  // namespace quenrel
