#include "Engine/Data/Resources.h"

#include <algorithm>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

struct Alias {
    std::string prefix, other;
};

Path gFolder;
std::vector<std::string> gFiles;  // paths below the folder, sorted
std::vector<Alias> gAliases;

std::optional<Path> FindFile(std::string_view key, std::initializer_list<std::string_view> endings) {
    for (const std::string_view ending : endings) {
        const std::string file = std::string(key).append(ending);
        if (std::binary_search(gFiles.begin(), gFiles.end(), file)) return gFolder / file;
    }
    return std::nullopt;
}

}  // namespace

void Resources::Open(Path folder) {
    gFolder = std::move(folder);
    gFiles.clear();
    const size_t prefix = (gFolder / "").native().size();
    std::error_code error, broken;
    for (std::filesystem::recursive_directory_iterator entry(gFolder, error), end; !error && entry != end;
         entry.increment(error)) {
        if (entry->is_regular_file(broken)) gFiles.push_back(entry->path().native().substr(prefix));
    }
    if (error) LogError("Can't read the resources in " + gFolder.string() + ": " + error.message());
    std::sort(gFiles.begin(), gFiles.end());
}

const Path& Resources::Folder() { return gFolder; }

std::optional<Path> Resources::Find(std::string_view key, std::initializer_list<std::string_view> endings) {
    if (std::optional<Path> file = FindFile(key, endings)) return file;
    for (const Alias& alias : gAliases) {
        if (!StartsWith(key, alias.prefix)) continue;
        const std::string_view rest = key.substr(alias.prefix.size());
        if (std::optional<Path> file = FindFile(ReplaceAll(alias.other, "*", rest), endings)) return file;
    }
    return std::nullopt;
}

std::optional<std::string> Resources::ReadText(std::string_view key, std::initializer_list<std::string_view> endings) {
    const std::optional<Path> file = Find(key, endings);
    if (!file) return std::nullopt;
    try {
        return Files::Read(*file);
    } catch (const IoError& error) {
        LogError(error.what());
        return std::nullopt;
    }
}

std::vector<std::string> Resources::KeysBelow(std::string_view folderKey, std::string_view ending) {
    const std::string folder = folderKey.empty() ? "" : std::string(folderKey) + "/";
    std::vector<std::string> keys;
    for (auto file = std::lower_bound(gFiles.begin(), gFiles.end(), folder);
         file != gFiles.end() && StartsWith(*file, folder); ++file) {
        if (file->ends_with(ending)) keys.push_back(file->substr(0, file->size() - ending.size()));
    }
    std::sort(keys.begin(), keys.end());  // "Cat 2" and "Cat" stand the other way round with their endings
    return keys;
}

void Resources::AddAlias(std::string prefix, std::string other) {
    if (other.find('*') == std::string::npos) other += '*';
    std::erase_if(gAliases, [&](const Alias& alias) { return alias.prefix == prefix; });
    gAliases.push_back({std::move(prefix), std::move(other)});
}

}  // namespace quenrel
