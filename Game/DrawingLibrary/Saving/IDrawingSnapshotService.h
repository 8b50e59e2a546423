#pragma once

#include <vector>

#include "Engine/Async/Cancel.h"
#include "Game/DrawingLibrary/Records/DrawingData.h"

namespace quenrel {

class Step;

class IDrawingSnapshotService {
public:
    virtual ~IDrawingSnapshotService() = default;
    // The strokes of these steps as they are saved, removed ones included.
    virtual Task<DrawingData> BuildSnapshotAsync(std::vector<Step*> steps, CancelToken ct) = 0;
};

}  // namespace quenrel
