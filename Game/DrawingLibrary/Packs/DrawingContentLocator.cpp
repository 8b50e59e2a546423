/*
 * Turns the ids of a group and a drawing into the place of the drawing's file, after checking both
 * against the group list. Each check that fails logs its reason through Nothing and yields an
 * empty optional.
 */
#include "Game/DrawingLibrary/Packs/DrawingContentLocator.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"

namespace quenrel {

namespace {

std::nullopt_t Nothing(const std::string& why) {
    LogError("[DrawingContentLocator] " + why);
    return std::nullopt;
}

}  // namespace

std::optional<DrawingContentRef> DrawingContentLocator::TryResolveSinglePlayerDrawing(const std::string& groupId,
                                                                                      const std::string& drawingId) {
    if (IsBlank(groupId)) return Nothing("groupId is null or empty.");
    if (IsBlank(drawingId)) return Nothing("drawingId is null or empty.");
    const PreviewGroupConfig* group = _drawings->GetGroupById(groupId);
    if (!group) return Nothing("Group '" + groupId + "' not found.");
    const auto& items = group->previewItems;
    // The path below is put together from the ids alone, so this check is what keeps a drawing
    // from being resolved under a group that doesn't list it.
    if (std::none_of(items.begin(), items.end(), [&](const auto& item) { return item.drawingId == drawingId; })) {
        return Nothing("Drawing '" + drawingId + "' was not found inside group '" + groupId + "'.");
    }
    // For example, "cats" and "cat_01" give "Drawings/cats/cat_01", used both as catalogue address
    // and as resource path.
    const std::string path = "Drawings/" + groupId + "/" + drawingId;
    return DrawingContentRef{
        drawingId,          groupId, path, path, IsBlank(group->assetPackName) ? std::string() : group->assetPackName,
        group->deliveryMode};
}

}  // namespace quenrel
