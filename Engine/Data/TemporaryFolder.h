// A folder for one test or one run of the robot, gone with everything in it at the end.
#pragma once

#include <cstdlib>

#include "Engine/Data/Files.h"

namespace quenrel {

class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "quenrel-XXXXXX").string();
        if (!mkdtemp(name.data())) throw IoError("Can't make the folder " + name);
        _path = name;
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(_path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;

    operator const Path&() const { return _path; }
    Path operator/(std::string_view name) const { return _path / name; }

private:
    Path _path;
};

}  // namespace quenrel
