// How fast moderators are shown what children will see: sooner than in a match or battle, but no word passes unread.
#pragma once

#include <algorithm>

namespace quenrel {

inline constexpr float kLookSpeed = 3;
inline constexpr float kLongestLookPause = 1;  // seconds
inline float LookPause(float seconds) { return std::min(seconds / kLookSpeed, kLongestLookPause); }

}  // namespace quenrel
