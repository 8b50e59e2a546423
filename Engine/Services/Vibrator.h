// What the player feels. Main thread only.
#pragma once

#include <memory>
#include <vector>

namespace quenrel {

struct Pulse {
    int milliseconds;
    int amplitude;  // up to 255; 0 is a pause
    bool operator==(const Pulse&) const = default;
};

class IVibrator {
public:
    virtual ~IVibrator() = default;
    virtual bool Play(std::vector<Pulse> pulses) = 0;  // one after the other; false when no device can
    virtual void PlayDefault() = 0;
};

// The first device that can rumble, looked for when it is needed.
std::unique_ptr<IVibrator> OpenRumble();

}  // namespace quenrel
