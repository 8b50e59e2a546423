#pragma once

#include <memory>

#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/MultiplayerLobbyPayload.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerPayload.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeOpponents.h"
#include "Game/SoloDrawing/Easel/Easel.h"

namespace quenrel {

class EmojiRainSpawner;
class MultiplayerDrawHUD;

// A live match that is ready to begin.
struct RealtimeMultiplayerDrawLoopPayload : Easel {
    RealtimeMultiplayerPayload EntryPayload;  // with the part that the player draws
    Ref<MultiplayerDrawHUD> Hud;
    Ref<EmojiRainSpawner> EmojiEffects;
    std::unique_ptr<RealtimeOpponents> Remotes;
    MultiplayerLobbyPayload WayBack;  // for when the connection breaks
    bool IsRejoin = false;            // the player was in this match before

    // For a match that is given up: the others' strokes vanish, the HUD leaves, and the easel is released.
    void Abandon(IDrawingFactory& drawingFactory);
};

}  // namespace quenrel
