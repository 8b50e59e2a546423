/*
 * Describes, per group id, the regions that don't see a group or see it last, and separates the
 * provider of these rules from the service that applies them.
 */
#pragma once

#include <string>
#include <vector>

namespace quenrel {

struct RegionGroupRule {
    std::string groupId;
    std::vector<std::string> excludedRegions;
};
struct RegionGroupOrderRule {
    std::string groupId;
    std::vector<std::string> moveToEndRegions;
};

class IContentPolicyConfigProvider {
public:
    virtual ~IContentPolicyConfigProvider() = default;
    // Returned by reference, so the provider must keep the list alive.
    virtual const std::vector<RegionGroupRule>& GetRegionGroupRules() const = 0;
    virtual const std::vector<RegionGroupOrderRule>& GetRegionGroupOrderRules() const = 0;
};

// Which groups a region sees, and in which order.
class IContentPolicyService {
public:
    virtual ~IContentPolicyService() = default;
    virtual bool IsGroupAllowed(const std::string& groupId) const = 0;
    virtual bool ShouldMoveGroupToEnd(const std::string& groupId) const = 0;
};

}  // namespace quenrel
