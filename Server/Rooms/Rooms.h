// The rooms in which players meet: text frames in, text frames out, and nothing known of drawing.
// No socket, no clock and no database; used from one thread at a time.
#pragma once

#include <memory>
#include <string_view>

#include "Server/Common/Http.h"

namespace quenrel::server {

// Whoever carries the frames watches for silence: a ping after the first time, Disconnect after the second.
inline constexpr UnixMillis kPingAfterSilence = 5'000;
inline constexpr UnixMillis kGoneAfterSilence = 10'000;
inline constexpr size_t kMaxFrameBytes = 16 * 1024;  // from a player; ours may be larger

// WebSocket's own numbers.
enum class CloseCode : uint16_t {
    Normal = 1000,
    GoingAway = 1001,
    ProtocolError = 1002,
    NotText = 1003,
    BadFrame = 1007,
    Policy = 1008,
    TooBig = 1009,
};

// The way to one player. Both are called from inside the calls of Rooms, and must not call back into it.
class IRoomsPeer {
public:
    virtual void Send(std::string_view frame) = 0;
    // The last call: the player has left its room and the connection is forgotten. What was sent before should arrive.
    virtual void Close(CloseCode code, std::string_view reason) = 0;

protected:
    ~IRoomsPeer() = default;
};

struct RoomsOptions {
    std::vector<std::string> regions = {"eu"};  // those served here
    bool limits = true;
};

class Rooms {
public:
    using ConnectionId = uint64_t;  // never 0, never used twice

    struct Origin {
        std::string region;
        std::string version;  // rooms of different regions or versions never meet
        std::string address;  // what limits are counted by
    };
    struct Admission {
        ConnectionId id = 0;  // 0 when refused
        int status = 101;     // why, as HTTP says it: 404 no such region, 400 an overlong version, 429 too many
    };

    explicit Rooms(RoomsOptions options = {});
    ~Rooms();  // says nothing to those still connected

    // Sends `welcome` inside this call. The peer has to live until it is closed or disconnected.
    Admission Connect(const Origin& origin, IRoomsPeer& peer, UnixMillis now);
    // One whole text frame, unchecked. This and the next two ignore a connection that is gone.
    void Receive(ConnectionId id, std::string_view frame, UnixMillis now);
    // Frames that brought no text, such as pings. They count towards the same limit.
    void CountOthers(ConnectionId id, int frames, UnixMillis now);
    // The connection has ended: the peer hears nothing more, not even Close.
    void Disconnect(ConnectionId id, UnixMillis now);
    // Some ten times a second: tells lobbies of changes and clears out rooms that have stood empty.
    void Tick(UnixMillis now);

private:
    class Hall;
    std::unique_ptr<Hall> _hall;
};

}  // namespace quenrel::server
