#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Game/DrawingLibrary/Records/FullDrawingData.h"

namespace quenrel {

class DrawnLine;

// The player's sketchbook on the disk.
class IDrawingSaveService {
public:
    virtual ~IDrawingSaveService() = default;
    virtual void Initialize() = 0;  // reads the list; later calls do nothing
    // Whether the drawing is in the sketchbook now. Fails without lines and ends cancelled with the token; whatever
    // else goes wrong is logged, leaves nothing new in the list and gives false. With an `id` it is kept under that
    // one, and takes the place of the drawing that has it: at no moment does the list have both, or neither.
    virtual Task<bool> SaveDrawingAsync(std::string title, DrawingData drawingData,
                                        std::vector<std::shared_ptr<DrawnLine>> drawnLines,
                                        SavedDuration drawingDuration, float accuracy, bool neon, CancelToken ct,
                                        std::string id = {}) = 0;
    virtual std::vector<DrawingMetadata> GetSavedDrawings() const = 0;  // newest first
    virtual std::optional<FullDrawingData> LoadDrawing(const std::string& id) = 0;
    virtual void DeleteDrawing(const std::string& drawingId) = 0;
    virtual std::optional<DrawingMetadata> TryGetDrawingMetadata(const std::string& id) const = 0;
};

}  // namespace quenrel
