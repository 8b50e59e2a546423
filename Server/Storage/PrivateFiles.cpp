#include "Server/Storage/PrivateFiles.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>

namespace quenrel::server {

namespace {

[[noreturn]] void Fail(const Path& path, int error = errno) {
    throw IoError("Can't write " + path.string() + ": " + std::generic_category().message(error));
}

constexpr char kUnfinished[] = ".new-";

struct Closing {
    ~Closing() { close(file); }
    int file;
};

// 0, or why not.
int Write(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno != EINTR) return errno;
        if (written > 0) content.remove_prefix(static_cast<size_t>(written));
    }
    return 0;
}

int MakeFolders(const Path& folder) {
    if (folder.empty() || Files::Exists(folder)) return 0;
    if (const int error = MakeFolders(folder.parent_path())) return error;
    return mkdir(folder.c_str(), 0700) == 0 || errno == EEXIST ? 0 : errno;
}

}  // namespace

void MakePrivateFolder(const Path& folder) {
    if (const int error = MakeFolders(folder)) Fail(folder, error);
    if (access((folder / ".").c_str(), W_OK) != 0) Fail(folder);
}

void ExpectFreeDisk(const Path& folder, uint64_t bytes) {
    std::error_code unknown;
    if (std::filesystem::space(folder, unknown).available < bytes)
        throw IoError("Too little of the disk is free to add to " + folder.string());
}

bool WriteNewFile(const Path& file, std::string_view content) {
    if (Files::Exists(file)) return false;
    std::string hidden = file.parent_path() / (std::string(kUnfinished) + "XXXXXX");
    int error = MakeFolders(file.parent_path());
    const Closing written{error ? -1 : mkostemp(hidden.data(), O_CLOEXEC)};
    if (written.file < 0) {
        if (!error) error = errno;
        if (error == ENOTDIR) return false;  // a file has the name of one of its folders
        Fail(file, error);
    }
    error = Write(written.file, content);
    // Shared folders know only the second way, and memory sticks only the first.
    if (!error && renameat2(AT_FDCWD, hidden.c_str(), AT_FDCWD, file.c_str(), RENAME_NOREPLACE) == 0) return true;
    if (!error && link(hidden.c_str(), file.c_str()) != 0) error = errno;
    unlink(hidden.c_str());
    if (error && error != EEXIST) Fail(file, error);
    return !error;
}

void ClearUnfinishedFiles(const Path& folder) {
    using namespace std::filesystem;
    std::error_code gone;
    for (recursive_directory_iterator entry(folder, gone), end; !gone && entry != end; entry.increment(gone)) {
        if (!entry->path().filename().string().starts_with(kUnfinished)) continue;
        std::error_code finished;
        const file_time_type written = entry->last_write_time(finished);
        if (!finished && file_time_type::clock::now() - written > std::chrono::hours(1)) unlink(entry->path().c_str());
    }
}

void AppendLines(const Path& file, std::string_view lines) {
    MakePrivateFolder(file.parent_path());
    const Closing opened{open(file.c_str(), O_RDWR | O_APPEND | O_CREAT | O_CLOEXEC, 0600)};
    if (opened.file < 0 || flock(opened.file, LOCK_EX) != 0) Fail(file);
    const off_t size = lseek(opened.file, 0, SEEK_END);
    char last = '\n';
    const bool cutByKill = size > 0 && pread(opened.file, &last, 1, size - 1) == 1 && last != '\n';
    if (const int error = Write(opened.file, (cutByKill ? "\n" : "") + std::string(lines))) {
        std::ignore = ftruncate(opened.file, size);
        Fail(file, error);
    }
}

}  // namespace quenrel::server
