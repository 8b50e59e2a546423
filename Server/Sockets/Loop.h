// One thread that watches its share of the connections, and never waits for anything else.
#pragma once

#include <chrono>
#include <functional>
#include <thread>
#include <unordered_map>
#include <vector>

#include "Server/Sockets/Connection.h"
#include "Server/Sockets/Turns.h"

namespace quenrel::server {

using Clock = std::function<UnixMillis()>;
using OwedFlushes = std::vector<std::shared_ptr<Wire>>;

class Loop {
public:
    explicit Loop(Clock clock);
    ~Loop();

    // From any thread.
    int Epoll() const { return *_epoll; }
    UnixMillis Now() const { return _clock(); }
    std::atomic<size_t> load = 0;  // its sockets, counted by whoever hands them out
    void Post(std::function<void()> work);
    void Watch();  // has the connections look at their time limits
    // Tells the connections, and ends the thread when they have gone or had a moment to. Later posts are never run.
    void Stop();
    void Join();

    // On its own thread.
    void Adopt(std::shared_ptr<Connection> connection);  // in the place of another on the same wire
    OwedFlushes owedFlushes;                             // paid after each pass: one write carries many frames

private:
    using RealTime = std::chrono::steady_clock;

    struct Watched {
        std::shared_ptr<Connection> connection;
        uint32_t events = 0;  // that wait for their turn
    };

    void Run();
    void Await(int socket, uint32_t events);
    size_t Serve(int socket);  // gives how many bytes it has read
    void RunPosted();
    void PayFlushes();

    const Clock _clock;
    const Descriptor _epoll, _bell;
    std::unordered_map<int, Watched> _connections;  // by socket
    Turns<int> _turns;                              // sockets on which something has happened, each once
    std::optional<RealTime::time_point> _stopBy;

    std::mutex _mutex;
    std::vector<std::function<void()>> _posted;
    std::thread _thread;
};

}  // namespace quenrel::server
