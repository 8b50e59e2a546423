#include <fmt/format.h>
#include <malloc.h>
#include <sys/resource.h>

#include <csignal>

#include "Engine/Data/Shipped.h"
#include "Server/Shell/CommandLine.h"
#include "Server/Shell/Shell.h"

using namespace quenrel;
using namespace quenrel::server;
using namespace std::chrono;

namespace {

std::atomic_flag gAskedToStop;

// Before any other thread starts, so that none of them gets the signals.
void WatchSignals() {
    std::signal(SIGPIPE, SIG_IGN);
    std::signal(SIGXFSZ, SIG_IGN);  // a write that fails is refused, and we go on
    sigset_t stopping;
    sigemptyset(&stopping);
    for (const int signal : {SIGTERM, SIGINT}) sigaddset(&stopping, signal);
    pthread_sigmask(SIG_SETMASK, &stopping, nullptr);
    std::thread([stopping] {
        int signal = 0;
        sigwait(&stopping, &signal);
        gAskedToStop.test_and_set();
        gAskedToStop.notify_one();
        // A database that hangs is not waited for: all that was answered is safe already.
        std::this_thread::sleep_for(1500ms);
        std::_Exit(0);
    }).detach();
}

// How many connections that leaves room for, beside the database and the files being read.
size_t RaiseOpenFilesLimit() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    getrlimit(RLIMIT_NOFILE, &files);
    return files.rlim_cur - std::min<rlim_t>(64, files.rlim_cur / 2);
}

UnixMillis WallClock() { return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count(); }

void Serve(CommandLine line) {
    WatchSignals();
    // Answers come and go in waves. Handing their memory back after each would cost more than making them.
    // The longest list of friends takes 2 MB.
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    ShellOptions options{.rooms = {.regions = {}, .limits = line.api.limits}, .behindProxy = line.behindProxy};
    options.mostConnections = std::min(options.mostConnections, RaiseOpenFilesLimit());
    for (const Region& region : line.api.regions) {
        if (region.url.empty()) options.rooms.regions.push_back(region.code);
    }
    line.api.shippedObjects = ShippedFolder("Recordings");  // a server may have none

    Listener listener(line.host, line.port);
    const uint16_t port = listener.Port();
    Api api(line.api);
    const Shell shell(
        std::move(listener),
        {.handle = [&](const Request& request, Reply reply) { api.Handle(request, WallClock(), std::move(reply)); },
         .tick = [&] { api.Tick(WallClock()); }},
        options);

    const bool isIpv6 = line.host.find(':') != line.host.npos;
    fmt::print("listening on http://{}:{}\n", isIpv6 ? "[" + line.host + "]" : line.host, port);
    std::fflush(stdout);
    gAskedToStop.wait(false);
}

void DeletePlayer(const CommandLine& line) {
    // Else we would make an empty database here, and find nobody in it.
    if (line.api.database.empty() && !Files::Exists(line.api.data / "players.db"))
        throw std::runtime_error("No players are kept in " + line.api.data.string() + ": say where with --data");
    const int uploads = Api(line.api).DeletePlayer(*line.deletedPlayer);
    fmt::print("Deleted the account {} and its uploads: {}\n", *line.deletedPlayer, uploads);
}

}  // namespace

int main(int argc, char** argv) {
    try {
        const CommandLine line = CommandLine::Parse(std::vector<std::string>(argv + 1, argv + argc));
        if (line.help) {
            fmt::print("{}", CommandLine::kHelp);
        } else if (line.deletedPlayer) {
            DeletePlayer(line);
        } else {
            Serve(line);
        }
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
