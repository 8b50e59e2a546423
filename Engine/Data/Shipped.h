// Where a program finds what ships with it. Only the program's own place counts, never where it was started.
#pragma once

#include "Engine/Data/Files.h"

namespace quenrel {

// "Resources" or "Recordings": beside the program in a build folder, which links to the sources; once it is installed,
// in share/games/quenrel of the same prefix. The folder may be missing.
Path ShippedFolder(std::string_view name);

}  // namespace quenrel
