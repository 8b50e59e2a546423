/*
 * Fills {name} placeholders in one pass from left to right, and makes text harmless to the tag
 * syntax by swapping its angle brackets. Inserted values are not scanned again, so a value that
 * itself contains "{count}" is shown as it is.
 */
#include "Game/Infrastructure/Localization/TextFormatter.h"

#include <algorithm>
#include <string_view>

#include "Engine/Base/Text.h"

namespace quenrel {

std::string TextFormatter::FormatTemplate(const std::string& text, const TextArgs& args) {
    if (args.empty()) return text;
    std::string formatted;
    std::string_view rest = text;
    for (size_t open = rest.find('{'); open != rest.npos; open = rest.find('{')) {
        const size_t close = rest.find('}', open);
        if (close == rest.npos) break;
        const std::string_view name = rest.substr(open + 1, close - open - 1);
        // If a name is given twice, the first pair wins.
        const auto arg = std::ranges::find(args, name, &TextArgs::value_type::first);
        formatted += rest.substr(0, open);
        formatted +=
            !name.empty() && arg != args.end() ? std::string_view(arg->second) : rest.substr(open, close - open + 1);
        rest.remove_prefix(close + 1);
    }
    return formatted.append(rest);
}

std::string TextFormatter::EscapeTags(const std::string& text) {
    return ReplaceAll(ReplaceAll(text, "<", "＜"), ">", "＞");
}

}  // namespace quenrel
