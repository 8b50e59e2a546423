/*
 * Keeps the server's region codes in the preferences as one comma-separated text and makes the
 * list to offer out of it. Saving and loading both go through Cleaned, so an untidy text does no
 * harm to the list. "auto" may be stored, but loading leaves it out and GetDisplayRegions puts its
 * own "Auto" in front.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Room/RealtimeRegionCatalog.h"

#include <algorithm>
#include <sstream>

#include "Engine/Base/Text.h"
#include "Engine/Data/Preferences.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RegionDirectory.h"

namespace quenrel {

std::string RealtimeRegionCatalog::Normalize(std::string_view region) { return NormalizeRegionCode(region); }

std::vector<std::string> RealtimeRegionCatalog::Cleaned(const std::vector<std::string>& first,
                                                        const std::vector<std::string>& then) {
    std::vector<std::string> codes;
    for (const auto* regions : {&first, &then}) {
        for (const std::string& region : *regions) {
            std::string code = Normalize(region);
            if (!code.empty() && std::ranges::count(codes, code) == 0) codes.push_back(std::move(code));
        }
    }
    return codes;
}

bool RealtimeRegionCatalog::IsAuto(std::string_view region) { return IsBlank(region) || Normalize(region) == Auto; }

std::vector<std::string> RealtimeRegionCatalog::LoadCachedRegions() {
    std::vector<std::string> codes;
    std::istringstream stored(Preferences::GetText(CachedRegionsPrefsKey));
    // A piece like "/" isn't blank and passes the test below; Cleaned drops it, because nothing is
    // left of it in normal form.
    for (std::string piece; std::getline(stored, piece, ',');) {
        if (!IsAuto(piece)) codes.push_back(piece);
    }
    return Cleaned(codes);
}

void RealtimeRegionCatalog::SaveCachedRegions(const std::vector<std::string>& regions) {
    const std::vector<std::string> codes = Cleaned(regions);
    if (codes.empty()) return;
    std::string stored;
    for (const std::string& code : codes) stored += (stored.empty() ? "" : ",") + code;
    Preferences::SetText(CachedRegionsPrefsKey, stored);
    Preferences::Save();
}

std::vector<std::string> RealtimeRegionCatalog::GetDisplayRegions() {
    std::vector<std::string> entries = LoadCachedRegions();
    // The 17 fallback codes and "Auto" make 18 entries.
    if (entries.empty()) entries.assign(FallbackRegions.begin(), FallbackRegions.end());
    entries.insert(entries.begin(), AutoDisplay);
    return entries;
}

}  // namespace quenrel
