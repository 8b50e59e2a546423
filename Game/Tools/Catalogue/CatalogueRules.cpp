#include "Game/Tools/Catalogue/CatalogueRules.h"

namespace quenrel {

bool TakeTitleAsMissingId(PreviewItemConfig& item) {
    if (!item.drawingId.empty() || item.title.empty()) return false;
    item.drawingId = item.title;
    return true;
}

bool SyncVisualFlagsFromFirstPreviewItem(PreviewGroupConfig& group) {
    const auto first = std::ranges::find_if(group.previewItems, [](const PreviewItemConfig& item) {
        return !item.drawingId.empty() || !item.title.empty();
    });
    const bool neon = first != group.previewItems.end() && first->neon;
    return std::exchange(group.neon, neon) != neon;
}

}  // namespace quenrel
