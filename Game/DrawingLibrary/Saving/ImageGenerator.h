/*
 * Turns strokes into a preview texture or a PNG file for sharing, through the two asynchronous
 * calls of the interface.
 */
#pragma once

#include "Engine/Graphics/Bitmap.h"
#include "Game/DrawingLibrary/Saving/IImageGenerator.h"

namespace quenrel {

// Pictures of finished drawings, whatever the player is looking at meanwhile.
class ImageGenerator : public IImageGenerator {
public:
    Task<std::string> GenerateImageForShareAsync(std::vector<std::shared_ptr<DrawnLine>> lines, bool neon,
                                                 CancelToken ct) override;
    Task<std::shared_ptr<Texture>> GeneratePreviewAsync(std::vector<std::shared_ptr<DrawnLine>> lines, bool neon,
                                                        CancelToken ct) override;
    // The provider is not owned and must live as long as pictures are shared.
    void Initialize(IPathProvider* pathProvider) override { _pathProvider = pathProvider; }

private:
    // While it is null, sharing a drawing that has strokes throws.
    IPathProvider* _pathProvider = nullptr;
};

}  // namespace quenrel
