#pragma once

#include <functional>

namespace quenrel {

// Runs actions on the main thread, a few a frame, so that a flood of results can't hold up a frame.
class IMainThreadDispatcher {
public:
    virtual ~IMainThreadDispatcher() = default;
    virtual void Enqueue(std::function<void()> action) = 0;  // from any thread
};

}  // namespace quenrel
