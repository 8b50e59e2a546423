#include "Engine/Data/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <mutex>
#include <system_error>
#include <utility>

#include "Engine/Data/SecretFile.h"

namespace quenrel {

namespace {

std::mutex gFoldersMutex;
Path gDataFolder, gCacheFolder;

[[noreturn]] void Fail(const char* doing, const Path& path, int error = errno) {
    throw IoError("Can't " + std::string(doing) + " " + path.string() + ": " + std::generic_category().message(error));
}

class OpenFile {
public:
    OpenFile(const Path& path, int flags, mode_t mode = 0) : _descriptor(open(path.c_str(), flags | O_CLOEXEC, mode)) {}
    ~OpenFile() {
        if (_descriptor >= 0) close(_descriptor);
    }
    OpenFile(OpenFile&& other) noexcept : _descriptor(std::exchange(other._descriptor, -1)) {}
    explicit operator bool() const { return _descriptor >= 0; }
    operator int() const { return _descriptor; }

private:
    int _descriptor;
};

// Whoever had the lock before may have put the file in its place.
bool IsStillAt(int file, const Path& path) {
    struct stat opened, named;
    return fstat(file, &opened) == 0 && stat(path.c_str(), &named) == 0 && opened.st_dev == named.st_dev &&
           opened.st_ino == named.st_ino;
}

// Whoever writes the same file at the same time, here or in another process, waits for the lock. The name is always the
// same, so that what a kill leaves behind is used up by the next attempt.
OpenFile OpenTemporary(const Path& temporary, mode_t mode) {
    for (;;) {
        OpenFile file(temporary, O_WRONLY | O_CREAT, mode);
        if (!file) Fail("write", temporary);
        while (flock(file, LOCK_EX) != 0 && errno == EINTR) {
        }  // some network disks know no locks, but they keep files
        if (!IsStillAt(file, temporary)) continue;
        if (ftruncate(file, 0) != 0) Fail("write", temporary);
        return file;
    }
}

void WriteAll(int file, std::string_view content, const Path& path) {
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written >= 0) {
            content.remove_prefix(static_cast<size_t>(written));
        } else if (errno != EINTR) {
            Fail("write", path);
        }
    }
}

void Replace(const Path& path, std::string_view content, Survives survives, mode_t mode) {
    const Path folder = path.has_parent_path() ? path.parent_path() : Path(".");
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error) Fail("make the folder", folder, error.value());

    const Path temporary = path.string() + ".tmp";
    const OpenFile file = OpenTemporary(temporary, mode);
    try {
        WriteAll(file, content, path);
        if (survives == Survives::PowerCut && fsync(file) != 0) Fail("write", path);
        if (rename(temporary.c_str(), path.c_str()) != 0) Fail("write", path);
    } catch (const IoError&) {
        unlink(temporary.c_str());
        throw;
    }
    if (survives == Survives::PowerCut) {
        // The new name is in the folder. Not every file system can bring that to the disk on its own.
        if (const OpenFile opened(folder, O_RDONLY | O_DIRECTORY); opened) fsync(opened);
    }
}

Path FolderFrom(const char* variable, const char* belowHome) {
    const char* folder = std::getenv(variable);
    if (folder && Path(folder).is_absolute()) return Path(folder) / "quenrel";
    const char* home = std::getenv("HOME");
    return Path(home && *home ? home : "/tmp") / belowHome / "quenrel";
}

}  // namespace

bool Files::Exists(const Path& path) {
    std::error_code ignored;
    return std::filesystem::exists(path, ignored);
}

std::string Files::Read(const Path& path) {
    std::optional<std::string> content = TryRead(path);
    if (!content) Fail("read", path, ENOENT);
    return std::move(*content);
}

std::optional<std::string> Files::TryRead(const Path& path) {
    const OpenFile file(path, O_RDONLY);
    if (!file) {
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        Fail("read", path);
    }
    struct stat status;
    if (fstat(file, &status) != 0) Fail("read", path);
    std::string content(static_cast<size_t>(status.st_size), '\0');
    size_t size = 0;
    while (size < content.size()) {
        const ssize_t count = read(file, content.data() + size, content.size() - size);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Fail("read", path);
        if (count == 0) break;
        size += static_cast<size_t>(count);
    }
    content.resize(size);
    return content;
}

void Files::WriteAtomically(const Path& path, std::string_view content, Survives survives) {
    Replace(path, content, survives, 0644);
}

void WriteSecretFile(const Path& path, std::string_view content) { Replace(path, content, Survives::PowerCut, 0600); }

void Files::ClearLeftovers(const Path& folder) {
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        const Path& path = entry->path();
        if (path.extension() != ".tmp") continue;
        const OpenFile file(path, O_RDONLY | O_NONBLOCK);
        if (file && flock(file, LOCK_EX | LOCK_NB) == 0 && IsStillAt(file, path)) unlink(path.c_str());
    }
}

void Files::CopyOver(const Path& from, const Path& to) { WriteAtomically(to, Read(from)); }

void Files::Delete(const Path& path) {
    if (unlink(path.c_str()) != 0 && errno != ENOENT && errno != ENOTDIR) Fail("delete", path);
}

Path Files::DataFolder() {
    const std::lock_guard lock(gFoldersMutex);
    return gDataFolder.empty() ? FolderFrom("XDG_DATA_HOME", ".local/share") : gDataFolder;
}

Path Files::CacheFolder() {
    const std::lock_guard lock(gFoldersMutex);
    return gCacheFolder.empty() ? FolderFrom("XDG_CACHE_HOME", ".cache") : gCacheFolder;
}

void Files::UseFolders(Path data, Path cache) {
    const std::lock_guard lock(gFoldersMutex);
    gDataFolder = std::move(data);
    gCacheFolder = std::move(cache);
}

}  // namespace quenrel
