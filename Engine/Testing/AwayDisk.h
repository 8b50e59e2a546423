#pragma once

#include "Engine/Data/Files.h"

namespace quenrel {

// For tests: while it lives, a file, or all below a folder, can't be reached, as on a network's disk that is away.
class AwayDisk {
public:
    explicit AwayDisk(Path path) : _path(std::move(path)) {
        std::filesystem::rename(_path, Kept());
        std::filesystem::create_symlink(_path.filename(), _path);  // leads to itself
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
