/*
 * Submit runs on the caller's thread, reserves room for a request and queues it under its address.
 * Run, on the object's own thread, takes one job at a time to the backend and ticks between jobs.
 * Both meet at _jobs and _stopping, which _mutex guards and _wake announces.
 */
#include "Server/Shell/ApiThread.h"

namespace quenrel::server {

namespace {
constexpr std::chrono::milliseconds kTickEvery{100};
constexpr size_t kMostWaiting = 64 << 20, kMostOfAnAddress = 32 << 20, kHeaders = 8 * 1024;  // bytes
}  // namespace

// _thread is declared last, so all that Run touches exists before it starts.
ApiThread::ApiThread(Backend backend)
    : _backend(std::move(backend)), _waiting(kMostWaiting, kMostOfAnAddress), _thread([this] { Run(); }) {}

ApiThread::~ApiThread() {
    std::unique_lock lock(_mutex);
    _stopping = true;
    lock.unlock();
    _wake.notify_one();
    _thread.join();
}

bool ApiThread::Submit(Request request, Reply reply) {
    // A copy, as the request is moved from in the same call that passes the address.
    const std::string address = request.address;
    Quota::Share waiting(_waiting);
    if (!waiting.Resize(kHeaders + request.body.size(), address)) return false;
    std::unique_lock lock(_mutex);
    _jobs.Push(address, {std::move(request), std::move(reply), std::move(waiting)});
    lock.unlock();
    _wake.notify_one();
    return true;
}

void ApiThread::Run() {
    for (auto tickAt = std::chrono::steady_clock::now();;) {
        if (std::chrono::steady_clock::now() >= tickAt) {
            _backend.tick();
            tickAt = std::chrono::steady_clock::now() + kTickEvery;
        }
        std::unique_lock lock(_mutex);
        if (!_wake.wait_until(lock, tickAt, [&] { return _stopping || !_jobs.IsEmpty(); })) continue;
        if (_stopping) return;
        Job job = _jobs.Pop();
        // A slow handle must not hold up Submit.
        lock.unlock();
        _backend.handle(job.request, std::move(job.reply));
    }
}

}  // namespace quenrel::server
