#pragma once

#include <string>
#include <unordered_map>
#include <vector>

namespace quenrel {

using LocalizationTable = std::unordered_map<std::string, std::string>;  // key to text

class ILocalizationTableProvider {
public:
    virtual ~ILocalizationTableProvider() = default;
    virtual const std::vector<std::string>& SupportedLanguages() const = 0;
    virtual LocalizationTable LoadLanguage(const std::string& languageCode) = 0;  // empty when there is none
    virtual bool IsSupported(const std::string& languageCode) const = 0;
};

}  // namespace quenrel
