#include "Engine/Services/SingleInstance.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <chrono>
#include <thread>
#include <utility>

#include "Engine/Base/Log.h"

namespace quenrel {

namespace {

constexpr size_t kLongestMessage = 4096;

void Close(int& file) {
    if (file >= 0) close(std::exchange(file, -1));
}

int OpenSocket() { return socket(AF_UNIX, SOCK_SEQPACKET | SOCK_NONBLOCK | SOCK_CLOEXEC, 0); }

// A name that only this machine knows, and that is free again when the process ends.
sockaddr_un AddressOf(int lock) {
    struct stat file = {};
    fstat(lock, &file);
    sockaddr_un address = {.sun_family = AF_UNIX, .sun_path = {}};
    fmt::format_to_n(address.sun_path + 1, sizeof address.sun_path - 1, "quenrel-{}-{}", file.st_dev, file.st_ino);
    return address;
}

bool IsSameUser(int socket) {
    ucred other = {};
    socklen_t size = sizeof other;
    return getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &other, &size) == 0 && other.uid == getuid();
}

// A message ends with a zero, so that there is one without a link.
bool TryToHandOver(int lock, std::string link) {
    if (link.size() >= kLongestMessage) {
        LogWarning("The link is too long");
        link.clear();
    }
    int first = OpenSocket();
    const sockaddr_un address = AddressOf(lock);
    const bool arrived = connect(first, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 &&
                         IsSameUser(first) && send(first, link.c_str(), link.size() + 1, MSG_NOSIGNAL) > 0;
    Close(first);
    return arrived;
}

}  // namespace

SingleInstance::SingleInstance(const Path& folder, const std::string& link, double seconds) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    _lock = open((folder / "game.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);

    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!TryToHandOver(_lock, link) && !TryToTake()) {  // the other way round, a disk without locks lets two in
        if (std::chrono::steady_clock::now() >= end) {
            Close(_lock);
            throw std::runtime_error("Another game is using " + folder.string() + " and doesn't answer.");
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    if (_isFirst) unlink((folder / "game.pipe").c_str());  // earlier releases left one
}

SingleInstance::~SingleInstance() {
    StopListening();
    Close(_listener);
    Close(_lock);
}

// A folder that can't be written or locked is no reason not to play. Where the disk knows no locks, the socket's name
// is the lock: only one can have it.
bool SingleInstance::TryToTake() {
    const bool isLocked = flock(_lock, LOCK_EX | LOCK_NB) == 0;
    if (!isLocked && errno == EWOULDBLOCK) return false;
    _listener = OpenSocket();
    const sockaddr_un address = AddressOf(_lock);
    if (bind(_listener, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 ||
        listen(_listener, SOMAXCONN) != 0) {
        const int error = errno;
        Close(_listener);
        if (!isLocked && _lock >= 0 && error == EADDRINUSE) return false;
        LogWarning("Links won't reach this game while it runs: " + std::generic_category().message(error));
    }
    return _isFirst = true;
}

std::vector<std::string> SingleInstance::TakeLaterStarts() {
    std::vector<std::string> links;
    for (;;) {
        if (_caller < 0) _caller = accept4(_listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (_caller < 0) return links;
        char message[kLongestMessage];
        const ssize_t size = IsSameUser(_caller) ? recv(_caller, message, sizeof message, 0) : 0;
        if (size < 0 && errno == EAGAIN) return links;
        if (size > 0) links.emplace_back(message, static_cast<size_t>(size - 1));
        Close(_caller);
    }
}

void SingleInstance::StopListening() {
    Close(_caller);
    shutdown(_listener, SHUT_RDWR);  // it keeps the name
}

}  // namespace quenrel
