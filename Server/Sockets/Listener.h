// The one port, and the addresses of those who come to it.
#pragma once

#include <optional>
#include <string>

#include "Server/Sockets/Descriptor.h"

namespace quenrel::server {

// An IP address as limits count it: of IPv6 the first half, since whoever has one address has all of the second.
// None for any other text.
std::optional<std::string> CountedAddress(const std::string& ip);

class Listener {
public:
    struct Arrival {
        Descriptor socket;  // doesn't block
        std::string address;
    };

    // Port 0 picks a free one. Throws std::runtime_error with one clear line.
    Listener(const std::string& host, uint16_t port);

    uint16_t Port() const;
    std::optional<Arrival> Accept(int waitMilliseconds);

private:
    Descriptor _socket;
};

}  // namespace quenrel::server
