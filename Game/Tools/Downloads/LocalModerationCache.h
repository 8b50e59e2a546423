// Keeps what a moderator has downloaded, so that the next run needs no server. A file is there whole or not at all, and
// is named by a hash: whatever an object is called, it lands in the cache's own folder. Uploads hold children's names,
// so only its owner can open that folder, as on the server.
//
// Whatever writes throws IoError. Where a path is needed, a blank one is std::invalid_argument.
#pragma once

#include "Engine/Data/Files.h"
#include "Game/Tools/Downloads/ModerationDrawingItem.h"

namespace quenrel {

class LocalModerationCache {
public:
    static constexpr const char *CacheFolderName = "moderation_cache", *JsonFolderName = "json",
                                *ManifestFileName = "manifest.json";

    LocalModerationCache();  // in the player's folder

    const Path RootPath, JsonRootPath, ManifestPath;

    Path GetLocalPath(const std::string& remotePath) const;
    bool HasJson(const std::string& remotePath) const;
    void SaveJson(const std::string& remotePath, std::string_view json);
    std::optional<std::string> TryLoadJson(const std::string& remotePath) const;
    std::string LoadJson(const std::string& remotePath) const;  // throws IoError
    bool DeleteJson(const std::string& remotePath);             // false when there was no file
    // In the order in which they first came, and all `Pending`: also those that hold no record.
    ModerationItems LoadCachedItems(const DrawingQualityRules& rules) const;
    void ClearAll();

    static std::string GetStableFileName(const std::string& remotePath);
    static std::string CreateId(const std::string& remotePath);
    static std::string NameWithoutExtension(const std::string& remotePath);
    static uint64_t Fnv1A64(std::string_view text);  // over its 16-bit units

private:
    struct Entry {
        std::string id, remotePath, localPath, fileName;
        int jsonLength = 0;  // in 16-bit units
        int64_t cachedAtUnixMs = 0;
        FIELDS(id, remotePath, localPath, fileName, jsonLength, cachedAtUnixMs)
    };
    struct CacheManifest {
        std::vector<Entry> items;
        FIELDS(items)
    };

    void LoadManifest();
    void SaveManifest() const;
    void UpsertManifestEntry(const std::string& remotePath, const Path& localPath, int jsonLength);
    void RemoveManifestEntry(const std::string& remotePath);

    CacheManifest _manifest;
};

}  // namespace quenrel
