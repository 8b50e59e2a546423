// WebSocket's bytes (RFC 6455), as far as a server of text frames needs them. Our own, so that any thread can put a
// frame on any wire, and so that an idle connection keeps no buffer.
#pragma once

#include <optional>

#include "Server/Rooms/Rooms.h"

namespace quenrel::server {

enum class Opcode : uint8_t { Continuation = 0, Text = 1, Binary = 2, Close = 8, Ping = 9, Pong = 10 };

// The whole 101 answer; none for a key that is no key.
std::optional<std::string> HandshakeAnswer(std::string_view key);
std::string FrameHead(Opcode opcode, size_t payloadSize);
std::string ClosePayload(CloseCode code, std::string_view reason);

class FrameReader {
public:
    struct Frame {
        Opcode opcode;  // never Continuation or Binary: fragments come joined
        std::string payload;
    };
    struct Fault {
        CloseCode code;
        const char* reason;
    };

    // Takes bytes off the front until a frame is whole, or there are no more. Throws Fault.
    std::optional<Frame> Read(std::string_view& bytes);

    int others = 0;  // frames so far that ended no text: controls and first fragments

private:
    bool ReadHead(std::string_view& bytes);

    std::string _head;   // of the frame that is arriving
    size_t _length = 0;  // of its payload
    size_t _read = 0;
    std::string _text, _control;  // a control frame may come between two fragments
    bool _withinText = false, _withinPayload = false;
};

}  // namespace quenrel::server
