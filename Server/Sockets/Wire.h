// One socket and what waits to be sent on it. Any thread may write: the thread that has read a call sends it to its
// receivers itself, which costs less than half of waking theirs. Nothing here ever waits for the other end.
#pragma once

#include <atomic>
#include <mutex>
#include <string>
#include <string_view>

#include "Server/Sockets/Descriptor.h"

namespace quenrel::server {

// What waits on all wires together.
struct Backlog {
    const size_t mostForOne, mostForAll;
    std::atomic<size_t> bytes = 0;
    std::atomic<size_t> wires = 0;  // on which something waits
};

class Wire {
public:
    Wire(Descriptor socket, int epoll, Backlog& backlog);  // enters the socket there, under its own number
    ~Wire();

    int Socket() const { return *_socket; }

    // Quick, and in the order of the calls. Whoever is told true owes one Flush, once it holds no lock.
    [[nodiscard]] bool Queue(std::string_view head, std::string_view body = {});
    void Flush();
    void Send(std::string_view head, std::string_view body = {});  // both
    bool IsDrained() const;

    // Takes nothing more, and tells the other end so once all is sent.
    void Finish();
    // Ends it at once and forgets what waits; the loop sees a hang-up.
    void Cut();
    bool IsCut() const;

    // For the loop that watches it.
    void Listen(bool listening);
    void OnWritable();
    void CutIfHoarding();

private:
    enum class Flow { Drained, Claimed, Stuck };  // while it is claimed, `_sending` belongs to the one who flushes

    // These want the lock held.
    bool IsHoarding() const;
    void CutLocked();
    void Discard();
    void SetFlow(Flow flow);
    void TellEpoll(int operation);

    const Descriptor _socket;
    const int _epoll;
    Backlog& _backlog;

    mutable std::mutex _mutex;
    std::string _sending, _waiting;
    size_t _sent = 0;    // of _sending
    size_t _unsent = 0;  // of both
    Flow _flow = Flow::Drained;
    bool _listening = true, _finished = false, _cut = false;
};

}  // namespace quenrel::server
