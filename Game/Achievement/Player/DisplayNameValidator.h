#pragma once

#include <string>
#include <string_view>

namespace quenrel {

// The rules for a name that a player types.
struct DisplayNameValidator {
    static constexpr size_t MinLength = 3, MaxLength = 20;  // in 16-bit units

    // Trimmed, and never two spaces in a row.
    static std::string Normalize(std::string_view value);
    // The error is "empty", "too_short", "too_long", "invalid_chars" or "spam_chars"; empty for a good name.
    static bool TryValidate(std::string_view value, std::string& error);
};

}  // namespace quenrel
