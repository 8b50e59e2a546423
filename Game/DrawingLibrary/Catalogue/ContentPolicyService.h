#pragma once

#include <set>

#include "Game/DrawingLibrary/Catalogue/IContentPolicyService.h"

namespace quenrel {

class IRegionService;

// What the rules mean for the present region.
class ContentPolicyService : public IContentPolicyService {
public:
    ContentPolicyService(IRegionService* region, IContentPolicyConfigProvider* config);
    ~ContentPolicyService() override;
    bool IsGroupAllowed(const std::string& groupId) const override;
    bool ShouldMoveGroupToEnd(const std::string& groupId) const override;

private:
    void BuildCache();

    IRegionService* _region;
    IContentPolicyConfigProvider* _config;
    std::set<std::string> _excludedGroups, _moveToEndGroups;  // in lower case: rules don't care about it
};

}  // namespace quenrel
