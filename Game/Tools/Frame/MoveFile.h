#pragma once

#include "Engine/Data/Files.h"

namespace quenrel {

// Never over another file. Throws IoError.
inline void MoveFile(const Path& from, const Path& to) {
    if (Files::Exists(to)) throw IoError(to.string() + " is there already");
    Files::CopyOver(from, std::filesystem::absolute(to));  // it may be on another disk
    Files::Delete(from);
}

}  // namespace quenrel
