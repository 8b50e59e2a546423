// Where a stranger's record enters the game. Whatever comes out can be timed, drawn, animated and saved as it is.
#pragma once

#include <string>

#include "Game/Multiplayer/Storage/RemoteDrawingData.h"

namespace quenrel {

// Throws when the text is no record, or above 1 MiB. Strokes that no hand could have drawn are left out, and so is a
// plan that can't be played; accuracy, times, colours and the name are held to their ranges. `Lines` may come out
// empty. Safe on any thread.
RemoteDrawingData ReadRemoteDrawing(const std::string& json);

}  // namespace quenrel
