/*
 * Lets a closing connection go in time: BeginClosing sets a deadline, which Watch brings forward
 * once all is sent, and then enforces.
 */
#include "Server/Sockets/Connection.h"

#include "Server/Common/RateLimit.h"

namespace quenrel::server {

namespace {
constexpr UnixMillis kTimeToLeave = 2 * kSecond;
}

void Connection::Watch(UnixMillis now) {
    wire->CutIfHoarding();
    if (!_cutAt) return CheckTime(now);
    // min lets repeated calls only bring the deadline nearer, never push it on.
    if (wire->IsDrained()) _cutAt = std::min(*_cutAt, now + kTimeToLeave);
    if (now >= *_cutAt) wire->Cut();
}

void Connection::BeginClosing(UnixMillis now, UnixMillis timeToSend) {
    if (!_cutAt) _cutAt = now + timeToSend + kTimeToLeave;
    wire->Finish();
}

}  // namespace quenrel::server
