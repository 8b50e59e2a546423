#pragma once

#include "Engine/Async/AsyncLock.h"
#include "Game/DrawingLibrary/Saving/DrawingListFile.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"

namespace quenrel {

class IImageGenerator;
class IPathProvider;

// The sketchbook in the player's folder: drawing_list.json, and for each drawing <id>.json and <id>_preview.png.
//
// A drawing is there as long as its files are: it enters the list last, and leaves it last. So a kill at any moment
// costs at most the drawing that was being saved, and nothing that was deleted comes back. The list in memory belongs
// to the main thread; workers get copies, and one of them at a time touches the files.
class DrawingSaveService : public IDrawingSaveService {
public:
    DrawingSaveService(IImageGenerator* images, IPathProvider* paths) : _images(images), _paths(paths) {}

    void Initialize() override;
    Task<bool> SaveDrawingAsync(std::string title, DrawingData drawingData,
                                std::vector<std::shared_ptr<DrawnLine>> drawnLines, SavedDuration drawingDuration,
                                float accuracy, bool neon, CancelToken ct, std::string id = {}) override;
    std::vector<DrawingMetadata> GetSavedDrawings() const override { return _drawings; }
    std::optional<FullDrawingData> LoadDrawing(const std::string& id) override;
    void DeleteDrawing(const std::string& drawingId) override;
    std::optional<DrawingMetadata> TryGetDrawingMetadata(const std::string& id) const override;

private:
    void EnsureReady() const;
    Task<> DeleteFilesAsync(DrawingMetadata drawing);
    DrawingListFile List() const;

    IImageGenerator* _images;
    IPathProvider* _paths;
    bool _initialized = false;
    std::vector<DrawingMetadata> _drawings;  // newest first
    AsyncLock _files;
};

}  // namespace quenrel
