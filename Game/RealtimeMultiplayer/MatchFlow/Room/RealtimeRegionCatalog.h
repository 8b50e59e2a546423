// The regions that a player can choose from. The server's last list is kept, so that there is one before connecting.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace quenrel {

struct RealtimeRegionCatalog {
    static constexpr const char* Auto = "auto";
    static constexpr const char* AutoDisplay = "Auto";
    static constexpr const char* CachedRegionsPrefsKey = "rt.cached_regions_v1";
    static constexpr std::array FallbackRegions = {"ru", "eu", "tr", "cae", "us",  "ussc", "uae", "usw", "asia",
                                                   "za", "hk", "sa", "jp",  "rue", "au",   "in",  "kr"};

    static std::string Normalize(std::string_view region);  // " US/East" is "us"
    static bool IsAuto(std::string_view region);            // a blank one, too
    // The codes of both lists in their normal form and their order, without empty ones and repeats.
    static std::vector<std::string> Cleaned(const std::vector<std::string>& first,
                                            const std::vector<std::string>& then = {});

    static std::vector<std::string> LoadCachedRegions();
    static void SaveCachedRegions(const std::vector<std::string>& regions);  // without a code, the old list stays
    static std::vector<std::string> GetDisplayRegions();  // "Auto", then the cached codes or else the fallback
};

}  // namespace quenrel
