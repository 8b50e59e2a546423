#pragma once

#include <string>

#include "Game/Infrastructure/Localization/ILocalizationService.h"

namespace quenrel {

class InputField;
class Label;

// Puts localized texts into widgets. A missing widget is skipped.
class ILocalizedTextApplier {
public:
    virtual ~ILocalizedTextApplier() = default;
    virtual void Set(Label* text, const std::string& key, const std::string& fallback) = 0;
    virtual void SetFormat(Label* text, const std::string& key, const std::string& fallback, const TextArgs& args) = 0;
    virtual void SetRaw(Label* text, const std::string& value) = 0;  // as it is
    virtual void SetLabelValue(Label* text, const std::string& labelKey, const std::string& labelFallback,
                               const std::string& value, bool valueIsLtr) = 0;
    virtual void SetPlaceholder(InputField* input, const std::string& key, const std::string& fallback) = 0;
    // For names that players chose: they can't bring tags of their own, and they stand out.
    virtual void SetFormatAuthor(Label* text, const std::string& key, const std::string& fallback,
                                 const std::string& author) = 0;
    virtual std::string WrapLtrIfNeeded(const std::string& text) const = 0;
    virtual void SetFormatTitle(Label* text, const std::string& key, const std::string& fallback,
                                const std::string& title) = 0;
};

}  // namespace quenrel
