// Where a stranger's recorded battle enters the game, and the moderators' tool.
#pragma once

#include <memory>
#include <string>

#include "Game/DadiZaze/Rules/SpellBattleTrack.h"

namespace quenrel {

// Somewhat more than the sheet. What lies beyond would cover the player's own figure, or be covered by the opponent's
// hat and the plates with the names: a moderator would see other pictures than the player.
inline constexpr Vec2 kOpponentReach{3.4f, 3.9f};

// A battle document, with its track as far as a battle can have recorded it: a stroke for each figure, drawn by a hand,
// with places, times and accuracies within bounds. Figures without one are left out, and so is a level that there
// isn't. The track is none when the document has none; throws JsonError when it is no document.
DadiZazeBattleSave ReadOpponent(const std::string& document);

inline std::shared_ptr<const SpellBattleTrack> ReadOpponentTrack(const std::string& document) {
    return ReadOpponent(document).track;
}

}  // namespace quenrel
