// Work off the main thread.
#pragma once

#include <functional>
#include <type_traits>

#include "Engine/Async/Cancel.h"

namespace quenrel {

namespace detail {
void RunOnWorker(std::function<void()> work);
}

// Runs work() on a worker; whoever awaits the task goes on on the main thread. The work gets copies of what it needs
// and touches no node, component, texture or other object of the main thread. The token is looked at before it starts.
template <class Work>
auto Background(Work work, CancelToken token = {}) -> Task<std::invoke_result_t<Work&>> {
    using T = std::invoke_result_t<Work&>;
    const auto state = std::make_shared<detail::TaskState<T>>();
    detail::RunOnWorker([state, token, work = std::move(work)]() mutable {
        std::exception_ptr error;
        try {
            token.ThrowIfCancelled();
            if constexpr (std::is_void_v<T>) {
                work();
            } else {
                state->value.emplace(work());
            }
        } catch (...) {
            error = std::current_exception();
        }
        // It ends in a pass of the main thread: whoever looks at the task during a frame finds no change halfway.
        // Should there be no more passes, whoever waits is let go all the same.
        const std::shared_ptr<void> atLast(nullptr, [state](void*) { state->End(detail::Outcome::Cancelled); });
        Scheduler::Post([state, error, atLast] { error ? state->EndWith(error) : state->End(detail::Outcome::Done); });
    });
    return Task<T>(state);
}

// Waits until no worker is busy: what makes tests independent of the machine's speed.
void FinishBackgroundWork();

// Ending first finishes what is being written, also on a slow disk. One that hangs would keep the process for ever, so
// from here on it has 30 seconds.
void EndInTime(int exitCode);

}  // namespace quenrel
