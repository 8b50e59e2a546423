// How much memory the machine has to spare.
#pragma once

#include <cstdint>
#include <optional>

namespace quenrel {

struct MemoryState {
    int64_t availableBytes = 0;
    int64_t thresholdBytes = 0;  // below which the system ends programs; 0 when it doesn't say
    bool isLow = false;
};

class IMemory {
public:
    virtual ~IMemory() = default;
    virtual std::optional<MemoryState> Read() const = 0;
    virtual void ReleaseUnused() = 0;  // may take a frame's time
};

class LinuxMemory : public IMemory {
public:
    std::optional<MemoryState> Read() const override;
    void ReleaseUnused() override;
};

}  // namespace quenrel
