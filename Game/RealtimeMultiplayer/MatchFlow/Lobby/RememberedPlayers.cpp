/*
 * Clears an incoming list of repeats and of numbers that aren't positive, sorts it, and then
 * stores it or takes only the local mark from it.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RememberedPlayers.h"

#include <algorithm>
#include <set>

namespace quenrel {

void RememberedPlayers::Remember(List players, bool allowShrink) {
    using Player = RealtimeLobbyCachedPlayer;
    std::set<int> seen;
    std::erase_if(players,
                  [&](const Player& each) { return each.ActorNumber <= 0 || !seen.insert(each.ActorNumber).second; });
    std::ranges::sort(players, {}, &Player::ActorNumber);
    if (players.empty()) return;

    // With three stored, a list of two replaces them only if allowShrink is set; otherwise the
    // three stay and just IsLocal moves.
    if (allowShrink || players.size() >= _players.size()) {
        _players = std::move(players);
    } else if (const auto local = std::ranges::find_if(players, &Player::IsLocal); local != players.end()) {
        for (Player& player : _players) player.IsLocal = player.ActorNumber == local->ActorNumber;
    }
}

}  // namespace quenrel
