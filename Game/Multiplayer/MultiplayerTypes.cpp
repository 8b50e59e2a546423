#include "Game/Multiplayer/MultiplayerTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Multiplayer/Results/MultiplayerDrawCompleteHUD.h"

namespace quenrel {

void AddMultiplayerTypes() {
    ComponentTypes::Add<MultiplayerDrawCompleteHUD>("MultiplayerDrawCompleteHUD");
    ComponentTypes::Add<MultiplayerPlayerStatsUI>("MultiplayerPlayerStatsUI");
}

}  // namespace quenrel
