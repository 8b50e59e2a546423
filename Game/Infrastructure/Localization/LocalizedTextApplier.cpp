/*
 * Puts localized text into labels. The keyed setters look up the raw text, fill in or append their
 * values, and only then pass the whole to Apply, which has the service post-process it and hands
 * it to SetRaw. That order matters for Arabic: values added after the post-processing would stand
 * outside the display order it produced. A null label is skipped, and without a service the
 * caller's fallback goes through the same steps.
 */
#include "Game/Infrastructure/Localization/LocalizedTextApplier.h"

#include "Engine/Base/Text.h"
#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Localization/TextFormatter.h"

namespace quenrel {

namespace {

const std::string kLeftToRightMark = "\u200E";

}  // namespace

void LocalizedTextApplier::Set(Label* text, const std::string& key, const std::string& fallback) {
    Apply(text, key, Raw(key, fallback));
}

void LocalizedTextApplier::Set(Label* text, const std::string& key,
                               const std::function<std::string()>& fallbackFactory) {
    // Checked before the factory is called, so no fallback is built for a label that isn't there.
    if (!text) return;
    if (fallbackFactory) return Set(text, key, fallbackFactory());
    // What it says is in display order already, and must not be turned again.
    SetRaw(text, _loc ? _loc->TryGet(key).value_or(text->GetText()) : text->GetText());
}

void LocalizedTextApplier::SetFormat(Label* text, const std::string& key, const std::string& fallback,
                                     const TextArgs& args) {
    // The fallback is a template too: its {names} are filled just like those of a translated text.
    Apply(text, key, TextFormatter::FormatTemplate(Raw(key, fallback), args));
}

void LocalizedTextApplier::SetRaw(Label* text, const std::string& value) {
    if (!text) return;
    text->rightToLeft = false;  // what is shown stands in display order
    text->SetText(value);
}

void LocalizedTextApplier::SetLabelValue(Label* text, const std::string& labelKey, const std::string& labelFallback,
                                         const std::string& value, bool valueIsLtr) {
    Apply(text, labelKey, Raw(labelKey, labelFallback) + " " + (valueIsLtr ? WrapLtrIfNeeded(value) : value));
}

void LocalizedTextApplier::SetPlaceholder(InputField* input, const std::string& key, const std::string& fallback) {
    if (input) Set(input->Placeholder().Get(), key, fallback);
}

void LocalizedTextApplier::SetFormatAuthor(Label* text, const std::string& key, const std::string& fallback,
                                           const std::string& author) {
    SetFormat(text, key, fallback, {{"author", Emphasize(author)}});
}

void LocalizedTextApplier::SetFormatTitle(Label* text, const std::string& key, const std::string& fallback,
                                          const std::string& title) {
    SetFormat(text, key, fallback, {{"title", Emphasize(title)}});
}

std::string LocalizedTextApplier::WrapLtrIfNeeded(const std::string& text) const {
    if (!IsArabicUi() || text.empty()) return text;
    // The length check keeps a lone mark from counting as both the opening and the closing one. In
    // UTF-8 a mark takes 3 bytes, so anything under 6 bytes is not wrapped yet.
    const bool isWrapped = text.size() >= 2 * kLeftToRightMark.size() && text.starts_with(kLeftToRightMark) &&
                           text.ends_with(kLeftToRightMark);
    return isWrapped ? text : kLeftToRightMark + text + kLeftToRightMark;
}

std::string LocalizedTextApplier::Emphasize(const std::string& name) const {
    // Escaping comes before the <b> is added, or our own tag would be escaped with the name. "
    // <b>Anna " becomes "＜b＞Anna" and then "<b>＜b＞Anna</b>".
    const std::string escaped = TextFormatter::EscapeTags(std::string(Trim(name)));
    // A blank name stays empty instead of leaving an empty pair of tags in the text.
    if (escaped.empty()) return escaped;
    return IsArabicUi() ? WrapLtrIfNeeded(escaped) : "<b>" + escaped + "</b>";
}

std::string LocalizedTextApplier::Raw(const std::string& key, const std::string& fallback) const {
    return _loc ? _loc->GetRaw(key, fallback) : fallback;
}

// Joined and ordered only now that everything is in it.
void LocalizedTextApplier::Apply(Label* text, const std::string& key, const std::string& raw) {
    if (text) SetRaw(text, _loc ? _loc->PostProcessPublic(key, raw) : raw);
}

}  // namespace quenrel
