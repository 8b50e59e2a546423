#include "Engine/Services/SingleInstance.h"

#include <fcntl.h>
#include <limits.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <thread>
#include <utility>

#include "Engine/Base/Log.h"

namespace quenrel {

namespace {

void Close(int& file) {
    if (file >= 0) close(std::exchange(file, -1));
}

// A message ends with a zero, and is short enough to arrive in one piece.
bool TryToHandOver(const Path& pipe, std::string link) {
    int file = open(pipe.c_str(), O_WRONLY | O_NONBLOCK | O_CLOEXEC);  // fails while nobody listens
    if (file < 0) return false;
    if (link.size() >= PIPE_BUF) {
        LogWarning("The link is too long");
        link.clear();
    }
    const auto before = signal(SIGPIPE, SIG_IGN);  // the other one may end in this very moment
    const bool arrived = write(file, link.c_str(), link.size() + 1) > 0;
    signal(SIGPIPE, before);
    Close(file);
    return arrived;
}

}  // namespace

SingleInstance::SingleInstance(const Path& folder, const std::string& link, double seconds) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    _lock = open((folder / "game.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);

    const Path pipe = folder / "game.pipe";
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!TryToTake(pipe) && !TryToHandOver(pipe, link)) {
        if (std::chrono::steady_clock::now() >= end) {
            Close(_lock);
            throw std::runtime_error("Another game is using " + folder.string() + " and doesn't answer.");
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
}

SingleInstance::~SingleInstance() {
    StopListening();
    Close(_lock);
}

// A folder that can't be written or locked is no reason not to play.
bool SingleInstance::TryToTake(const Path& pipe) {
    if (flock(_lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return false;
    _isFirst = true;
    unlink(pipe.c_str());
    if (mkfifo(pipe.c_str(), 0600) == 0) _pipe = open(pipe.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC);
    if (_pipe < 0) LogWarning("Links won't reach this game while it runs: can't make " + pipe.string());
    return true;
}

std::vector<std::string> SingleInstance::TakeLaterStarts() {
    std::string all;
    char part[PIPE_BUF];
    for (ssize_t size; (size = read(_pipe, part, sizeof part)) > 0;) all.append(part, static_cast<size_t>(size));
    std::vector<std::string> links;
    for (size_t at = 0; at < all.size(); at += links.back().size() + 1) links.emplace_back(all.c_str() + at);
    return links;
}

void SingleInstance::StopListening() { Close(_pipe); }

}  // namespace quenrel
