#pragma once

#include <memory>
#include <vector>

#include "Engine/Async/Cancel.h"

namespace quenrel {

class Step;
struct DrawingData;

class IDrawingSnapshotService {
public:
    virtual ~IDrawingSnapshotService() = default;
    // The strokes of these steps as they are saved, removed ones included.
    virtual Task<std::shared_ptr<DrawingData>> BuildSnapshotAsync(std::vector<Step*> steps, CancelToken ct) = 0;
};

}  // namespace quenrel
