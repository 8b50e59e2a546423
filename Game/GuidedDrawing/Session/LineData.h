// A stroke as a step keeps it.
#pragma once

#include <memory>

#include "Game/DrawScripts/Strokes/DeletionReason.h"

namespace quenrel {

class DrawnLine;
struct LineRuntimeSettings;

struct LineData {
    std::shared_ptr<quenrel::DrawnLine> DrawnLine;
    std::shared_ptr<LineRuntimeSettings> LineSettings;  // what it was filed with
    int StepIndex = 0;
    DeletionReason DeletedBy = DeletionReason::None;
};

}  // namespace quenrel
