// Where a stranger's recorded battle enters the game.
#pragma once

#include <memory>
#include <string>

#include "Game/DadiZaze/Rules/SpellBattleTrack.h"

namespace quenrel {

// The track of a battle document, without the strokes that no hand can have drawn, without the figures that are left
// with none, and with places, times and accuracies within bounds. None when the document has no track; throws JsonError
// when it is none.
std::shared_ptr<const SpellBattleTrack> ReadOpponentTrack(const std::string& document);

}  // namespace quenrel
