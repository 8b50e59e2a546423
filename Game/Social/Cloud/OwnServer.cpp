#include "Game/Social/Cloud/OwnServer.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "Engine/Base/Time.h"
#include "Engine/Network/Network.h"

namespace quenrel {

namespace {

constexpr std::string_view kGreeting = "listening on ";
constexpr double kBetweenStarts = 10;
constexpr double kLongestStart = 60;  // a slow disk; those who ask give up sooner by themselves

// The server's database needs locks, and some network disks know none. There it lies in memory until the player logs
// out, and the next account is a new one: nobody else has been on this server.
Path WithLocks(const Path& data) {
    const int file = open((data.parent_path() / "game.lock").c_str(), O_RDONLY | O_CLOEXEC);  // see SingleInstance
    if (file < 0) return data;
    const bool hasLocks = flock(file, LOCK_SH | LOCK_NB) == 0 || errno == EWOULDBLOCK;
    close(file);
    const char* login = std::getenv("XDG_RUNTIME_DIR");
    return hasLocks || !login || *login != '/' ? data : Path(login) / "quenrel-server";
}

}  // namespace

OwnServer::OwnServer(Path program, const Path& data) : _program(std::move(program)), _data(WithLocks(data)) { Start(); }

void OwnServer::Start() {
    _startedAt = Time::RealNow();
    try {
        // It is killed, never asked to end: what it has answered survives that, and no hang can keep it alive.
        // The empty database keeps it out of one that QUENREL_DATABASE names for a real server on this machine.
        _process = std::make_unique<ChildProcess>(
            _program, std::vector<std::string>{"--listen", "127.0.0.1:0", "--data", _data.string(), "--database", ""});
    } catch (const IoError& error) {
        LogWarning(error.what());
    }
}

void OwnServer::ReadWhatItSaid() {
    if (!_process) return;
    while (const std::optional<std::string> line = _process->Pipe().TryReadLine()) {
        if (line->starts_with(kGreeting)) _url = line->substr(kGreeting.size());
    }
    if (_process->Pipe().HasEnded() || (_url.empty() && Time::RealNow() > _startedAt + kLongestStart)) {
        LogWarning("The game's own server has ended");
        _process.reset();
        _url.clear();
    }
}

Task<std::string> OwnServer::FindAsync() {
    ReadWhatItSaid();
    if (!_process && Time::RealNow() >= _startedAt + kBetweenStarts) Start();
    while (_process && _url.empty()) {
        co_await NextFrame{};
        ReadWhatItSaid();
    }
    if (!_process) throw NetworkError("The game's own server isn't running");
    co_return _url;
}

}  // namespace quenrel
