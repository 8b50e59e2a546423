#pragma once

#include "Engine/Base/PlainLine.h"
#include "Engine/Base/Text.h"

namespace quenrel::server {

// Among friends and in rooms: at most 32 code points and no control character. It may be empty, but not invisible.
inline bool IsPlayerName(std::string_view name) {
    return ToCodePoints(name).size() <= 32 && !HasControlCharacter(name) && (name.empty() || CanBeSeen(name));
}

}  // namespace quenrel::server
