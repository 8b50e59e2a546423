// Files that survive a kill at any moment.
#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace quenrel {

using Path = std::filesystem::path;

// A disk that is full, a folder that can't be written, a file that can't be read. The text names the file.
struct IoError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// What a written file has to outlive. A kill costs well under a millisecond; against a power cut the disk is waited
// for.
enum class Survives { Kill, PowerCut };

// From any thread.
struct Files {
    static bool Exists(const Path& path);
    static std::string Read(const Path& path);                    // throws IoError
    static std::optional<std::string> TryRead(const Path& path);  // none when there is no such file
    // The file holds either its old or its new content, whatever happens: written beside it, brought to the disk, then
    // put in its place in one step. Makes the folder when needed. Throws IoError and leaves no stray file.
    static void WriteAtomically(const Path& path, std::string_view content, Survives survives = Survives::PowerCut);
    static void CopyOver(const Path& from, const Path& to);  // atomically too
    static void Delete(const Path& path);                    // no file, no error
    // Deletes what a kill has left half written in this folder, and nothing that is being written right now.
    static void ClearLeftovers(const Path& folder);

    // $XDG_DATA_HOME/quenrel and $XDG_CACHE_HOME/quenrel, or what UseFolders said.
    static Path DataFolder();
    static Path CacheFolder();
    static void UseFolders(Path data, Path cache);
};

}  // namespace quenrel
