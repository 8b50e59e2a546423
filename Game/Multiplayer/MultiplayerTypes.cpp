#include "Game/Multiplayer/MultiplayerTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Multiplayer/Hud/EmojiDialog.h"
#include "Game/Multiplayer/Hud/EmojiRainSpawner.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Multiplayer/Hud/PaintedWord.h"

namespace quenrel {

void AddMultiplayerTypes() {
    ComponentTypes::Add<MultiplayerDrawHUD>("MultiplayerDrawHUD");
    ComponentTypes::Add<OpponentProgressWidget>("OpponentProgressWidget");
    ComponentTypes::Add<StatusTextAnimator>("StatusTextAnimator");
    ComponentTypes::Add<PaintedWord>("PaintedWord");
    ComponentTypes::Add<EmojiButton>("EmojiButton");
    ComponentTypes::Add<EmojiDialog>("EmojiDialog");
    ComponentTypes::Add<EmojiRainSpawner>("EmojiRainSpawner");
}

}  // namespace quenrel
