#include "Server/Shell/ApiThread.h"

namespace quenrel::server {

namespace {
constexpr std::chrono::milliseconds kTickEvery{100};
constexpr size_t kMostWeight = 64 << 20, kWeightOfHeaders = 8 * 1024;  // bytes
}  // namespace

ApiThread::ApiThread(Backend backend) : _backend(std::move(backend)), _thread([this] { Run(); }) {}

ApiThread::~ApiThread() {
    std::unique_lock lock(_mutex);
    _stopping = true;
    lock.unlock();
    _wake.notify_one();
    _thread.join();
}

bool ApiThread::Submit(Request request, Reply reply) {
    const size_t weight = kWeightOfHeaders + request.body.size();
    std::unique_lock lock(_mutex);
    if (_weight + weight > kMostWeight) return false;
    _weight += weight;
    _jobs.push_back({std::move(request), std::move(reply), weight});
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
        if (!_wake.wait_until(lock, tickAt, [&] { return _stopping || !_jobs.empty(); })) continue;
        if (_stopping) return;
        Job job = std::move(_jobs.front());
        _jobs.pop_front();
        _weight -= job.weight;
        lock.unlock();
        _backend.handle(job.request, std::move(job.reply));
    }
}

}  // namespace quenrel::server
