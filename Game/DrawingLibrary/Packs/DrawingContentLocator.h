/*
 * Declares the locator that finds drawings through the game's own list of groups.
 */
#pragma once

#include "Game/DrawingLibrary/Packs/IDrawingContentLocator.h"

namespace quenrel {

class IDrawingDataService;

class DrawingContentLocator : public IDrawingContentLocator {
public:
    explicit DrawingContentLocator(IDrawingDataService* drawings) : _drawings(drawings) {}
    std::optional<DrawingContentRef> TryResolveSinglePlayerDrawing(const std::string& groupId,
                                                                   const std::string& drawingId) override;

private:
    // Not owned; it is used at each lookup, so it has to outlive the locator.
    IDrawingDataService* _drawings;
};

}  // namespace quenrel
