// Measures or deletes one folder inside the player's.
#pragma once

#include "Engine/Data/Files.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

class ResourceClearManager : public Component {
public:
    std::string folderName = "Drawings";

    struct Stats {
        int fileCount = 0;
        int64_t totalBytes = 0;
    };

    Path GetFolderPath() const { return Files::DataFolder() / folderName; }
    // False, with a log line, when it is missing, a link, not strictly inside the player's folder, or can't be deleted.
    bool ClearAllDrawings() const;
    Stats GetStats() const;  // at any depth; throws when the folder can't be walked
};

}  // namespace quenrel
