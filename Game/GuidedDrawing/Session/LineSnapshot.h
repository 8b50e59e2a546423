// A stroke on its way into a saved drawing: everything about it, and nothing of the scene, so a worker may go on with
// it.
#pragma once

#include "Game/DrawScripts/Strokes/LineDataForSave.h"

namespace quenrel {

using LineSnapshot = LineDataForSave;

}  // namespace quenrel
