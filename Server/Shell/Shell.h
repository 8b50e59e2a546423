// The sockets around the server's library. One thread accepts, a few loops carry HTTP and WebSocket, one thread asks
// the Api. It serves from its construction to its end.
#pragma once

#include "Server/Shell/HttpConnection.h"
#include "Server/Sockets/Listener.h"

namespace quenrel::server {

// Unix time as it was at the start, plus what has passed: nobody is dropped because the machine's clock is set.
Clock SteadyClock();

struct ShellOptions {
    RoomsOptions rooms;
    bool behindProxy = false;
    Clock clock = SteadyClock();  // every time limit counts on it; asked from all threads
    size_t fewForALoop = 1'000;   // more than one address may have in the rooms, so that its flood is one loop's
    size_t mostConnections = 100'000;
    size_t mostOfAnAddress = 4'000;  // only with the rooms' limits, and not behind a proxy
    // Bytes: of what is to be sent, and of requests that are not whole yet.
    size_t mostWaitingForOne = 16 << 20;
    size_t mostWaitingForAll = 256 << 20;
    size_t mostUnfinished = 128 << 20;
    size_t mostUnfinishedOfAnAddress = 32 << 20;  // a class may upload at once
};

class Shell {
public:
    Shell(Listener listener, Backend backend, ShellOptions options);
    ~Shell();  // tells the players, and gives answers that are on their way a moment

private:
    void Run();
    void Admit(Listener::Arrival arrival);
    size_t Count(const std::string& address, int change);

    const ShellOptions _options;
    Backlog _backlog;
    Quota _unfinished;
    SharedRooms _rooms;
    std::atomic<size_t> _connections = 0;
    std::mutex _countMutex;
    std::unordered_map<std::string, size_t> _connectionsByAddress;

    std::deque<Loop> _loops;
    ApiThread _api;  // ends before the loops, to which it hands its replies
    Listener _listener;
    std::atomic<bool> _stopping = false;
    std::thread _thread;
};

}  // namespace quenrel::server
