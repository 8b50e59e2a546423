#include "Server/Sockets/Wire.h"

#include <sys/epoll.h>
#include <sys/socket.h>

namespace quenrel::server {

Wire::Wire(Descriptor socket, int epoll, Backlog& backlog)
    : _socket(std::move(socket)), _epoll(epoll), _backlog(backlog) {
    TellEpoll(EPOLL_CTL_ADD);
}

Wire::~Wire() { Discard(); }

bool Wire::Queue(std::string_view head, std::string_view body) {
    const std::lock_guard lock(_mutex);
    if (_finished) return false;
    const size_t size = head.size() + body.size();
    if (_waiting.empty()) _waiting.reserve(size);
    _waiting.append(head).append(body);
    _unsent += size;
    _backlog.bytes += size;
    if (IsHoarding()) CutLocked();
    if (_cut || _flow != Flow::Drained) return false;
    SetFlow(Flow::Claimed);
    return true;
}

void Wire::Flush() {
    std::unique_lock lock(_mutex);
    while (_unsent > 0 && !_cut) {
        if (_sent == _sending.size()) {
            _sending = std::exchange(_waiting, {});
            _sent = 0;
        }
        lock.unlock();  // or whoever queues would wait for the kernel
        const ssize_t count = send(*_socket, _sending.data() + _sent, _sending.size() - _sent, MSG_NOSIGNAL);
        const bool full = count < 0 && errno == EAGAIN;
        lock.lock();
        if (full && !_cut) return SetFlow(Flow::Stuck);
        if (count < 0) {
            _finished = true;  // not cut: what the other end said before it went is still to be read
            break;
        }
        _sent += static_cast<size_t>(count);
        _unsent -= static_cast<size_t>(count);
        _backlog.bytes -= static_cast<size_t>(count);
    }
    Discard();
    if (_finished) shutdown(*_socket, SHUT_WR);
}

void Wire::Send(std::string_view head, std::string_view body) {
    if (Queue(head, body)) Flush();
}

bool Wire::IsDrained() const {
    const std::lock_guard lock(_mutex);
    return _flow == Flow::Drained;
}

void Wire::Finish() {
    const std::lock_guard lock(_mutex);
    _finished = true;
    if (_flow == Flow::Drained) shutdown(*_socket, SHUT_WR);
}

void Wire::Cut() {
    const std::lock_guard lock(_mutex);
    CutLocked();
}

bool Wire::IsCut() const {
    const std::lock_guard lock(_mutex);
    return _cut;
}

void Wire::Listen(bool listening) {
    const std::lock_guard lock(_mutex);
    if (std::exchange(_listening, listening) != listening) TellEpoll(EPOLL_CTL_MOD);
}

void Wire::OnWritable() {
    std::unique_lock lock(_mutex);
    if (_flow != Flow::Stuck) return;
    SetFlow(Flow::Claimed);
    lock.unlock();
    Flush();
}

void Wire::CutIfHoarding() {
    const std::lock_guard lock(_mutex);
    if (IsHoarding()) CutLocked();
}

// When too much waits on all together, those go who hold more than their share, not who happens to be next.
bool Wire::IsHoarding() const {
    return _unsent > _backlog.mostForOne ||
           (_backlog.bytes > _backlog.mostForAll && _unsent * _backlog.wires >= _backlog.mostForAll);
}

void Wire::CutLocked() {
    if (_unsent > 0) {
        const linger none{.l_onoff = 1, .l_linger = 0};  // the kernel is not to keep its part either
        setsockopt(*_socket, SOL_SOCKET, SO_LINGER, &none, sizeof none);
    }
    _cut = _finished = true;
    shutdown(*_socket, SHUT_RDWR);
    if (_flow != Flow::Claimed) return Discard();
    // Its flush may be a whole pass away, and in one pass many can be cut.
    _unsent -= _waiting.size();
    _backlog.bytes -= _waiting.size();
    std::string().swap(_waiting);
}

void Wire::Discard() {
    _backlog.bytes -= std::exchange(_unsent, 0);
    std::string().swap(_sending);  // an idle connection holds no buffer
    std::string().swap(_waiting);
    _sent = 0;
    SetFlow(Flow::Drained);
}

void Wire::SetFlow(Flow flow) {
    const Flow before = std::exchange(_flow, flow);
    if (before == flow) return;
    if (before == Flow::Drained) ++_backlog.wires;
    if (flow == Flow::Drained) --_backlog.wires;
    if (before == Flow::Stuck || flow == Flow::Stuck) TellEpoll(EPOLL_CTL_MOD);
}

void Wire::TellEpoll(int operation) {
    epoll_event wanted{.events = (_listening ? EPOLLIN : 0u) | (_flow == Flow::Stuck ? EPOLLOUT : 0u),
                       .data = {.fd = *_socket}};
    epoll_ctl(_epoll, operation, *_socket, &wanted);
}

}  // namespace quenrel::server
