// drawing_list.json in the player's folder, and beside it the list as it was before the last change.
//
// A drawing is there as long as its files are; the list only tells more about it. So it may be an old one that was put
// back, or that of another computer. When it is damaged the backup helps out, and the damaged one is kept for somebody
// to mend by hand, and never becomes the backup.
#pragma once

#include <vector>

#include "Engine/Data/Files.h"
#include "Game/DrawingLibrary/Records/DrawingMetadata.h"

namespace quenrel {

class DrawingListFile {
public:
    explicit DrawingListFile(Path folder) : _folder(std::move(folder)) {}

    std::vector<DrawingMetadata> Load() const;  // newest first; what goes wrong is logged
    // Keeps what the present list names besides, as another game may have added it, but for a file that was deleted.
    // Throws IoError.
    void Save(std::vector<DrawingMetadata> drawings, const std::string& deletedFile = "") const;
    void TrySave(std::vector<DrawingMetadata> drawings, const std::string& deletedFile = "") const;  // logs it instead

    // A file that an entry names. No name leads out of the folder.
    Path FileOf(const std::string& name) const { return _folder / Path(name).filename(); }

private:
    void AddBackup(DrawingCollection& list) const;

    Path _folder;
};

}  // namespace quenrel
