#pragma once

#include <string>

#include "Game/Infrastructure/Localization/ILocalizationService.h"

namespace quenrel {

struct TextFormatter {
    // Puts the values in place of their {names}. Names without a value, "{}" and a "{" that nothing closes stay.
    static std::string FormatTemplate(const std::string& text, const TextArgs& args);
    // With full-width angle brackets: what other players call themselves can't open a tag.
    static std::string EscapeTags(const std::string& text);
};

}  // namespace quenrel
