#include "Game/Infrastructure/Localization/LocalizationService.h"

#include <map>

#include "Engine/Base/Text.h"
#include "Engine/Platform/System.h"
#include "Game/Infrastructure/Localization/ArabicShaper.h"
#include "Game/Infrastructure/Localization/LineEnds.h"
#include "Game/Infrastructure/Localization/TextFormatter.h"

namespace quenrel {

namespace {

// "pt_BR" and "pt-br" are "pt".
std::string NormalizeCode(const std::string& code) {
    const std::string_view trimmed = Trim(code);
    const size_t end = trimmed.find_first_of("-_", 1);
    return ToLowerInvariant(trimmed.substr(0, end));
}

}  // namespace

DeviceLanguage DeviceLanguage::Read() {
    return {SystemInfo::UiCultures(), SystemInfo::FormatCulture(), SystemInfo::DeviceLanguage()};
}

void LocalizationService::Initialize() {
    _supportedLanguages.clear();
    for (const std::string& language : _tableProvider->SupportedLanguages()) {
        if (std::string code = NormalizeCode(language); !code.empty()) _supportedLanguages.insert(std::move(code));
    }
    _fallbackTable = LoadNormalized("en");
    _currentTable.clear();

    const std::string culture = DeviceCulture();
    const std::string system = DeviceLanguageCode();
    _currentLanguage = IsSupported(culture) ? culture : IsSupported(system) ? system : "en";
    if (_currentLanguage == "en") return;
    _currentTable = LoadNormalized(_currentLanguage);
    if (_currentTable.empty()) _currentLanguage = "en";
}

void LocalizationService::SetLanguage(const std::string& languageCode) {
    const std::string code = NormalizeCode(languageCode);
    if (code.empty() || code == _currentLanguage) return;
    if (!IsSupported(code)) {
        LogWarning("[Loc] Language '" + code + "' not supported, keeping '" + _currentLanguage + "'");
        return;
    }
    LocalizationTable table = LoadNormalized(code);
    if (table.empty()) {
        LogWarning("[Loc] Language '" + code + "' loaded empty, keeping '" + _currentLanguage + "'");
        return;
    }
    _currentTable = std::move(table);
    _currentLanguage = code;
    OnLanguageChanged.Raise(_currentLanguage);
}

std::string LocalizationService::Get(const std::string& key, const std::string& fallback) const {
    return PostProcessPublic(key, GetRaw(key, fallback));
}

std::optional<std::string> LocalizationService::TryGet(const std::string& key) const {
    const std::string* text = Find(key);
    return text ? std::optional(PostProcessPublic(key, *text)) : std::nullopt;
}

std::string LocalizationService::Format(const std::string& key, const std::string& fallback,
                                        const TextArgs& args) const {
    return PostProcessPublic(key, TextFormatter::FormatTemplate(GetRaw(key, fallback), args));
}

std::string LocalizationService::GetRaw(const std::string& key, const std::string& fallback) const {
    const std::string* text = Find(key);
    return text ? *text : fallback;
}

std::string LocalizationService::PostProcessPublic(const std::string&, const std::string& text) const {
    return IsRightToLeftText() ? ShapeArabic(text) : text;
}

bool LocalizationService::IsSystemLanguageSupported() const {
    return IsSupported(DeviceCulture()) || IsSupported(DeviceLanguageCode());
}

std::string LocalizationService::DeviceCulture() const {
    if (_device.uiCultures.empty()) return NormalizeCode(_device.formatCulture);
    for (const std::string& culture : _device.uiCultures) {
        if (std::string code = NormalizeCode(culture); IsSupported(code)) return code;
    }
    return {};
}

std::string LocalizationService::DeviceLanguageCode() const {
    static const std::map<std::string, std::string> codes = {
        {"Arabic", "ar"},  {"Czech", "cs"},      {"Dutch", "nl"},      {"English", "en"},
        {"French", "fr"},  {"German", "de"},     {"Indonesian", "id"}, {"Italian", "it"},
        {"Polish", "pl"},  {"Portuguese", "pt"}, {"Romanian", "ro"},   {"Russian", "ru"},
        {"Spanish", "es"}, {"Turkish", "tr"},    {"Ukrainian", "uk"},  {"Vietnamese", "vi"},
    };
    const auto code = codes.find(_device.name);
    return code != codes.end() ? code->second : "en";
}

LocalizationTable LocalizationService::LoadNormalized(const std::string& code) const {
    LocalizationTable table = _tableProvider->LoadLanguage(code);
    for (auto& [key, text] : table) text = BindWords(ToComposed(text), code);
    return table;
}

const std::string* LocalizationService::Find(const std::string& key) const {
    for (const LocalizationTable* table : {&_currentTable, &_fallbackTable}) {
        if (const auto found = table->find(key); found != table->end()) return &found->second;
    }
    return nullptr;
}

}  // namespace quenrel
