/*
 * Turns bytes into frames and makes the heads and handshake for what is sent, without touching a
 * socket. Read takes bytes off the caller's view: ReadHead collects and checks a head, then the
 * payload is gathered and unmasked. What is half read stays in the reader, so the bytes may be cut
 * anywhere and the next call carries on. Each connection therefore needs its own reader, fed in
 * order.
 */
#include "Server/Shell/WebSocket.h"

#include <glib.h>

namespace quenrel::server {

namespace {

constexpr uint8_t kFinal = 0x80, kReserved = 0x70, kOpcode = 0x0F;  // of the first byte
constexpr uint8_t kMasked = 0x80, kLength = 0x7F;                   // of the second
constexpr size_t kTwoMoreBytes = 126, kEightMoreBytes = 127, kMaskBytes = 4;

// The highest byte goes first: 300 in two bytes is 0x01 0x2C.
void AppendBigEndian(std::string& text, uint64_t number, int bytes) {
    while (bytes-- > 0) text += static_cast<char>(number >> 8 * bytes);
}

bool Fill(std::string& text, size_t size, std::string_view& bytes) {
    // The inner min keeps the difference from wrapping when text is already longer than size. That
    // happens when ReadHead resumes with 5 bytes and asks for 2 again.
    const size_t count = std::min(size - std::min(size, text.size()), bytes.size());
    text += bytes.substr(0, count);
    bytes.remove_prefix(count);
    return text.size() >= size;
}

bool IsControl(Opcode opcode) { return opcode >= Opcode::Close; }

}  // namespace

std::optional<std::string> HandshakeAnswer(std::string_view key) {
    // 16 bytes in Base64 make 24 characters; nothing but the length is checked.
    if (key.size() != 24) return std::nullopt;
    const std::string salted = std::string(key) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    guint8 digest[20];
    gsize size = sizeof digest;
    g_autoptr(GChecksum) checksum = g_checksum_new(G_CHECKSUM_SHA1);
    g_checksum_update(checksum, reinterpret_cast<const guchar*>(salted.data()), std::ssize(salted));
    g_checksum_get_digest(checksum, digest, &size);
    g_autofree gchar* accept = g_base64_encode(digest, size);
    return "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
           std::string(accept) + "\r\n\r\n";
}

std::string FrameHead(Opcode opcode, size_t payloadSize) {
    // 125 fits into the second byte itself. 300 puts 126 there and its size into two more bytes,
    // and 70,000 puts 127 there and uses eight.
    const int more = payloadSize < kTwoMoreBytes ? 0 : payloadSize <= 0xFFFF ? 2 : 8;
    std::string head{static_cast<char>(kFinal | static_cast<uint8_t>(opcode)),
                     static_cast<char>(more == 8 ? kEightMoreBytes : std::min(payloadSize, kTwoMoreBytes))};
    AppendBigEndian(head, payloadSize, more);
    return head;
}

std::string ClosePayload(CloseCode code, std::string_view reason) {
    std::string payload;
    AppendBigEndian(payload, static_cast<uint16_t>(code), 2);
    return payload.append(reason);
}

std::optional<FrameReader::Frame> FrameReader::Read(std::string_view& bytes) {
    while (_withinPayload || ReadHead(bytes)) {
        const auto opcode = static_cast<Opcode>(_head[0] & kOpcode);
        const bool final = _head[0] & kFinal;
        std::string& payload = IsControl(opcode) ? _control : _text;

        const size_t before = payload.size();
        // _text may still hold earlier fragments. With 5 bytes of those and 4 of 10 from this one,
        // before is 9 and the goal 9 + 10 - 4 = 15.
        _withinPayload = !Fill(payload, before + _length - _read, bytes);
        const char* mask = _head.data() + _head.size() - kMaskBytes;
        size_t read = _read;
        // The count goes on from the last call, so after 6 bytes the next one meets mask[2],
        // wherever the cut was.
        for (char& byte : std::span(payload).subspan(before)) byte ^= mask[read++ % kMaskBytes];
        _read = read;
        if (_withinPayload) break;

        _head.clear();
        others += IsControl(opcode) || !final;
        // _withinText is left alone, so a text in fragments goes on after the control frame.
        if (IsControl(opcode)) return Frame{opcode, std::exchange(_control, {})};
        _withinText = !final;
        if (final) return Frame{Opcode::Text, std::exchange(_text, {})};
    }
    return std::nullopt;
}

bool FrameReader::ReadHead(std::string_view& bytes) {
    if (!Fill(_head, 2, bytes)) return false;
    if (_head[0] & kReserved || !(_head[1] & kMasked)) throw Fault{CloseCode::ProtocolError, "A malformed frame"};
    _length = _head[1] & kLength;
    const size_t more = _length == kEightMoreBytes ? 8 : _length == kTwoMoreBytes ? 2 : 0;
    if (!Fill(_head, 2 + more + kMaskBytes, bytes)) return false;
    // 126 and 127 only announce a longer length, which is built afresh from the bytes that follow.
    if (more > 0) _length = 0;
    for (size_t i = 0; i < more; ++i) _length = _length << 8 | static_cast<uint8_t>(_head[2 + i]);

    const auto opcode = static_cast<Opcode>(_head[0] & kOpcode);
    if (opcode == Opcode::Binary) throw Fault{CloseCode::NotText, "Frames are text"};
    // Control frames must be final and short. A text begins with Text and goes on with
    // Continuation until its final fragment.
    if (IsControl(opcode) ? opcode > Opcode::Pong || more > 0 || !(_head[0] & kFinal)
                          : opcode != (_withinText ? Opcode::Continuation : Opcode::Text))
        throw Fault{CloseCode::ProtocolError, "A frame out of place"};
    // Earlier fragments passed this check too, so the subtraction can't wrap, and a huge length is
    // refused before its payload is gathered.
    if (!IsControl(opcode) && _length > kMaxFrameBytes - _text.size())
        throw Fault{CloseCode::TooBig, "The frame is too large"};
    _read = 0;
    return true;
}

}  // namespace quenrel::server
