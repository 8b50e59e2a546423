// What is spoken on one wire. It belongs to one loop, and is called on that loop's thread only.
#pragma once

#include <memory>
#include <optional>

#include "Server/Common/Http.h"
#include "Server/Sockets/Wire.h"

namespace quenrel::server {

class Connection {
public:
    Connection(std::shared_ptr<Wire> wire, std::string address) : wire(std::move(wire)), address(std::move(address)) {}
    virtual ~Connection() = default;

    const std::shared_ptr<Wire> wire;
    std::string address;  // whose turn it takes; a proxy's connection takes that of whom it speaks for

    virtual void OnBytes(std::string_view bytes) = 0;
    virtual void OnEnd() = 0;  // the other end will say no more
    virtual void OnDrained() {}
    virtual void OnStopping() = 0;
    void Watch(UnixMillis now);  // a few times a second

protected:
    virtual void CheckTime(UnixMillis now) = 0;

    // Closing a socket with unread bytes in it would tear our last words away from the other end. So we send them,
    // listen without answering, and wait a little for the other end to go first.
    void BeginClosing(UnixMillis now, UnixMillis timeToSend);
    bool IsClosing() const { return _cutAt.has_value(); }

private:
    std::optional<UnixMillis> _cutAt;
};

}  // namespace quenrel::server
