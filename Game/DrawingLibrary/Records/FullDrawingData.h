// A saved drawing with its entry in the list, as replay gets it. Never written to a file.
#pragma once

#include "Game/DrawingLibrary/Records/DrawingData.h"
#include "Game/DrawingLibrary/Records/DrawingMetadata.h"

namespace quenrel {

struct FullDrawingData {
    DrawingData Data;
    DrawingMetadata Metadata;
};

}  // namespace quenrel
