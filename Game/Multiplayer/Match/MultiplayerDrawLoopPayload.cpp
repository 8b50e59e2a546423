#include "Game/Multiplayer/Match/MultiplayerDrawLoopPayload.h"

#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"

namespace quenrel {

void MultiplayerDrawLoopPayload::Abandon(IDrawingFactory& drawingFactory) {
    Stop();
    for (const auto& ghost : GhostOpponents) {
        if (ghost->Display()) ghost->Display()->GetNode().Destroy();
    }
    GhostOpponents.clear();
    if (Hud) Hud->Close();
    Release(drawingFactory);
}

}  // namespace quenrel
