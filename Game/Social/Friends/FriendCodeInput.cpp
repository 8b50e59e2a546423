#include "Game/Social/Friends/FriendCodeInput.h"

#include "Engine/Base/Text.h"

namespace quenrel {

std::string NormalizeFriendCodeInput(std::string_view input) {
    std::string letters = ToUpperInvariant(input);
    std::erase_if(letters, [](char c) { return (c < 'A' || c > 'Z') && (c < '0' || c > '9'); });
    // A whole code may come behind the prefix that the field holds already. No code's own letters begin like that.
    while (letters.starts_with("JQ")) letters.erase(0, 2);
    return ("JQ-" + letters).substr(0, kFriendCodeLength);
}

}  // namespace quenrel
