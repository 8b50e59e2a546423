/*
 * Tears down an abandoned match in order: the easel stops, the remote displays go, the HUD closes,
 * then the easel is released.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawLoopPayload.h"

#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"

namespace quenrel {

void RealtimeMultiplayerDrawLoopPayload::Abandon(IDrawingFactory& drawingFactory) {
    Stop();
    if (Remotes) std::exchange(Remotes, nullptr)->RemoveDisplays();
    if (Hud) Hud->Close();
    Release(drawingFactory);
}

}  // namespace quenrel
