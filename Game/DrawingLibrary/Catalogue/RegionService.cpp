/*
 * Finds the two-letter region: an override wins, otherwise the device's culture names are
 * searched, and its language is the last resort. The detected value is cached until an override is
 * cleared.
 */
#include "Game/DrawingLibrary/Catalogue/RegionService.h"

#include "Engine/Base/Text.h"
#include "Engine/Platform/System.h"

namespace quenrel {

namespace {

// Where most players of a language live, for devices that name no country.
std::string RegionOfLanguage(const std::string& language) {
    static const std::map<std::string, std::string> regions = {
        {"Arabic", "SA"},     {"Dutch", "NL"},   {"English", "US"}, {"French", "FR"},
        {"German", "DE"},     {"Italian", "IT"}, {"Polish", "PL"},  {"Russian", "RU"},
        {"Portuguese", "BR"}, {"Spanish", "ES"}, {"Turkish", "TR"}, {"Ukrainian", "UA"},
    };
    const auto found = regions.find(language);
    return found != regions.end() ? found->second : "US";
}

std::string ResolveRegionBestEffort() {
    std::vector<std::string> cultures = SystemInfo::UiCultures();
    // The format culture goes first and wins: "en-DE" before "fr-FR" gives DE.
    cultures.insert(cultures.begin(), SystemInfo::FormatCulture());
    for (const std::string& culture : cultures) {
        if (const auto region = RegionService::TryExtractRegionFromCultureName(culture)) return *region;
    }
    return RegionOfLanguage(SystemInfo::DeviceLanguage());
}

bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

}  // namespace

std::optional<std::string> RegionService::TryExtractRegionFromCultureName(std::string_view name) {
    if (name.find('-') == std::string_view::npos) return std::nullopt;
    // From the end, the language included: "sr-Latn" counts as SR.
    while (!name.empty()) {
        const size_t dash = name.rfind('-');
        const std::string_view part = dash == std::string_view::npos ? name : name.substr(dash + 1);
        if (part.size() == 2 && IsLetter(part[0]) && IsLetter(part[1])) return ToUpperInvariant(part);
        // Cuts off the part just checked. "sr-Latn" becomes "sr", which has no dash and is tested
        // whole; after that the name is empty and the loop ends.
        name = name.substr(0, dash == std::string_view::npos ? 0 : dash);
    }
    return std::nullopt;
}

std::string RegionService::RegionCode() const {
    if (!_override.empty()) return _override;
    // Detection falls back to US and never gives an empty string, so empty can mean not detected
    // yet.
    if (_cached.empty()) _cached = ResolveRegionBestEffort();
    return _cached;
}

void RegionService::SetOverride(const std::string& regionCode) {
    const std::string wanted = ToUpperInvariant(Trim(regionCode));
    if (wanted == _override) return;
    _override = wanted;
    // Detects afresh, so that settings changed since the first look count.
    if (wanted.empty()) _cached = ResolveRegionBestEffort();
    // Raised for a changed override, even if the resulting code is the same as before.
    OnRegionChanged.Raise(RegionCode());
}

}  // namespace quenrel
