#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RememberedPlayers.h"

#include <algorithm>

namespace quenrel {

void RememberedPlayers::Remember(List players, bool allowShrink) {
    using Player = RealtimeLobbyCachedPlayer;
    std::erase_if(players, [](const Player& player) { return player.ActorNumber <= 0; });
    std::ranges::stable_sort(players, {}, &Player::ActorNumber);
    players.erase(std::ranges::unique(players, {}, &Player::ActorNumber).begin(), players.end());
    if (players.empty()) return;

    if (allowShrink || players.size() >= _players.size()) {
        _players = std::move(players);
    } else if (const auto local = std::ranges::find_if(players, &Player::IsLocal); local != players.end()) {
        for (Player& player : _players) player.IsLocal = player.ActorNumber == local->ActorNumber;
    }
}

}  // namespace quenrel
