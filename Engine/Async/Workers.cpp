/*
 * Runs functions on a few background threads and lets a caller wait until none is left. Work
 * enters one queue under a mutex; a sleeping thread takes it from the front, runs it unlocked and
 * then counts it as finished. The pool is never deleted, so its detached threads can't lose the
 * mutex they use.
 */
#include "Engine/Async/Workers.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace quenrel {

namespace {

// A handful of threads, which may also wait for disks.
class Pool {
public:
    static Pool& Shared() {
        static Pool* pool = new Pool;  // its threads end with the process
        return *pool;
    }

    void Add(std::function<void()> work) {
        {
            const std::lock_guard lock(_mutex);
            _queue.push_back(std::move(work));
            // Counts waiting and running work alike: an empty queue alone wouldn't show that a
            // worker is still busy.
            ++_unfinished;
        }
        _wake.notify_one();
    }

    void Finish() {
        std::unique_lock lock(_mutex);
        _idle.wait(lock, [this] { return _unfinished == 0; });
    }

private:
    Pool() {
        // hardware_concurrency may give 0 for "unknown"; the clamp makes that 2.
        const unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 8u);
        for (unsigned i = 0; i < count; ++i) std::thread([this] { Run(); }).detach();
    }

    [[noreturn]] void Run() {
        for (;;) {
            std::function<void()> work;
            {
                std::unique_lock lock(_mutex);
                _wake.wait(lock, [this] { return !_queue.empty(); });
                work = std::move(_queue.front());
                _queue.pop_front();
            }
            work();
            // What the work captured is destroyed before it counts as finished, and outside the
            // lock, as destructors may add work.
            work = nullptr;
            const std::lock_guard lock(_mutex);
            if (--_unfinished == 0) _idle.notify_all();
        }
    }

    std::mutex _mutex;
    std::condition_variable _wake, _idle;
    std::deque<std::function<void()>> _queue;
    int _unfinished = 0;
};

}  // namespace

void detail::RunOnWorker(std::function<void()> work) { Pool::Shared().Add(std::move(work)); }

void FinishBackgroundWork() { Pool::Shared().Finish(); }

void EndInTime(int exitCode) {
    std::thread([exitCode] {
        std::this_thread::sleep_for(std::chrono::seconds(30));
        // _Exit runs no destructors or exit handlers, so nothing there can hold the process up
        // again.
        std::_Exit(exitCode);
    }).detach();
}

}  // namespace quenrel
