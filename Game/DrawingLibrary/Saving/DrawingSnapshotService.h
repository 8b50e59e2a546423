#pragma once

#include "Game/DrawingLibrary/Saving/IDrawingSnapshotService.h"

namespace quenrel {

// The main thread only copies the strokes; a worker thins them.
class DrawingSnapshotService : public IDrawingSnapshotService {
public:
    Task<DrawingData> BuildSnapshotAsync(std::vector<Step*> steps, CancelToken ct) override;
};

}  // namespace quenrel
