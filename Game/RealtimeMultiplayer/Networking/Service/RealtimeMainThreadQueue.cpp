/*
 * Collects actions from other threads under a lock and runs them in order on the main thread,
 * settling the task of each.
 */
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMainThreadQueue.h"

namespace quenrel {

Task<> RealtimeMainThreadQueue::RunAsync(std::function<void()> action) {
    if (!action) return CompletedTask();
    if (Scheduler::IsMainThread()) {
        action();
        return CompletedTask();
    }
    const CompletionSource<> done;
    {
        const std::lock_guard lock(_mutex);
        _entries.push_back({std::move(action), done});
    }
    Scheduler::Post([self = Ref<RealtimeMainThreadQueue>(this)] {
        // The queue may be gone by the time this runs; its destructor has then cancelled what was
        // waiting.
        if (self) self->Drain();
    });
    return done.GetTask();
}

// The lock is held only while an entry is taken out, so an action may itself call RunAsync or
// Clear.
std::optional<RealtimeMainThreadQueue::Entry> RealtimeMainThreadQueue::Take() {
    const std::lock_guard lock(_mutex);
    if (_entries.empty()) return std::nullopt;
    Entry entry = std::move(_entries.front());
    _entries.pop_front();
    return entry;
}

// One call empties the queue, so drains posted for later entries may find nothing.
void RealtimeMainThreadQueue::Drain() {
    while (const std::optional<Entry> entry = Take()) {
        try {
            entry->action();
            entry->done.TrySetResult();
        } catch (...) {
            entry->done.TrySetFault(std::current_exception());  // it is logged unless somebody takes it
        }
    }
}

void RealtimeMainThreadQueue::Clear() {
    while (const std::optional<Entry> entry = Take()) entry->done.TrySetCancelled();
}

}  // namespace quenrel
