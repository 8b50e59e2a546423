// Where a stranger's recorded battle enters the game.
#pragma once

#include <memory>
#include <string>

#include "Game/DadiZaze/Rules/SpellBattleTrack.h"

namespace quenrel {

// Somewhat more than the sheet. What lies beyond would be drawn over the player's own figure.
inline constexpr Vec2 kOpponentReach{3.4f, 5};

// The track of a battle document, without the strokes that no hand can have drawn, without the figures that are left
// with none, and with places, times and accuracies within bounds. None when the document has no track; throws JsonError
// when it is none.
std::shared_ptr<const SpellBattleTrack> ReadOpponentTrack(const std::string& document);

}  // namespace quenrel
