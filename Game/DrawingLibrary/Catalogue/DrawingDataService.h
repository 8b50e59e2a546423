#pragma once

#include <memory>
#include <unordered_map>

#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"

namespace quenrel {

class IAssetProvider;
class IContentPolicyService;

// Reads the catalogue once and answers from tables. What the region doesn't see isn't there for anyone.
class DrawingDataService : public IDrawingDataService {
public:
    DrawingDataService(IAssetProvider* assetProvider, IContentPolicyService* policy)
        : _assetProvider(assetProvider), _policy(policy) {}

    void Load() override;
    std::vector<const PreviewGroupConfig*> GetAllGroups() const override;
    const PreviewGroupConfig* GetGroupById(const std::string& groupId) const override;
    std::vector<const MultiplayerDrawingConfig*> GetAllMultiplayerDrawings() const override;
    const MultiplayerDrawingConfig* GetMultiplayerDrawingById(const std::string& drawingId) const override;
    std::optional<DrawingPreviewInfo> TryGetDrawingPreviewInfo(const std::string& drawingId) const override;

private:
    struct Entry {
        const PreviewGroupConfig* group;
        const PreviewItemConfig* item;
    };
    bool IsLoaded() const;  // says so in the log when it isn't
    void BuildTables();

    IAssetProvider* _assetProvider;
    IContentPolicyService* _policy;
    std::shared_ptr<const PreviewGroupsConfig> _previewGroupsConfig;
    std::shared_ptr<const MultiplayerDrawingsConfig> _multiplayerDrawingsConfig;
    // Of two entries with one id the later one counts.
    std::unordered_map<std::string, const PreviewGroupConfig*> _groupsById;
    std::unordered_map<std::string, Entry> _drawingsById;
    std::unordered_map<std::string, const MultiplayerDrawingConfig*> _mpById;
};

}  // namespace quenrel
