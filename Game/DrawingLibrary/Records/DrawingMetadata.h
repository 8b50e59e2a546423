// The list of saved drawings, newest first.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Engine/Base/Fields.h"
#include "Game/DrawingLibrary/Records/SavedTime.h"

namespace quenrel {

struct DrawingMetadata {
    std::string Id;        // a GUID with hyphens
    std::string FileName;  // in the player's folder, like the preview's
    std::string PreviewFileName;
    std::optional<std::string> Title;
    SavedMoment CreatedAt;
    SavedDuration DrawingDuration;
    float Accuracy = 0;  // 0..1
    bool Neon = false;

    FIELDS(Id, FileName, PreviewFileName, Title, CreatedAt, DrawingDuration, Accuracy, Neon)
};

struct DrawingCollection {
    int FormatVersion = 1;  // what a file that doesn't say is; new files are 2
    std::vector<DrawingMetadata> Drawings;

    FIELDS(FormatVersion, Drawings)
};

}  // namespace quenrel
