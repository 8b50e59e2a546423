#pragma once

#include "Game/DrawingLibrary/Replay/ReplayRuntimeHierarchy.h"

namespace quenrel {

class DrawnLine;

// Collects the strokes of a completely drawn replay for one picture of them all.
class ReplayShareBuilder {
public:
    using Lines = std::vector<std::shared_ptr<DrawnLine>>;

    explicit ReplayShareBuilder(ReplayRuntimeHierarchy& runtimeHierarchy) : _runtimeHierarchy(runtimeHierarchy) {}

    // Participant by participant: first the lines, then the pixel strokes.
    Lines BuildCombinedShareLines(std::span<ReplayParticipantContext> participants);

private:
    static void AppendRuntimeShareLines(const ReplayParticipantContext& ctx, Lines& output);
    void AppendTileShareLines(ReplayParticipantContext& ctx, Lines& output);

    ReplayRuntimeHierarchy& _runtimeHierarchy;
};

}  // namespace quenrel
