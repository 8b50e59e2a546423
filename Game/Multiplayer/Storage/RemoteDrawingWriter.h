#pragma once

#include <string>

#include "Game/Multiplayer/Storage/RemoteDrawingData.h"

namespace quenrel {

// The record as it is uploaded. Moderators see the whole drawing at once and approve no line that is too fine for that,
// so such lines leave the game thicker than they were drawn. Safe on any thread.
std::string WriteRemoteDrawing(RemoteDrawingData record);

}  // namespace quenrel
