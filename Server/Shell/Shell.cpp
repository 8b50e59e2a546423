/*
 * Run alternates on one thread between accepting connections and ticking the rooms. Admit counts a
 * connection, picks a loop for it and posts the making of its Wire and HttpConnection there. The
 * Wire's deleter takes the counts down again, so a connection counts until the last holder lets go
 * of its wire. The destructor joins the accepting thread before it stops the loops, because that
 * thread still posts to them.
 */
#include "Server/Shell/Shell.h"

#include <sys/socket.h>

#include "Server/Common/Refusal.h"

namespace quenrel::server {

using namespace std::chrono;

namespace {

constexpr milliseconds kTickEvery{100};
constexpr unsigned kMostLoops = 4;  // one can't write 240,000 frames a second; more would only queue for the rooms

// In one try and without waiting for the question: there is no room to keep the connection for longer.
void TurnAway(const Descriptor& socket, Refused code) {
    const Response response = Refusal{code, "too many connections"}.ToResponse();
    const std::string bytes = AnswerHead(response, false) + response.body;
    // Without MSG_NOSIGNAL, a peer that has already gone would raise SIGPIPE.
    send(*socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

}  // namespace

Clock SteadyClock() {
    const auto zero = system_clock::now().time_since_epoch() - steady_clock::now().time_since_epoch();
    return [zero] { return duration_cast<milliseconds>(zero + steady_clock::now().time_since_epoch()).count(); };
}

Shell::Shell(Listener listener, Backend backend, ShellOptions options)
    : _options(std::move(options)),
      _backlog{_options.mostWaitingForOne, _options.mostWaitingForAll},
      _unfinished(_options.mostUnfinished, _options.mostUnfinishedOfAnAddress),
      _rooms(_options.rooms),
      _api(std::move(backend)),
      _listener(std::move(listener)) {
    // hardware_concurrency may be 0 when it is unknown, which the clamp turns into one loop; 2
    // cores give two loops and 16 give four.
    while (_loops.size() < std::clamp(std::thread::hardware_concurrency(), 1u, kMostLoops))
        _loops.emplace_back(_options.clock);
    _thread = std::thread([this] { Run(); });
}

Shell::~Shell() {
    _stopping = true;
    _thread.join();
    for (Loop& loop : _loops) loop.Stop();
    for (Loop& loop : _loops) loop.Join();
}

void Shell::Run() {
    for (steady_clock::time_point ticked; !_stopping;) {
        if (auto arrival = _listener.Accept(kTickEvery.count())) Admit(std::move(*arrival));
        // Accept comes back early for an arrival, so in a rush this keeps the ticks at least 100
        // ms apart.
        if (steady_clock::now() - ticked < kTickEvery) continue;
        ticked = steady_clock::now();
        OwedFlushes owed;
        _rooms.Use(owed, [&](Rooms& rooms) { rooms.Tick(_options.clock()); });
        for (const auto& wire : owed) wire->Flush();
        for (Loop& loop : _loops) {
            if (loop.load > 0) loop.Watch();
        }
    }
}

void Shell::Admit(Listener::Arrival arrival) {
    // Only this thread raises the counts, so they can't grow between these checks and the raise
    // below.
    if (_connections >= _options.mostConnections) return TurnAway(arrival.socket, Refused::Unavailable);
    if (_options.rooms.limits && !_options.behindProxy && Count(arrival.address, 0) >= _options.mostOfAnAddress)
        return TurnAway(arrival.socket, Refused::ResourceExhausted);

    Count(arrival.address, +1);
    // Waking a thread costs more than a frame does, so one loop is kept busy before the next is begun.
    Loop& loop = *std::ranges::min_element(
        _loops, {}, [&](const Loop& any) { return std::max(any.load + 1, _options.fewForALoop); });
    ++loop.load;
    loop.Post([this, &loop, arrival = std::make_shared<Listener::Arrival>(std::move(arrival))] {
        const std::shared_ptr<Wire> wire(new Wire(std::move(arrival->socket), loop.Epoll(), _backlog),
                                         [this, &loop, address = arrival->address](Wire* ended) {
                                             --loop.load;
                                             Count(address, -1);
                                             delete ended;
                                         });
        const HttpContext context{_api, _rooms, _unfinished, _options.behindProxy};
        loop.Adopt(std::make_shared<HttpConnection>(wire, arrival->address, loop, context));
    });
}

size_t Shell::Count(const std::string& address, int change) {
    const std::lock_guard lock(_countMutex);
    // As a size_t, a change of -1 wraps round and so takes one away.
    _connections += change;
    const size_t count = _connectionsByAddress[address] += change;
    // This also removes the entry that merely asking, with a change of 0, has just made for a new
    // address.
    if (count == 0) _connectionsByAddress.erase(address);
    return count;
}

}  // namespace quenrel::server
