#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Engine/Base/Event.h"

namespace quenrel {

// What stands for {name} in a text, in the order of the call.
using TextArgs = std::vector<std::pair<std::string, std::string>>;

// Every text of the game, by key, in the player's language; English when that has no such key, else the fallback.
class ILocalizationService {
public:
    virtual ~ILocalizationService() = default;
    Event<const std::string&> OnLanguageChanged;

    virtual const std::string& CurrentLanguageCode() const = 0;
    virtual bool IsRightToLeftText() const = 0;
    virtual void Initialize() = 0;
    virtual void SetLanguage(const std::string& languageCode) = 0;

    // Ready to be shown: Arabic comes joined and in display order.
    virtual std::string Get(const std::string& key, const std::string& fallback) const = 0;
    virtual std::optional<std::string> TryGet(const std::string& key) const = 0;
    virtual std::string Format(const std::string& key, const std::string& fallback, const TextArgs& args) const = 0;
    // In the order in which it is spoken: for texts that are put into others. PostProcessPublic makes them ready; the
    // key is only a label.
    virtual std::string GetRaw(const std::string& key, const std::string& fallback) const = 0;
    virtual std::string PostProcessPublic(const std::string& key, const std::string& text) const = 0;

    virtual bool IsSystemLanguageSupported() const = 0;
};

}  // namespace quenrel
