#pragma once

#include <algorithm>

#include "Engine/Base/Text.h"

namespace quenrel::server {

// Among friends and in rooms: at most 32 code points, and no control character.
inline bool IsPlayerName(std::string_view name) {
    const std::u32string points = ToCodePoints(name);
    return points.size() <= 32 &&
           std::ranges::none_of(points, [](char32_t c) { return c < 0x20 || (c >= 0x7F && c < 0xA0); });
}

}  // namespace quenrel::server
