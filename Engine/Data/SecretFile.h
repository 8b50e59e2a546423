#pragma once

#include "Engine/Data/Files.h"

namespace quenrel {

// Like Files::WriteAtomically, but only the user can read the file, from its first byte on.
void WriteSecretFile(const Path& path, std::string_view content);

}  // namespace quenrel
