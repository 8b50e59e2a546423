#include "Game/Tools/Downloads/LocalModerationCache.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Data/Json.h"

namespace quenrel {

namespace {

constexpr size_t kLongestExtension = 16;

std::string LastSegment(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// Only a few letters and digits of a stranger's name get into one of ours.
std::string SafeExtension(const std::string& path) {
    const std::string name = LastSegment(path);
    const size_t dot = name.rfind('.');
    const std::string ending = dot == name.npos ? "" : name.substr(dot + 1);
    const bool isPlain = std::ranges::all_of(ending, [](unsigned char c) { return c < 0x80 && std::isalnum(c); });
    return isPlain && !ending.empty() && ending.size() <= kLongestExtension ? "." + ending : ".json";
}

std::string HashText(const std::string& path) { return fmt::format("{:016X}", LocalModerationCache::Fnv1A64(path)); }

std::string ReadText(const Path& file) { return std::string(WithoutByteOrderMark(Files::Read(file))); }

void WriteText(const Path& file, std::string_view text) {
    Files::WriteAtomically(file, std::string(kByteOrderMark).append(text));
}

}  // namespace

LocalModerationCache::LocalModerationCache()
    : RootPath(Files::DataFolder() / CacheFolderName),
      JsonRootPath(RootPath / JsonFolderName),
      ManifestPath(RootPath / ManifestFileName) {
    std::filesystem::create_directories(JsonRootPath);
    std::error_code ignored;  // some disks know no owners
    std::filesystem::permissions(RootPath, std::filesystem::perms::owner_all, ignored);
    LoadManifest();
}

// --- files ----------------------------------------------------------------------------------------------------------

Path LocalModerationCache::GetLocalPath(const std::string& remotePath) const {
    if (IsBlank(remotePath)) throw std::invalid_argument("Remote path is empty. (remotePath)");
    return JsonRootPath / GetStableFileName(remotePath);
}

bool LocalModerationCache::HasJson(const std::string& remotePath) const {
    return !IsBlank(remotePath) && std::ranges::count(_manifest.items, remotePath, &Entry::remotePath) > 0 &&
           Files::Exists(GetLocalPath(remotePath));
}

void LocalModerationCache::SaveJson(const std::string& remotePath, std::string_view json) {
    const Path file = GetLocalPath(remotePath);
    WriteText(file, json);
    UpsertManifestEntry(remotePath, file, static_cast<int>(Utf16Length(json)));
    SaveManifest();
}

std::optional<std::string> LocalModerationCache::TryLoadJson(const std::string& remotePath) const {
    return HasJson(remotePath) ? std::optional(LoadJson(remotePath)) : std::nullopt;
}

std::string LocalModerationCache::LoadJson(const std::string& remotePath) const {
    return ReadText(GetLocalPath(remotePath));
}

bool LocalModerationCache::DeleteJson(const std::string& remotePath) {
    if (IsBlank(remotePath)) return false;
    const bool wasThere = HasJson(remotePath);
    if (wasThere) Files::Delete(GetLocalPath(remotePath));
    RemoveManifestEntry(remotePath);
    if (wasThere) SaveManifest();
    return wasThere;
}

ModerationItems LocalModerationCache::LoadCachedItems(const DrawingQualityRules& rules) const {
    ModerationItems items;
    for (const Entry& entry : _manifest.items) {
        if (IsBlank(entry.remotePath) || IsBlank(entry.localPath) || !Files::Exists(entry.localPath)) continue;
        items.push_back({.Id = entry.id,
                         .StoragePath = entry.remotePath,
                         .LocalPath = entry.localPath,
                         .JsonText = ReadText(entry.localPath)});
        items.back().Analyze(rules);
    }
    return items;
}

void LocalModerationCache::ClearAll() {
    std::filesystem::remove_all(JsonRootPath);
    std::filesystem::create_directories(JsonRootPath);
    _manifest = {};
    SaveManifest();
}

// --- the manifest ---------------------------------------------------------------------------------------------------

void LocalModerationCache::LoadManifest() {
    if (!Files::Exists(ManifestPath)) return SaveManifest();
    try {
        _manifest = FromJson<CacheManifest>(ReadText(ManifestPath));
    } catch (const std::exception& error) {
        LogWarning(std::string("[LocalModerationCache] Failed to read manifest: ") + error.what());
    }
}

void LocalModerationCache::SaveManifest() const { WriteText(ManifestPath, ToJson(_manifest, {.indented = true})); }

void LocalModerationCache::UpsertManifestEntry(const std::string& remotePath, const Path& localPath, int jsonLength) {
    // Strangers can choose two names with one hash: the file is the last one's, or a moderator would see the other.
    std::erase_if(_manifest.items,
                  [&](const Entry& entry) { return entry.localPath == localPath && entry.remotePath != remotePath; });
    const auto found = std::ranges::find(_manifest.items, remotePath, &Entry::remotePath);
    Entry& entry = found == _manifest.items.end() ? _manifest.items.emplace_back() : *found;
    entry = {.id = CreateId(remotePath),
             .remotePath = remotePath,
             .localPath = localPath,
             .fileName = LastSegment(remotePath),
             .jsonLength = jsonLength,
             .cachedAtUnixMs = (WallClock::UtcNow() - kUnixEpochTicks) / (kTicksPerSecond / 1000)};
}

void LocalModerationCache::RemoveManifestEntry(const std::string& remotePath) {
    std::erase_if(_manifest.items, [&](const Entry& entry) { return entry.remotePath == remotePath; });
}

// --- names ----------------------------------------------------------------------------------------------------------

std::string LocalModerationCache::GetStableFileName(const std::string& remotePath) {
    return HashText(remotePath) + SafeExtension(remotePath);
}

std::string LocalModerationCache::CreateId(const std::string& remotePath) {
    const std::string name = NameWithoutExtension(remotePath);
    return IsBlank(name) ? HashText(remotePath) : name;
}

std::string LocalModerationCache::NameWithoutExtension(const std::string& remotePath) {
    const std::string name = LastSegment(remotePath);
    return name.substr(0, name.rfind('.'));
}

uint64_t LocalModerationCache::Fnv1A64(std::string_view text) {
    uint64_t hash = 0xCBF29CE484222325;
    const auto mix = [&hash](uint64_t unit) { hash = (hash ^ unit) * 0x100000001B3; };
    for (const char32_t c : ToCodePoints(text)) {
        if (c > 0xFFFF) mix(0xD800 + ((c - 0x10000) >> 10));
        mix(c > 0xFFFF ? 0xDC00 + (c & 0x3FF) : c);
    }
    return hash;
}

}  // namespace quenrel
