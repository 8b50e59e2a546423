// How other threads reach the rooms. Flows need none of it: they go on on the main thread anyway.
#pragma once

#include <deque>

#include "Engine/Async/Task.h"

namespace quenrel {

class IRealtimeMainThreadDispatcher {
public:
    virtual ~IRealtimeMainThreadDispatcher() = default;

    // On the main thread at once, where what it throws reaches the caller. From another thread in the next frame, in
    // order; the task of an action that is dropped before that is cancelled.
    virtual Task<> RunAsync(std::function<void()> action) = 0;

    template <class T>
    Task<T> RunAsync(std::function<T()> function) {
        const CompletionSource<T> result;
        const Task<> run = RunAsync([=] { result.TrySetResult(function ? function() : T{}); });
        run.Then([=] { run.IsFaulted() ? result.TrySetFault(run.Fault()) : result.TrySetCancelled(); });
        return result.GetTask();
    }
};

class RealtimeMainThreadQueue : public Object {
public:
    ~RealtimeMainThreadQueue() override { Clear(); }

    Task<> RunAsync(std::function<void()> action);
    void Clear();  // from any thread

private:
    struct Entry {
        std::function<void()> action;
        CompletionSource<> done;
    };

    std::optional<Entry> Take();
    void Drain();

    std::mutex _mutex;
    std::deque<Entry> _entries;
};

}  // namespace quenrel
