/*
 * Answers whether a group is shown or comes last in the current region. The rules are boiled down
 * to two sets of group ids, rebuilt whenever the region changes, so a query is a single lookup.
 */
#include "Game/DrawingLibrary/Catalogue/ContentPolicyService.h"

#include "Engine/Base/Text.h"
#include "Game/DrawingLibrary/Catalogue/IRegionService.h"

namespace quenrel {

ContentPolicyService::ContentPolicyService(IRegionService* region, IContentPolicyConfigProvider* config)
    : _region(region), _config(config) {
    // The code passed along is ignored and RegionCode is read again, so the service must have
    // updated it before it raises the event.
    _region->OnRegionChanged.Subscribe(this, [this](const std::string&) { BuildCache(); });
    BuildCache();
}

// The callback holds this object's pointer. The region service has to outlive it.
ContentPolicyService::~ContentPolicyService() { _region->OnRegionChanged.UnsubscribeAll(this); }

void ContentPolicyService::BuildCache() {
    const std::string region = _region->RegionCode();
    const auto names = [&region](const std::vector<std::string>& regions) {
        return std::find(regions.begin(), regions.end(), region) != regions.end();
    };
    _excludedGroups.clear();
    for (const RegionGroupRule& rule : _config->GetRegionGroupRules()) {
        // Group ids are lowered here and in the queries, so case doesn't matter; region codes must
        // match exactly.
        if (names(rule.excludedRegions)) _excludedGroups.insert(ToLowerInvariant(rule.groupId));
    }
    _moveToEndGroups.clear();
    for (const RegionGroupOrderRule& rule : _config->GetRegionGroupOrderRules()) {
        if (names(rule.moveToEndRegions)) _moveToEndGroups.insert(ToLowerInvariant(rule.groupId));
    }
}

bool ContentPolicyService::IsGroupAllowed(const std::string& groupId) const {
    return !_excludedGroups.contains(ToLowerInvariant(groupId));
}

bool ContentPolicyService::ShouldMoveGroupToEnd(const std::string& groupId) const {
    return _moveToEndGroups.contains(ToLowerInvariant(groupId));
}

}  // namespace quenrel
