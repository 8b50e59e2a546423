/*
 * Interface for finding a drawing's file by group id and drawing id; callers must be ready for an
 * empty optional.
 */
#pragma once

#include <optional>

#include "Game/DrawingLibrary/Packs/DrawingContentRef.h"

namespace quenrel {

class IDrawingContentLocator {
public:
    virtual ~IDrawingContentLocator() = default;
    virtual std::optional<DrawingContentRef> TryResolveSinglePlayerDrawing(const std::string& groupId,
                                                                           const std::string& drawingId) = 0;
};

}  // namespace quenrel
