// What an object may be called, and finding those that are there.
#pragma once

#include <functional>
#include <span>
#include <vector>

#include "Engine/Data/Files.h"

namespace quenrel::server {

// Such a name can be joined onto a folder and stays below it.
bool IsObjectName(std::string_view name);

struct Search {
    std::span<const Path> roots;  // seen as one folder
    std::string_view prefix;      // these two are only ever compared, never made a path
    std::string_view after;
    size_t most;
    std::function<bool(std::string_view)> mayRead;  // a name, or a folder's with its slash
};

// In the order of their bytes. It opens only folders that can add something.
std::vector<std::string> FindObjects(const Search& search);

}  // namespace quenrel::server
