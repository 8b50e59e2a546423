// What is filled in for an author who edits the catalogue. The game itself takes the catalogue as it stands.
#pragma once

#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"

namespace quenrel {

// Each says whether it has changed anything.
bool TakeTitleAsMissingId(PreviewItemConfig& item);
// The group is neon when its first drawing is. A null in the file reads as an item without id and title, and is none.
bool SyncVisualFlagsFromFirstPreviewItem(PreviewGroupConfig& group);

}  // namespace quenrel
