#pragma once

#include "Engine/Base/Text.h"

namespace quenrel::server {

// Among friends and in rooms: at most 32 code points, and no control character.
inline bool IsPlayerName(std::string_view name) {
    return ToCodePoints(name).size() <= 32 && !HasControlCharacter(name);
}

}  // namespace quenrel::server
