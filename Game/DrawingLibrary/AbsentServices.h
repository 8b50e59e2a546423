// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/DrawingLibrary/IAssetPackDeliveryService.h"
#include "Game/DrawingLibrary/IContentPolicyService.h"
#include "Game/DrawingLibrary/IDrawingContentLocator.h"
#include "Game/DrawingLibrary/IDrawingDataService.h"
#include "Game/DrawingLibrary/IDrawingSaveService.h"
#include "Game/DrawingLibrary/IDrawingSnapshotService.h"
#include "Game/DrawingLibrary/IRegionService.h"

namespace quenrel {

// The catalogue stays empty whether or not Load was called. Lists have no entries, and a lookup
// gives null or an empty optional for any id, so callers go through their not-found path.
class AbsentDrawingDataService : public IDrawingDataService {
public:
    void Load() override {}
    std::vector<const PreviewGroupConfig*> GetAllGroups() const override { return {}; }
    const PreviewGroupConfig* GetGroupById(const std::string&) const override { return nullptr; }
    std::vector<const MultiplayerDrawingConfig*> GetAllMultiplayerDrawings() const override { return {}; }
    const MultiplayerDrawingConfig* GetMultiplayerDrawingById(const std::string&) const override { return nullptr; }
    std::optional<DrawingPreviewInfo> TryGetDrawingPreviewInfo(const std::string&) const override { return {}; }
};

class AbsentDrawingContentLocator : public IDrawingContentLocator {
public:
    // No pair of ids resolves, so no content reference ever comes from here.
    std::optional<DrawingContentRef> TryResolveSinglePlayerDrawing(const std::string&, const std::string&) override {
        return {};
    }
};

// Knows nothing about packs and judges by the content alone: what needs no delivery is there
// already, and what needs one can't be had. Both methods ask the same question, so their answers
// agree.
class AbsentAssetPackDeliveryService : public IAssetPackDeliveryService {
public:
    Task<AssetPackAvailabilityStatus> GetStatusAsync(DrawingContentRef content, CancelToken) override {
        // Never reports a download in progress, so a caller that waits for a change of status
        // would wait forever.
        return FromResult(content.RequiresAssetPackDelivery() ? AssetPackAvailabilityStatus::Unavailable
                                                              : AssetPackAvailabilityStatus::NotRequired);
    }
    Task<bool> EnsureAvailableAsync(DrawingContentRef content, CancelToken) override {
        // False means that the content can't be opened; no delivery is started and the cancel
        // token is ignored.
        return FromResult(!content.RequiresAssetPackDelivery());
    }
};

// Keeps nothing between calls. Saving reports failure, and listing, loading and metadata agree
// with that by finding no drawing.
class AbsentDrawingSaveService : public IDrawingSaveService {
public:
    void Initialize() override {}
    // The arguments are taken by value and dropped, so the caller's drawing isn't changed.
    Task<bool> SaveDrawingAsync(std::string, DrawingData, std::vector<std::shared_ptr<DrawnLine>>, SavedDuration, float,
                                bool, CancelToken) override {
        return FromResult(false);
    }
    std::vector<DrawingMetadata> GetSavedDrawings() const override { return {}; }
    std::optional<FullDrawingData> LoadDrawing(const std::string&) override { return {}; }
    // Does nothing for any id, so deleting twice or deleting an unknown drawing is no special
    // case.
    void DeleteDrawing(const std::string&) override {}
    std::optional<DrawingMetadata> TryGetDrawingMetadata(const std::string&) const override { return {}; }
};

class AbsentDrawingSnapshotService : public IDrawingSnapshotService {
public:
    // The steps aren't read, so null entries or an empty list make no difference. The result is a
    // default DrawingData, not an error.
    Task<DrawingData> BuildSnapshotAsync(std::vector<Step*>, CancelToken) override { return FromResult(DrawingData()); }
};

class AbsentRegionService : public IRegionService {
public:
    std::string RegionCode() const override { return {}; }
    // The override is dropped, so RegionCode stays empty afterwards.
    void SetOverride(const std::string&) override {}
};

// Supplies no rules, so a policy built on it excludes no group and moves none.
class AbsentContentPolicyConfigProvider : public IContentPolicyConfigProvider {
public:
    const std::vector<RegionGroupRule>& GetRegionGroupRules() const override { return _rules; }
    const std::vector<RegionGroupOrderRule>& GetRegionGroupOrderRules() const override { return _orderRules; }

private:
    // Kept as members because the getters return references, which stay valid only as long as this
    // provider lives. Nothing fills either list.
    std::vector<RegionGroupRule> _rules;
    std::vector<RegionGroupOrderRule> _orderRules;
};

// Gives the same answers for any id as a policy without rules: each group is shown and keeps its
// place.
class AbsentContentPolicyService : public IContentPolicyService {
public:
    bool IsGroupAllowed(const std::string&) const override { return true; }
    bool ShouldMoveGroupToEnd(const std::string&) const override { return false; }
};

}  // namespace quenrel
