#pragma once

#include <string_view>

#include "Engine/Base/Text.h"

namespace quenrel::server {

// What a stranger may call a file or a folder: any text that names nothing outside of the folder it is in, and that can
// be shown on a line.
inline bool IsFileName(std::string_view name) {
    return !name.empty() && !name.starts_with('.') && name.find_first_of("/\\") == name.npos && IsValidUtf8(name) &&
           !HasControlCharacter(name);
}

}  // namespace quenrel::server
