#pragma once

#include "Game/DrawingLibrary/Replay/ReplayParticipantContext.h"

namespace quenrel {

struct ReplayParticipantBuilder {
    // The player first, then the opponents as they were saved.
    static std::vector<ReplayParticipantContext> Build(DrawingData drawing);
};

}  // namespace quenrel
