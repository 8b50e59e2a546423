#include "Game/Social/Dialogs/FriendItems.h"

#include "Engine/Base/Text.h"

namespace quenrel {

std::string NameOrShortId(const std::string& name, const std::string& uid) {
    constexpr size_t kShown = 10;
    if (!IsBlank(name)) return std::string(Trim(name));
    if (uid.empty()) return "Unknown";
    const std::u32string letters = ToCodePoints(uid);
    return letters.size() > kShown ? ToUtf8(letters.substr(0, kShown)) + "..." : uid;
}

}  // namespace quenrel
