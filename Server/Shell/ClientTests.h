// The other end of a connection, for the shell's tests. It can say any bytes, and waits as long as a busy machine
// takes.
#pragma once

#include <arpa/inet.h>
#include <fmt/format.h>
#include <netinet/tcp.h>

#include <string>

#include "Server/Sockets/Descriptor.h"

namespace quenrel::server {

// Only the head: a test writes the chunks itself.
inline const std::string kChunked = "POST /c HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n";

// Each extra header must bring its own line end, as the last one here closes the head.
inline std::string Get(std::string_view target, std::string_view headers = "") {
    return fmt::format("GET {} HTTP/1.1\r\nHost: x\r\n{}\r\n", target, headers);
}

inline std::string Post(std::string_view target, std::string_view body, std::string_view headers = "") {
    return fmt::format("POST {} HTTP/1.1\r\n{}Content-Length: {}\r\n\r\n{}", target, headers, body.size(), body);
}

inline std::string Upgrade(std::string_view target = "/v1/rooms/eu?version=mp-v1", std::string_view headers = "") {
    return Get(target,
               "Connection: keep-alive, Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\n"
               "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n" +
                   std::string(headers));
}

// A frame as a client sends it; by its first byte a whole text.
inline std::string Masked(std::string_view payload, int first = 0x81) {
    // Up to 125 the size fits the second byte, whose high bit says the payload is masked. From 126
    // on that byte holds 126 and two more follow, high one first: 300 gives 1, 44. The payload
    // must stay below 65536 bytes.
    const size_t size = payload.size();
    std::string frame{char(first), char(0x80 | std::min<size_t>(size, 126))};
    if (size >= 126) frame += {char(size >> 8), char(size)};
    frame += "mask";
    frame += payload;
    // Taken after the last append, which may move the string's memory.
    char* bytes = frame.data() + frame.size() - size;
    for (size_t i = 0; i < size; ++i) bytes[i] ^= "mask"[i % 4];
    return frame;
}

class Client {
public:
    // Every address from 127.0.0.1 on is this machine, and counts as another one.
    explicit Client(uint16_t port, uint32_t from = INADDR_LOOPBACK)
        : _socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        // Seconds; a silent server then fails the test in Fill instead of hanging it.
        const timeval patience{.tv_sec = 60};
        const int on = 1, littleRoom = 128 * 1024;  // so that what isn't read soon waits in the server
        setsockopt(*_socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        setsockopt(*_socket, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
        // Set before connect, because TCP settles its window scale in the handshake.
        setsockopt(*_socket, SOL_SOCKET, SO_RCVBUF, &littleRoom, sizeof littleRoom);
        setsockopt(*_socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        // Binding chooses the address the server sees; port 0 lets the system pick a free one.
        const sockaddr_in own{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(from)}},
            to{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        if (bind(*_socket, reinterpret_cast<const sockaddr*>(&own), sizeof own) != 0 ||
            connect(*_socket, reinterpret_cast<const sockaddr*>(&to), sizeof to) != 0)
            throw std::runtime_error("Nothing listens");
    }

    // MSG_NOSIGNAL keeps a write to a closed connection from killing the tests with SIGPIPE. The
    // result is ignored, so a test learns of the end when it next reads.
    void Write(std::string_view bytes) { send(*_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    // Closes only the sending half, so the server sees the end of input and can still be heard.
    void SayNoMore() { shutdown(*_socket, SHUT_WR); }
    void Close() { _socket = Descriptor(); }

    // "200 <body>", or "ended".
    std::string Answer() {
        // Asking for one byte more than there is waits for whatever comes next.
        while (_input.find("\r\n\r\n") == _input.npos) {
            if (!Fill(_input.size() + 1)) return "ended";
        }
        head = Take(_input.find("\r\n\r\n") + 4);
        // Without this field, spelled just so, the body counts as empty, as after an upgrade to a
        // websocket.
        const size_t field = head.find("Content-Length: ");
        const size_t size = field == head.npos ? 0 : std::stoul(head.substr(field + 16));
        // In "HTTP/1.1 200 OK" the four characters from the ninth on are "200 ", space included.
        return Fill(size) ? head.substr(9, 4) + Take(size) : "ended";
    }
    std::string Ask(std::string_view request) {
        Write(request);
        return Answer();
    }

    // A text, "ping", "pong <payload>", "close <code> <reason>", or "ended".
    std::string Hear() {
        if (!Fill(2)) return "ended";
        const std::string start = Take(2);
        // The server's frames are unmasked, so the second byte is the size itself, or 126 or 127
        // when 2 or 8 bytes of size follow.
        const size_t more = start[1] == 127 ? 8 : start[1] == 126 ? 2 : 0;
        if (!Fill(more)) return "ended";
        const size_t size = more ? TakeNumber(more) : size_t(start[1]);
        if (!Fill(size)) return "ended";
        const int opcode = start[0] & 15;
        if (opcode != 8) return (opcode == 9 ? "ping" : opcode == 10 ? "pong " : "") + Take(size);
        // A close starts with its code in two bytes, so 3, 232 reads as 1000, and the reason is
        // the rest.
        const size_t code = TakeNumber(2);
        return fmt::format("close {} {}", code, Take(size - 2));
    }
    std::string Say(std::string_view text) {
        Write(Masked(text));
        return Hear();
    }

    // All until the server ends the connection.
    std::string Rest() {
        while (Fill(_input.size() + 1)) continue;
        return Take(_input.size());
    }

    std::string head;  // of the last answer
    int Socket() const { return *_socket; }

private:
    // Reads until _input holds at least this many bytes; what came beyond them stays for the next
    // call. False means the connection ended or broke first, and the bytes that did come are kept,
    // which is how Rest gets them.
    bool Fill(size_t size) {
        while (_input.size() < size) {
            char bytes[16 * 1024];
            const ssize_t count = recv(*_socket, bytes, sizeof bytes, 0);
            // EAGAIN on this blocking socket means the receive timeout ran out.
            if (count < 0 && errno == EAGAIN) throw std::runtime_error("The server neither answers nor closes");
            if (count <= 0) return false;
            _input.append(bytes, size_t(count));
        }
        return true;
    }
    std::string Take(size_t size) {
        std::string taken = _input.substr(0, size);
        _input.erase(0, size);
        return taken;
    }
    size_t TakeNumber(size_t bytes) {
        size_t number = 0;
        // High byte first, so 1, 44 gives 300. Without the cast, bytes from 128 on could count as
        // negative and spoil the higher bits.
        for (const char byte : Take(bytes)) number = number << 8 | uint8_t(byte);
        return number;
    }

    Descriptor _socket;
    std::string _input;
};

}  // namespace quenrel::server
