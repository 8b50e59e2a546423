#include "Game/Tools/Cleanup/ResourceClearManager.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"

namespace quenrel {

namespace fs = std::filesystem;

namespace {

// By where the two really are: links and ".." are followed.
bool IsStrictlyInside(const Path& path, const Path& folder) {
    const Path way = fs::relative(path, folder);
    return !way.empty() && *way.begin() != "." && *way.begin() != "..";
}

}  // namespace

bool ResourceClearManager::ClearAllDrawings() const {
    const Path path = GetFolderPath();
    try {
        if (!IsStrictlyInside(path, Files::DataFolder())) throw IoError("It is not inside the player's folder.");
        if (fs::is_symlink(path)) throw IoError("It is a link.");  // which may itself lie anywhere
        if (!fs::is_directory(path)) {
            LogWarning("[ResourceClearManager] Папка не найдена: " + path.string());
            return false;
        }
        fs::remove_all(fs::canonical(path));  // the way there may lead through what is being deleted
        LogInfo("[ResourceClearManager] Удалено: " + path.string());
        return true;
    } catch (const std::exception& error) {
        LogError(fmt::format("[ResourceClearManager] Ошибка при удалении {}\n{}", path.string(), error.what()));
        return false;
    }
}

ResourceClearManager::Stats ResourceClearManager::GetStats() const {
    Stats stats;
    if (!fs::is_directory(GetFolderPath())) return stats;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(GetFolderPath())) {
        std::error_code unreadable;
        if (entry.is_directory(unreadable)) continue;
        ++stats.fileCount;
        const uintmax_t size = entry.file_size(unreadable);
        if (!unreadable) stats.totalBytes += static_cast<int64_t>(size);
    }
    return stats;
}

}  // namespace quenrel
