#pragma once

#include <set>

#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/ILocalizationTableProvider.h"

namespace quenrel {

// What the device says about its player's language.
struct DeviceLanguage {
    std::vector<std::string> uiCultures;  // "de-AT", the best first
    std::string formatCulture;            // asked when there is none
    std::string name;                     // "German"

    static DeviceLanguage Read();
};

class LocalizationService : public ILocalizationService {
public:
    explicit LocalizationService(ILocalizationTableProvider* tableProvider,
                                 DeviceLanguage device = DeviceLanguage::Read())
        : _tableProvider(tableProvider), _device(std::move(device)) {}

    const std::string& CurrentLanguageCode() const override { return _currentLanguage; }
    bool IsRightToLeftText() const override { return _currentLanguage == "ar"; }
    void Initialize() override;
    void SetLanguage(const std::string& languageCode) override;

    std::string Get(const std::string& key, const std::string& fallback) const override;
    std::optional<std::string> TryGet(const std::string& key) const override;
    std::string Format(const std::string& key, const std::string& fallback, const TextArgs& args) const override;
    std::string GetRaw(const std::string& key, const std::string& fallback) const override;
    std::string PostProcessPublic(const std::string& key, const std::string& text) const override;

    bool IsSystemLanguageSupported() const override;

private:
    std::string DeviceCulture() const;
    std::string DeviceLanguageCode() const;
    bool IsSupported(const std::string& code) const { return _supportedLanguages.contains(code); }
    LocalizationTable LoadNormalized(const std::string& code) const;
    const std::string* Find(const std::string& key) const;

    ILocalizationTableProvider* _tableProvider;
    DeviceLanguage _device;
    std::set<std::string> _supportedLanguages;
    LocalizationTable _fallbackTable;  // English
    LocalizationTable _currentTable;   // empty while that is English too
    std::string _currentLanguage;
};

}  // namespace quenrel
