#include "Game/Social/Dialogs/FriendItems.h"

#include "Engine/Base/PlainLine.h"
#include "Engine/Base/Text.h"

namespace quenrel {

std::string NameOrShortId(const std::string& name, const std::string& uid) {
    constexpr size_t kShown = 10;
    if (!IsBlank(name)) return std::string(Trim(name));
    const std::u32string letters = ToCodePoints(PlainLine(uid));
    if (letters.empty()) return "Unknown";
    return letters.size() > kShown ? ToUtf8(letters.substr(0, kShown)) + "..." : ToUtf8(letters);
}

}  // namespace quenrel
