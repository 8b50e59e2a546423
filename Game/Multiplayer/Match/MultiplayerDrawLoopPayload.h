#pragma once

#include <memory>
#include <vector>

#include "Game/Multiplayer/Ghosts/GhostOpponent.h"
#include "Game/Multiplayer/Storage/MultiplayerEntryPayload.h"
#include "Game/SoloDrawing/Easel/Easel.h"

namespace quenrel {

class EmojiRainSpawner;
class MultiplayerDrawHUD;

// A match that is ready to begin. When the player's part could not be loaded, the easel has no session.
struct MultiplayerDrawLoopPayload : Easel {
    MultiplayerEntryPayload EntryPayload;
    Ref<MultiplayerDrawHUD> Hud;
    Ref<EmojiRainSpawner> EmojiEffects;
    std::vector<std::unique_ptr<GhostOpponent>> GhostOpponents;  // by slot; none: the player draws alone

    // For a match that is given up: the ghosts vanish, the HUD leaves, and the easel is released.
    void Abandon(IDrawingFactory& drawingFactory);
};

}  // namespace quenrel
