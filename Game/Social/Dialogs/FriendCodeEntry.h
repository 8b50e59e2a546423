#pragma once

#include <string>
#include <string_view>

namespace quenrel {

inline constexpr std::string_view FriendCodePrefix = "JQ-";
inline constexpr size_t FriendCodeSuffixLength = 6;
inline constexpr size_t FriendCodeFullLength = FriendCodePrefix.size() + FriendCodeSuffixLength;

// What the field for a friend's code makes of anything typed or pasted: "JQ-" and up to six capitals and digits.
std::string NormalizeFriendCodeInput(std::string_view input);

}  // namespace quenrel
