#include "Game/Infrastructure/Localization/JsonLocalizationTableProvider.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

struct LocRuntimeData {
    std::string language;
    std::string version;
    LocalizationTable strings;
    FIELDS(language, version, strings)
};

}  // namespace

const std::vector<std::string>& JsonLocalizationTableProvider::SupportedLanguages() const {
    static const std::vector<std::string> supported = {"en", "cs", "de", "es", "fr", "id", "it", "nl",
                                                       "pl", "pt", "ro", "ru", "tr", "uk", "vi", "ar"};
    return supported;
}

bool JsonLocalizationTableProvider::IsSupported(const std::string& languageCode) const {
    return std::ranges::count(SupportedLanguages(), languageCode) > 0;
}

LocalizationTable JsonLocalizationTableProvider::LoadLanguage(const std::string& languageCode) {
    const std::string code = IsBlank(languageCode) ? "en" : languageCode;
    const std::string path = "Localization/" + code;
    const auto json = _assets->LoadAsset<std::string>(path);
    if (!json) {
        LogError("[Loc] Localization file not found at '" + path + "'");
        return {};
    }
    try {
        return FromJson<LocRuntimeData>(*json).strings;
    } catch (const JsonError& error) {
        LogError(fmt::format("[Loc] Failed to parse localization '{}': {}", code, error.what()));
        return {};
    }
}

}  // namespace quenrel
