// As some network disks are: while this lives, no file can be locked.
#pragma once

#include <sys/file.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>

namespace quenrel {

class DiskWithoutLocks {
public:
    DiskWithoutLocks() { _isThere = true; }
    ~DiskWithoutLocks() { _isThere = false; }
    DiskWithoutLocks(const DiskWithoutLocks&) = delete;

    static int Lock(int file, int how) {
        if (!_isThere) return static_cast<int>(syscall(SYS_flock, file, how));
        errno = ENOLCK;
        return -1;
    }

private:
    static inline bool _isThere = false;
};

}  // namespace quenrel

// In place of the C library's.
[[gnu::used]] inline int flock(int file, int how) noexcept { return quenrel::DiskWithoutLocks::Lock(file, how); }
