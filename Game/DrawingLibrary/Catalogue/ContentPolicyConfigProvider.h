#pragma once

#include "Game/DrawingLibrary/Catalogue/IContentPolicyService.h"

namespace quenrel {

// The rules themselves: what isn't shown in some countries, and what comes last there.
class ContentPolicyConfigProvider : public IContentPolicyConfigProvider {
public:
    const std::vector<RegionGroupRule>& GetRegionGroupRules() const override;
    const std::vector<RegionGroupOrderRule>& GetRegionGroupOrderRules() const override;
};

}  // namespace quenrel
