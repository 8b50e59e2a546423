#include "Server/Objects/Names.h"

#include <set>

#include "Server/Input/FileName.h"

namespace quenrel::server {

namespace {

constexpr size_t kLongestName = 255;  // bytes, as for a single file: one part may be nearly all of it

// Also of a folder, with its last slash.
bool HasSoundParts(std::string_view name) {
    if (name.size() > kLongestName) return false;
    while (!name.empty()) {
        const std::string_view part = name.substr(0, name.find('/'));
        if (!IsFileName(part)) return false;
        name.remove_prefix(std::min(part.size() + 1, name.size()));
    }
    return true;
}

bool MayHoldMore(const Search& search, std::string_view folder) {
    return HasSoundParts(folder) && (folder.starts_with(search.prefix) || search.prefix.starts_with(folder)) &&
           (folder > search.after || search.after.starts_with(folder));
}

bool IsWanted(const Search& search, std::string_view name) {
    return IsObjectName(name) && name.starts_with(search.prefix) && name > search.after;
}

void Walk(const Search& search, const std::string& folder, std::vector<std::string>& found) {
    std::set<std::string> entries;  // folders with their slash, so that they sort as the names in them do
    for (const Path& root : search.roots) {
        std::error_code gone;  // a moderator may be moving things
        for (const auto& entry : std::filesystem::directory_iterator(root / folder, gone)) {
            const std::string name = folder + entry.path().filename().string();
            if (entry.is_directory(gone) && MayHoldMore(search, name + "/")) entries.insert(name + "/");
            if (entry.is_regular_file(gone) && IsWanted(search, name)) entries.insert(name);
        }
    }
    for (const std::string& name : entries) {
        if (found.size() == search.most) return;
        if (!search.mayRead(name)) continue;
        name.ends_with('/') ? Walk(search, name, found) : found.push_back(name);
    }
}

}  // namespace

bool IsObjectName(std::string_view name) { return HasSoundParts(name) && name.ends_with(".json"); }

std::vector<std::string> FindObjects(const Search& search) {
    std::vector<std::string> found;
    Walk(search, "", found);
    return found;
}

}  // namespace quenrel::server
