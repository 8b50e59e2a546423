#pragma once

#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Infrastructure/Localization/ILocalizationTableProvider.h"

namespace quenrel {

// Resources/Localization/<code>.json
class JsonLocalizationTableProvider : public ILocalizationTableProvider {
public:
    explicit JsonLocalizationTableProvider(IAssetProvider* assets) : _assets(assets) {}

    const std::vector<std::string>& SupportedLanguages() const override;
    LocalizationTable LoadLanguage(const std::string& languageCode) override;
    bool IsSupported(const std::string& languageCode) const override;

private:
    IAssetProvider* _assets;
};

}  // namespace quenrel
