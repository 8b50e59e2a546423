/*
 * Defines the queries on the drawing catalogue, answered with pointers to its entries or null.
 * Load comes before the queries.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"

namespace quenrel {

// The texts are copies, but PreviewConfig points into the catalogue and isn't owned here.
// TryGetDrawingPreviewInfo fills it together with the ids and the sprite path.
struct DrawingPreviewInfo {
    std::string DrawingId;
    std::string GroupId;
    std::string Title;
    std::string SpritePath;
    const PreviewItemConfig* PreviewConfig = nullptr;
};

// The catalogue of all drawings, as this region sees it.
class IDrawingDataService {
public:
    virtual ~IDrawingDataService() = default;
    virtual void Load() = 0;
    virtual std::vector<const PreviewGroupConfig*> GetAllGroups() const = 0;
    virtual const PreviewGroupConfig* GetGroupById(const std::string& groupId) const = 0;
    virtual std::vector<const MultiplayerDrawingConfig*> GetAllMultiplayerDrawings() const = 0;
    virtual const MultiplayerDrawingConfig* GetMultiplayerDrawingById(const std::string& drawingId) const = 0;
    virtual std::optional<DrawingPreviewInfo> TryGetDrawingPreviewInfo(const std::string& drawingId) const = 0;
};

}  // namespace quenrel
