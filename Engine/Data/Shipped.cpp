#include "Engine/Data/Shipped.h"

namespace quenrel {

Path ShippedFolder(std::string_view name) {
    const Path programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    std::error_code missing;
    const Path beside = std::filesystem::canonical(programs / name, missing);
    return missing ? programs.parent_path() / "share/games/quenrel" / name : beside;
}

}  // namespace quenrel
