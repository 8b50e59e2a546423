/*
 * Loads the two catalogue configs, indexes them by id and answers queries from those tables. Load
 * has to succeed for both files first; until then a query logs an error and returns nothing. The
 * tables hold plain pointers into the configs, which the shared pointers keep alive. Queries about
 * groups and previews ask the policy on each call, so the tables don't depend on the region.
 */
#include "Game/DrawingLibrary/Catalogue/DrawingDataService.h"

#include "Game/DrawingLibrary/Catalogue/GuidedPreviewPathHelper.h"
#include "Game/DrawingLibrary/Catalogue/IContentPolicyService.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"

namespace quenrel {

namespace {

const std::string kPreviewGroupsConfigPath = "Configs/PreviewGroupsConfig";
const std::string kMultiplayerDrawingsConfigPath = "Configs/MultiplayerDrawingsConfig";

// A missing key gives a value-initialized result: a null pointer, or for _drawingsById an Entry
// with both pointers null.
template <class Map>
typename Map::mapped_type Find(const Map& map, const std::string& key) {
    const auto found = map.find(key);
    return found != map.end() ? found->second : typename Map::mapped_type{};
}

}  // namespace

void DrawingDataService::Load() {
    // With one config missing, the next call loads both again. Replacing the one that was there is
    // harmless, since no table points into it before both have arrived.
    if (_previewGroupsConfig && _multiplayerDrawingsConfig) return;
    _previewGroupsConfig = _assetProvider->LoadAsset<PreviewGroupsConfig>(kPreviewGroupsConfigPath);
    if (!_previewGroupsConfig) {
        LogError("DrawingDataService: Could not load PreviewGroupsConfig from '" + kPreviewGroupsConfigPath + "'");
    }
    _multiplayerDrawingsConfig = _assetProvider->LoadAsset<MultiplayerDrawingsConfig>(kMultiplayerDrawingsConfigPath);
    if (!_multiplayerDrawingsConfig) {
        LogError("DrawingDataService: Could not load MultiplayerDrawingsConfig from '" +
                 kMultiplayerDrawingsConfigPath + "'");
    }
    if (_previewGroupsConfig && _multiplayerDrawingsConfig) {
        BuildTables();
    } else {
        // Comes on top of the error for the file itself, so one missing config leaves two lines in
        // the log.
        LogError("DrawingDataService: One or both configs failed to load. Service will remain in NOT LOADED state.");
    }
}

// Runs at most once, because Load returns early as soon as both configs are set. That is why
// nothing is cleared first.
void DrawingDataService::BuildTables() {
    for (const PreviewGroupConfig& group : _previewGroupsConfig->groups) {
        if (group.groupId.empty()) continue;
        _groupsById[group.groupId] = &group;
        // One table spans all groups: if a drawing id stands in two groups, its preview belongs to
        // the later group.
        for (const PreviewItemConfig& item : group.previewItems) _drawingsById[item.drawingId] = {&group, &item};
    }
    for (const MultiplayerDrawingConfig& drawing : _multiplayerDrawingsConfig->drawings) {
        _mpById[drawing.drawingId] = &drawing;
    }
}

bool DrawingDataService::IsLoaded() const {
    if (_previewGroupsConfig && _multiplayerDrawingsConfig) return true;
    LogError("DrawingDataService: Data not loaded. Call Load() and ensure BOTH configs are present.");
    return false;
}

std::vector<const PreviewGroupConfig*> DrawingDataService::GetAllGroups() const {
    if (!IsLoaded()) return {};
    // Two lists keep the file's order within each part. Easter, Animals, Symbols, Cats with
    // Symbols excluded and Easter moved becomes Animals, Cats, Easter.
    std::vector<const PreviewGroupConfig*> groups, atTheEnd;
    for (const PreviewGroupConfig& group : _previewGroupsConfig->groups) {
        if (!_policy->IsGroupAllowed(group.groupId)) continue;
        (_policy->ShouldMoveGroupToEnd(group.groupId) ? atTheEnd : groups).push_back(&group);
    }
    groups.insert(groups.end(), atTheEnd.begin(), atTheEnd.end());
    return groups;
}

const PreviewGroupConfig* DrawingDataService::GetGroupById(const std::string& groupId) const {
    // A group hidden by the policy gives null without a warning; the warning below is for allowed
    // ids that the table lacks.
    if (!IsLoaded() || groupId.empty() || !_policy->IsGroupAllowed(groupId)) return nullptr;
    const PreviewGroupConfig* group = Find(_groupsById, groupId);
    if (!group) LogWarning("DrawingDataService: Group ID '" + groupId + "' not found.");
    return group;
}

// The policy has no say here, since its rules are about groups and these drawings have none.
std::vector<const MultiplayerDrawingConfig*> DrawingDataService::GetAllMultiplayerDrawings() const {
    std::vector<const MultiplayerDrawingConfig*> drawings;
    if (!IsLoaded()) return drawings;
    for (const MultiplayerDrawingConfig& drawing : _multiplayerDrawingsConfig->drawings) drawings.push_back(&drawing);
    return drawings;
}

const MultiplayerDrawingConfig* DrawingDataService::GetMultiplayerDrawingById(const std::string& drawingId) const {
    if (!IsLoaded() || drawingId.empty()) return nullptr;
    const MultiplayerDrawingConfig* drawing = Find(_mpById, drawingId);
    if (!drawing) LogWarning("DrawingDataService: Multiplayer drawing ID '" + drawingId + "' not found.");
    return drawing;
}

std::optional<DrawingPreviewInfo> DrawingDataService::TryGetDrawingPreviewInfo(const std::string& drawingId) const {
    if (!IsLoaded() || drawingId.empty()) return std::nullopt;
    const auto [group, item] = Find(_drawingsById, drawingId);
    // The item is tested before the group is touched. BuildTables sets both together, so an item
    // that isn't null has its group.
    if (!item || !_policy->IsGroupAllowed(group->groupId)) return std::nullopt;
    return DrawingPreviewInfo{drawingId, group->groupId, item->title,
                              GuidedPreviewPathHelper::GetSpritePath(group->groupId, drawingId), item};
}

}  // namespace quenrel
