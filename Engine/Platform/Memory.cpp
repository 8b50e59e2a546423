#include "Engine/Platform/Memory.h"

#include <malloc.h>

#include <cinttypes>
#include <cstdio>
#include <fstream>
#include <string>

namespace quenrel {

std::optional<MemoryState> LinuxMemory::Read() const {
    std::ifstream info("/proc/meminfo");
    for (std::string line; std::getline(info, line);) {
        int64_t kilobytes = 0;
        if (std::sscanf(line.c_str(), "MemAvailable: %" SCNd64, &kilobytes) == 1) return MemoryState{kilobytes * 1024};
    }
    return {};
}

// Assets go with their last user. What remains is to hand their pages back to the system.
void LinuxMemory::ReleaseUnused() { malloc_trim(0); }

}  // namespace quenrel
