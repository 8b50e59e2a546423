/*
 * Makes a chain of hashes for one room and hands it out from its end backwards, so that the next
 * key hashes to the last one shown.
 */
#include "Game/RealtimeMultiplayer/Networking/Client/ReturnKeys.h"

#include "Engine/Base/Hash.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

constexpr int kMostReturns = 1024;  // a knock at a full room counts too

}  // namespace

std::string ReturnKeys::For(std::string room) {
    room = ToLowerInvariant(room);  // as the server takes it
    if (room != _room || _left.empty()) {
        _room = std::move(room);
        _left = {Sha256(NewGuid())};
        while (_left.size() < kMostReturns) _left.push_back(Sha256(_left.back()));
    }
    std::string key = std::move(_left.back());
    _left.pop_back();
    return key;
}

bool ReturnKeys::IsLater(const std::string& key, const std::string& earlier) {
    std::string older = key;
    // Hashes before it compares, so a key does not count as later than itself; skipped keys are
    // bridged by further rounds.
    for (int i = 0; i < kMostReturns; ++i) {
        older = Sha256(older);
        if (older == earlier) return true;
    }
    return false;
}

}  // namespace quenrel
