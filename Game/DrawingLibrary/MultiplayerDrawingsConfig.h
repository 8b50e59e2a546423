// Pictures in several parts, one for each player.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Base/Fields.h"

namespace quenrel {

struct MultiplayerDrawingConfig {
    std::string drawingId;
    std::string title;  // when there is no text for "drw." + id
    bool neon = false;
    int totalParts = 2;
    std::string authorName;

    FIELDS(drawingId, title, neon, totalParts, authorName)
};

struct MultiplayerDrawingsConfig {
    std::vector<std::shared_ptr<MultiplayerDrawingConfig>> drawings;  // none is skipped

    FIELDS(drawings)
};

}  // namespace quenrel
