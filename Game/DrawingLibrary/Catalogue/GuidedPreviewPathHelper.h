#pragma once

#include <string>

#include "Engine/Base/Text.h"

namespace quenrel {

struct GuidedPreviewPathHelper {
    // Where a drawing's picture is; empty without both ids.
    static std::string GetSpritePath(const std::string& groupId, const std::string& drawingId) {
        if (IsBlank(groupId) || IsBlank(drawingId)) return {};
        return "Preview/GuidedPreview/" + std::string(Trim(groupId)) + "/" + std::string(Trim(drawingId));
    }
};

}  // namespace quenrel
