// Text frames to a server and back, none lost and in order, for as long as the server gives signs of life.
//
//   _channel = std::make_unique<Channel>(*network, "wss://example.org/v1/rooms/eu?version=mp-v1");
//   _channel->Received.Subscribe(this, &RoomClient::OnFrame);
//   _channel->Send(R"({"type": "lobby"})");
//
// Its events come on the main thread and never inside a call of its own; a handler may destroy it. However many frames
// arrive at once, each frame of the game gets no more than it has time for. It breaks when too many wait for that.
#pragma once

#include <deque>
#include <vector>

#include "Engine/Base/Event.h"
#include "Engine/Network/Network.h"

namespace quenrel {

struct ChannelEnd {
    enum class Cause {
        Refused,  // it never opened; `code` is the HTTP status, if there was one
        Closed,   // by the server, with its `code`
        Broken,
        Silent,  // nothing was heard for 10 s on the game's clock
    };
    Cause cause;
    int code = 0;
    std::string reason;
};

// Destroying it closes it, after what was sent and without an event.
class Channel : public Object {
public:
    Channel(INetwork& network, std::string url);

    void Send(std::string frame);  // kept until it opens, dropped once it has ended

    Event<> Opened;
    Event<const std::string&> Received;
    Event<const ChannelEnd&> Ended;  // once, and last

private:
    void Hear(LineEvent event);
    void HandOver();
    void Take(const LineEvent& event);
    Task<> Watch();
    void End(const ChannelEnd& end);

    std::unique_ptr<ILine> _line;  // none once it has ended
    bool _isOpen = false;
    std::vector<std::string> _early;
    std::deque<LineEvent> _arrived;
    size_t _waiting = 0;     // bytes of those
    int64_t _frame = 0;      // in which it last handed over
    size_t _handedOver = 0;  // bytes, in that one
    double _heardAt;
};

}  // namespace quenrel
