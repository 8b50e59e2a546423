#include "Game/Social/Friends/FriendCodeInput.h"

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

bool IsCodeLetter(char c) { return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); }

// The last whole code in a text: one that was pasted beside another, or within a message.
std::string_view WholeCodeIn(std::string_view text) {
    for (size_t end = text.size(); end >= kFriendCodeLength; --end) {
        const std::string_view code = text.substr(end - kFriendCodeLength, kFriendCodeLength), own = code.substr(3);
        if (code.starts_with("JQ-") && !own.starts_with("JQ") && std::ranges::all_of(own, IsCodeLetter)) return code;
    }
    return {};
}

}  // namespace

std::string NormalizeFriendCodeInput(std::string_view input) {
    std::string letters = ToUpperInvariant(input);
    if (const std::string_view whole = WholeCodeIn(letters); !whole.empty()) return std::string(whole);
    if (letters.starts_with("J-") || letters.starts_with("Q-")) {
        letters.erase(0, 2);  // what deleting left of the prefix
    } else if (letters.find("Q-") == 2 && letters.find('J') < 2) {
        letters.erase(2, 2).erase(letters.find('J'), 1);  // a tap had put the caret into the prefix
    }
    std::erase_if(letters, std::not_fn(IsCodeLetter));
    // A whole code may come behind the prefix that the field holds already. No code's own letters begin like that.
    while (letters.starts_with("JQ")) letters.erase(0, 2);
    return ("JQ-" + letters).substr(0, kFriendCodeLength);
}

}  // namespace quenrel
