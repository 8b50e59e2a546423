#pragma once

#include "Engine/Data/Files.h"

namespace quenrel {

// For tests: while it lives, a file, or all below a folder, can't be reached, as on a network's disk that is away. Or
// it isn't there at all and can't be made, as when that disk isn't mounted.
class AwayDisk {
public:
    explicit AwayDisk(Path path, bool isMounted = true) : _path(std::move(path)) {
        std::filesystem::rename(_path, Kept());
        std::filesystem::create_symlink(isMounted ? _path.filename() : "nowhere", _path);  // to itself, or nothing
    }
    ~AwayDisk() {
        std::filesystem::remove(_path);
        std::filesystem::rename(Kept(), _path);
    }
    AwayDisk(const AwayDisk&) = delete;

private:
    Path Kept() const { return _path.string() + ".away"; }

    Path _path;
};

}  // namespace quenrel
