#pragma once

namespace quenrel {

// Whether the player is with us. From any thread.
class IAppLifecycleState {
public:
    virtual ~IAppLifecycleState() = default;
    virtual bool IsPaused() const = 0;
    virtual bool HasFocus() const = 0;
    bool IsPlayerWithUs() const { return !IsPaused() && HasFocus(); }
};

}  // namespace quenrel
