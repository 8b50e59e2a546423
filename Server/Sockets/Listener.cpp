/*
 * Opens a listening TCP socket and hands out those who arrive, at most one for each call of
 * Accept. The constructor takes the first address that the host resolves to, and throws when it
 * can't resolve, bind or listen. Accept waits a bounded time and gives the new socket together
 * with its peer's address, which CountedAddress has brought to the form that limits count.
 */
#include "Server/Sockets/Listener.h"

#include <arpa/inet.h>
#include <fmt/format.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>

#include <cstring>

namespace quenrel::server {

std::optional<std::string> CountedAddress(const std::string& ip) {
    in6_addr bytes{};
    char text[INET6_ADDRSTRLEN];
    if (inet_pton(AF_INET, ip.c_str(), &bytes) == 1) return ip;
    if (inet_pton(AF_INET6, ip.c_str(), &bytes) != 1) return std::nullopt;
    // Has to come before the clearing below: the IPv4 address sits in bytes 12 to 15, so otherwise
    // all mapped clients would count as one.
    if (IN6_IS_ADDR_V4MAPPED(&bytes)) return inet_ntop(AF_INET, bytes.s6_addr + 12, text, sizeof text);
    // Clears bytes 8 to 15, so that all addresses of one /64 give the same text.
    std::fill_n(bytes.s6_addr + 8, 8, 0);
    return inet_ntop(AF_INET6, &bytes, text, sizeof text);
}

Listener::Listener(const std::string& host, uint16_t port) {
    const auto failure = [&](const char* why) {
        return std::runtime_error(fmt::format("Can't listen on port {} of {}: {}", port, host, why));
    };
    const addrinfo wanted{.ai_flags = AI_NUMERICSERV, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (const int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found))
        throw failure(gai_strerror(error));
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> owner(found, freeaddrinfo);

    _socket = Descriptor(socket(found->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    const int on = 1;
    setsockopt(*_socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);  // a restart doesn't wait for old connections
    setsockopt(*_socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);  // every connection inherits it
    if (bind(*_socket, found->ai_addr, found->ai_addrlen) != 0 || listen(*_socket, SOMAXCONN) != 0)
        throw failure(std::strerror(errno));
}

uint16_t Listener::Port() const {
    sockaddr_in6 own{};  // both families keep the port in the same place
    socklen_t size = sizeof own;
    getsockname(*_socket, reinterpret_cast<sockaddr*>(&own), &size);
    return ntohs(own.sin6_port);
}

std::optional<Listener::Arrival> Listener::Accept(int waitMilliseconds) {
    pollfd waiting{.fd = *_socket, .events = POLLIN};
    if (poll(&waiting, 1, waitMilliseconds) <= 0) return std::nullopt;

    sockaddr_storage storage{};
    auto* peer = reinterpret_cast<sockaddr*>(&storage);
    socklen_t size = sizeof storage;
    // The new socket doesn't inherit these flags from the listening one on Linux, so they are
    // asked for again.
    Descriptor socket(accept4(*_socket, peer, &size, SOCK_NONBLOCK | SOCK_CLOEXEC));
    if (!socket.IsOpen()) {
        // Out of descriptors, the pending connection keeps the listening socket readable, and a
        // caller in a loop would spin. This poll watches nothing and just sleeps.
        if (errno == EMFILE || errno == ENFILE) poll(nullptr, 0, waitMilliseconds);  // it stays in the queue
        return std::nullopt;
    }
    char text[NI_MAXHOST] = "";
    getnameinfo(peer, size, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
    const std::string ip(text, std::strcspn(text, "%"));  // without the name of a link
    return Arrival{std::move(socket), CountedAddress(ip).value_or(ip)};
}

}  // namespace quenrel::server
