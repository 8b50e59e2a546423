/*
 * Cleans up a typed name and reports the first rule it breaks. TryValidate judges the normalized
 * form but doesn't hand it back, so a caller who wants to store that form calls Normalize too.
 */
#include "Game/Achievement/Player/DisplayNameValidator.h"

#include <algorithm>

#include "Engine/Base/PlainLine.h"
#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

constexpr int kSpamRun = 7;

// Letters beyond U+FFFF are refused.
bool IsAllowed(char32_t c) { return c == ' ' || c == '_' || c == '-' || (c <= 0xFFFF && IsLetterOrNumber(c)); }

const char* ErrorOf(const std::string& name) {
    const size_t length = Utf16Length(name);
    if (!CanBeSeen(name)) return "empty";
    if (length < DisplayNameValidator::MinLength) return "too_short";
    if (length > DisplayNameValidator::MaxLength) return "too_long";
    const std::u32string letters = ToCodePoints(name);
    if (!std::ranges::all_of(letters, IsAllowed)) return "invalid_chars";
    // Seven equal characters in a row are too many: "aaaaaa" passes, "aaaaaaa" doesn't.
    const auto repeats = [&](char32_t c) { return !std::ranges::search_n(letters, kSpamRun, c).empty(); };
    return std::ranges::any_of(letters, repeats) ? "spam_chars" : "";
}

}  // namespace

std::string DisplayNameValidator::Normalize(std::string_view value) {
    std::string name;
    for (const char c : Trim(value)) {
        // A space is dropped when the name already ends with one, so "Red   Fox" becomes "Red
        // Fox".
        if (c != ' ' || !name.ends_with(' ')) name += c;
    }
    return name;
}

bool DisplayNameValidator::TryValidate(std::string_view value, std::string& error) {
    error = ErrorOf(Normalize(value));
    return error.empty();
}

}  // namespace quenrel
