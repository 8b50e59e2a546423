#include "Engine/Async/Workers.h"

#include <tbb/blocked_range.h>
#include <tbb/parallel_for.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace quenrel {

namespace {

// A handful of threads that may also wait for disks, which the threads of parallel loops must not.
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

void ParallelFor(int count, int batch, const std::function<void(int, int)>& work) {
    if (count <= 0) return;
    if (count <= batch) {
        work(0, count);
        return;
    }
    tbb::parallel_for(tbb::blocked_range<int>(0, count, std::max(1, batch)),
                      [&](const tbb::blocked_range<int>& part) { work(part.begin(), part.end()); });
}

}  // namespace quenrel
