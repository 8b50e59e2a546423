#pragma once

#include <signal.h>
#include <sys/resource.h>

namespace quenrel {

// For tests: while it lives, no file grows beyond so many bytes, as if the disk were full.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes) {
        getrlimit(RLIMIT_FSIZE, &_before);
        const rlimit limit{bytes, _before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
        _handler = signal(SIGXFSZ, SIG_IGN);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &_before);
        signal(SIGXFSZ, _handler);
    }
    FullDisk(const FullDisk&) = delete;

private:
    rlimit _before{};
    sighandler_t _handler;
};

}  // namespace quenrel
