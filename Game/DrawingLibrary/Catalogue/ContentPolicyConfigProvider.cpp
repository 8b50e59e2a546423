/*
 * Holds the country rules as fixed tables, each pairing a group id with region codes.
 */
#include "Game/DrawingLibrary/Catalogue/ContentPolicyConfigProvider.h"

namespace quenrel {

const std::vector<RegionGroupRule>& ContentPolicyConfigProvider::GetRegionGroupRules() const {
    // Static because a reference is returned: the table is built at the first call and then shared
    // by all providers.
    static const std::vector<RegionGroupRule> rules = {
        {"Symbols", {"SA", "AE", "QA", "KW", "BH", "OM", "EG", "JO", "IQ", "MA", "DZ", "TN", "LB"}},
    };
    return rules;
}

const std::vector<RegionGroupOrderRule>& ContentPolicyConfigProvider::GetRegionGroupOrderRules() const {
    // Separate from the exclusions: "AE" hides "Symbols" but leaves "Easter" in its place.
    static const std::vector<RegionGroupOrderRule> rules = {
        {"Easter", {"SA", "IQ", "EG", "DZ", "MA", "TN", "OM"}},
    };
    return rules;
}

}  // namespace quenrel
