// drawing_list.json in the player's folder, and beside it the list as it was before the last change.
//
// What a damaged list has lost comes from the backup, and from the drawings' own files. The damaged one is kept for
// somebody to mend by hand, and never becomes the backup.
#pragma once

#include <vector>

#include "Engine/Data/Files.h"
#include "Game/DrawingLibrary/Records/DrawingMetadata.h"

namespace quenrel {

class DrawingListFile {
public:
    explicit DrawingListFile(Path folder) : _folder(std::move(folder)) {}

    std::vector<DrawingMetadata> Load() const;                  // newest first; what goes wrong is logged
    void Save(std::vector<DrawingMetadata> drawings) const;     // throws IoError
    bool TrySave(std::vector<DrawingMetadata> drawings) const;  // logs it instead

    // A file that an entry names. No name leads out of the folder.
    Path FileOf(const std::string& name) const { return _folder / Path(name).filename(); }

private:
    // True when drawings were known by their files alone. To read them takes a while, and the next start needn't.
    bool Recover(DrawingCollection& list) const;

    Path _folder;
};

}  // namespace quenrel
