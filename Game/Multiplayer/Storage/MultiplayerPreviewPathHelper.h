#pragma once

#include <string>

#include "Engine/Base/Text.h"

namespace quenrel {

struct MultiplayerPreviewPathHelper {
    static std::string GetSpritePath(const std::string& drawingId) {
        if (IsBlank(drawingId)) return {};
        return "Preview/MultiplayerPreview/" + std::string(Trim(drawingId));
    }
};

}  // namespace quenrel
