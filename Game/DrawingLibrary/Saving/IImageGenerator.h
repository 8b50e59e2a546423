#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"

namespace quenrel {

class DrawnLine;
class IPathProvider;
class Texture;

// Pictures of finished drawings.
class IImageGenerator {
public:
    virtual ~IImageGenerator() = default;
    // The path of the PNG file, 700 by 700; empty when there is none.
    virtual Task<std::string> GenerateImageForShareAsync(std::vector<std::shared_ptr<DrawnLine>> lines, bool neon,
                                                         CancelToken ct) = 0;
    // 256 by 256.
    virtual Task<std::shared_ptr<Texture>> GeneratePreviewAsync(std::vector<std::shared_ptr<DrawnLine>> lines,
                                                                bool neon, CancelToken ct) = 0;
    virtual void Initialize(IPathProvider* pathProvider) = 0;
};

}  // namespace quenrel
