#pragma once

#include <string>

namespace quenrel {

// Remembers which packs were seen complete, so that tiles can tell without asking the store. A hint, no more: whoever
// opens a drawing asks the store.
struct AssetPackLocalStatusCache {
    static bool IsAvailable(const std::string& packName);
    static void MarkAvailable(const std::string& packName);
    static void MarkUnavailable(const std::string& packName);
};

}  // namespace quenrel
