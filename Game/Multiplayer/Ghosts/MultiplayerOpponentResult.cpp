#include "Game/Multiplayer/Ghosts/MultiplayerOpponentResult.h"

#include "Engine/Base/Text.h"

namespace quenrel {

std::string NameOfSlot(int index) { return "Player " + std::to_string(index + 1); }

std::string MultiplayerOpponentResult::ResolvedName() const {
    if (!IsBlank(Name)) return Name;
    return Data && !IsBlank(Data->PlayerName) ? Data->PlayerName : NameOfSlot(Index);
}

void MultiplayerOpponentResult::PauseReplayForAd() const {
    if (Display) Display->PauseForAd();
}

}  // namespace quenrel
