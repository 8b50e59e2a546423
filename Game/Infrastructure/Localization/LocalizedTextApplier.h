/*
 * Declares the applier that screens use to write translated text into labels and input
 * placeholders. Its public setters differ in how they build the text, while the private helpers
 * share the lookup, the emphasis of names and the final post-processing. It keeps no text or label
 * between calls; its one field is the pointer to the service.
 */
#pragma once

#include <functional>

#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"

namespace quenrel {

class LocalizedTextApplier : public ILocalizedTextApplier {
public:
    // Without a localization service the fallbacks are shown.
    explicit LocalizedTextApplier(ILocalizationService* localization) : _loc(localization) {}

    void Set(Label* text, const std::string& key, const std::string& fallback) override;
    void SetFormat(Label* text, const std::string& key, const std::string& fallback, const TextArgs& args) override;
    // Bypasses lookup and post-processing, so the value must already be in display order.
    void SetRaw(Label* text, const std::string& value) override;
    void SetLabelValue(Label* text, const std::string& labelKey, const std::string& labelFallback,
                       const std::string& value, bool valueIsLtr) override;
    void SetPlaceholder(InputField* input, const std::string& key, const std::string& fallback) override;
    void SetFormatAuthor(Label* text, const std::string& key, const std::string& fallback,
                         const std::string& author) override;
    // Returns the text unchanged when it is empty, already wrapped, or the interface isn't Arabic.
    std::string WrapLtrIfNeeded(const std::string& text) const override;
    void SetFormatTitle(Label* text, const std::string& key, const std::string& fallback,
                        const std::string& title) override;

    // The fallback is what the factory gives; without one, what the label says now.
    void Set(Label* text, const std::string& key, const std::function<std::string()>& fallbackFactory);

private:
    bool IsArabicUi() const { return _loc && _loc->IsRightToLeftText(); }
    std::string Raw(const std::string& key, const std::string& fallback) const;
    // Takes text with its values already filled in; the key is only passed on to the
    // post-processing.
    void Apply(Label* text, const std::string& key, const std::string& raw);
    std::string Emphasize(const std::string& name) const;

    // Not owned and may be null; when set, it must outlive the applier.
    ILocalizationService* _loc;
};

}  // namespace quenrel
