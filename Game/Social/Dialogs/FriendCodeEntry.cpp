#include "Game/Social/Dialogs/FriendCodeEntry.h"

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

bool IsCodeLetter(char c) { return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); }

// The last whole code in a text: one that was pasted beside another, or within a message.
std::string_view WholeCodeIn(std::string_view text) {
    for (size_t end = text.size(); end >= FriendCodeFullLength; --end) {
        const std::string_view code = text.substr(end - FriendCodeFullLength, FriendCodeFullLength);
        const std::string_view suffix = code.substr(FriendCodePrefix.size());
        if (code.starts_with(FriendCodePrefix) && !suffix.starts_with("JQ") &&
            std::ranges::all_of(suffix, IsCodeLetter))
            return code;
    }
    return {};
}

}  // namespace

std::string NormalizeFriendCodeInput(std::string_view input) {
    std::string text = ReplaceAll(ToUpperInvariant(Trim(input)), " ", "");
    if (const std::string_view whole = WholeCodeIn(text); !whole.empty()) return std::string(whole);
    if (text.starts_with("J-") || text.starts_with("Q-")) text.erase(0, 2);  // what deleting left of the prefix
    std::erase_if(text, std::not_fn(IsCodeLetter));
    // No code's own letters begin like the prefix, so these were typed behind the one that is there.
    while (text.starts_with("JQ")) text.erase(0, 2);
    return std::string(FriendCodePrefix) + text.substr(0, FriendCodeSuffixLength);
}

}  // namespace quenrel
