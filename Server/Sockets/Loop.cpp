/*
 * Runs an epoll loop on a thread of its own. Other threads hand it work through Post, which queues
 * it and rings an eventfd; Watch and Stop go that way too. A pass runs posted work, gives ready
 * sockets a turn by address, serves a few of them and then pays the owed flushes. The connections,
 * the turns and the stop time are used on that thread alone and need no lock, while _mutex guards
 * the posted work.
 */
#include "Server/Sockets/Loop.h"

#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>

namespace quenrel::server {

using namespace std::chrono_literals;

namespace {
constexpr auto kTimeToStop = 300ms, kStopStep = 50ms;
constexpr int kEventsAPass = 1024;  // nearly all there are, so that nobody new is overlooked for long
constexpr int kServedAPass = 8;
constexpr size_t kBytesATurn = 4 * 1024, kBytesAPass = 2 * kBytesATurn;  // so many may be hundreds of frames
}  // namespace

Loop::Loop(Clock clock)
    : _clock(std::move(clock)), _epoll(epoll_create1(EPOLL_CLOEXEC)), _bell(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    // By the edge, so that the bell need never be read.
    epoll_event rings{.events = EPOLLIN | EPOLLET, .data = {.fd = *_bell}};
    if (epoll_ctl(*_epoll, EPOLL_CTL_ADD, *_bell, &rings) != 0)
        throw std::system_error(errno, std::generic_category(), "Can't watch connections");
    _thread = std::thread([this] { Run(); });
}

Loop::~Loop() {
    Stop();
    Join();
}

void Loop::Post(std::function<void()> work) {
    std::unique_lock lock(_mutex);
    _posted.push_back(std::move(work));
    // RunPosted takes the whole queue at once, so the first post after it finds the queue empty
    // and rings again.
    if (_posted.size() > 1) return;  // the bell has rung
    lock.unlock();
    eventfd_write(*_bell, 1);
}

void Loop::Watch() {
    Post([this, now = Now()] {
        for (const auto& [socket, watched] : _connections) watched.connection->Watch(now);
    });
}

void Loop::Stop() {
    Post([this] {
        _stopBy = RealTime::now() + kTimeToStop;
        for (const auto& [socket, watched] : _connections) watched.connection->OnStopping();
    });
}

void Loop::Join() {
    if (_thread.joinable()) _thread.join();
}

void Loop::Adopt(std::shared_ptr<Connection> connection) {
    // It came after Stop's work had told the others, so it is told here.
    if (_stopBy) connection->OnStopping();
    const int socket = connection->wire->Socket();
    // Replaces the connection alone: events and a turn that already wait for this socket pass to
    // the new one.
    _connections[socket].connection = std::move(connection);
}

void Loop::Run() {
    while (!_stopBy || (!_connections.empty() && RealTime::now() < *_stopBy)) {
        epoll_event events[kEventsAPass];
        // With turns left over it doesn't wait, while stopping it wakes every 50 ms to look at the
        // deadline, and otherwise it sleeps until something happens.
        const int wait = !_turns.IsEmpty() ? 0 : _stopBy ? kStopStep.count() : -1;
        const int count = epoll_wait(*_epoll, events, kEventsAPass, wait);
        for (int i = 0; i < count; ++i) {
            events[i].data.fd == *_bell ? RunPosted() : Await(events[i].data.fd, events[i].events);
        }
        size_t bytes = 0;
        // Two full reads of 4096 bytes reach the bound of 8192, and small ones stop at eight
        // turns, so flushes aren't held up for long.
        for (int i = 0; i < kServedAPass && bytes < kBytesAPass && !_turns.IsEmpty(); ++i) bytes += Serve(_turns.Pop());
        PayFlushes();
    }
    _connections.clear();
    PayFlushes();
}

void Loop::Await(int socket, uint32_t events) {
    const auto found = _connections.find(socket);
    // A wire enters epoll when it is made, which can be before its connection is adopted. Its
    // events are level-triggered, so they come again.
    if (found == _connections.end()) return;
    Watched& watched = found->second;
    // Non-zero events mean that a turn is already waiting, so new ones are merged into it.
    if (watched.events == 0) _turns.Push(watched.connection->address, socket);
    watched.events |= events;
}

size_t Loop::Serve(int socket) {
    // A waiting turn implies an entry, since a single entry is erased only below, after its turn
    // has been popped.
    Watched& watched = _connections.at(socket);
    const uint32_t events = std::exchange(watched.events, 0);
    const std::shared_ptr<Connection> connection = watched.connection;  // it may hand its wire on meanwhile
    Wire& wire = *connection->wire;

    size_t read = 0;
    bool over = events & (EPOLLHUP | EPOLLERR);
    if (events & EPOLLIN && !wire.IsCut()) {
        char bytes[kBytesATurn];
        const ssize_t count = recv(socket, bytes, sizeof bytes, 0);
        if (count > 0) {
            // The hang-up is reported again in a later pass, and counts once a read brings no more
            // bytes.
            over = false;  // last words first
            read = static_cast<size_t>(count);
            connection->OnBytes({bytes, read});
        } else if (count == 0) {
            // The end of a stream stays readable, so without this the loop would wake for it again
            // and again.
            wire.Listen(false);
            connection->OnEnd();
        }
    }
    if (over) {
        wire.Cut();
        epoll_ctl(*_epoll, EPOLL_CTL_DEL, socket, nullptr);  // another thread may hold the wire a moment longer
        _connections.erase(socket);
    } else if (events & EPOLLOUT) {
        wire.OnWritable();
        if (wire.IsDrained()) connection->OnDrained();
    }
    return read;
}

void Loop::RunPosted() {
    std::unique_lock lock(_mutex);
    const auto posted = std::exchange(_posted, {});
    lock.unlock();
    // Runs without the lock, so that work may itself call Post; what it posts waits for another
    // pass.
    for (const auto& work : posted) work();
}

void Loop::PayFlushes() {
    // Until its flush is paid a wire stays claimed, and Queue asks nobody else for one, so a
    // forgotten entry would leave its bytes waiting.
    for (const auto& wire : owedFlushes) wire->Flush();
    owedFlushes.clear();
}

}  // namespace quenrel::server
