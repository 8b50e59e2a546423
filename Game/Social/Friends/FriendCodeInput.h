#pragma once

#include <string>
#include <string_view>

namespace quenrel {

inline constexpr size_t kFriendCodeLength = 9;

// "JQ-" and the first six letters or digits of whatever was typed or pasted; complete at kFriendCodeLength.
std::string NormalizeFriendCodeInput(std::string_view input);

}  // namespace quenrel
