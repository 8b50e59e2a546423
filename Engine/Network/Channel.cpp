/*
 * Queues what the line reports and hands it to the subscribers in order, within a budget for each
 * frame of the game. Hear puts events in, HandOver takes them out, and Take turns them into
 * Opened, Received or Ended. Watch runs beside this and ends the channel after too long a silence.
 * Whether _line exists tells all of them if the channel is still going.
 */
#include "Engine/Network/Channel.h"

#include "Engine/Base/Time.h"

namespace quenrel {

namespace {

constexpr double kLongestSilence = 10;
constexpr size_t kMostWaiting = 16 << 20;
// So at most 500 short frames are handed over in one frame of the game.
constexpr size_t kMostInFrame = 2'000'000, kShortest = 4'000;  // bytes; a short one costs as much time as this

// Counts the event itself too, so that even events without text fill up the limit.
size_t SizeOf(const LineEvent& event) { return sizeof event + event.text.size(); }

}  // namespace

Channel::Channel(INetwork& network, std::string url) : _heardAt(Time::RealNow()) {
    _line = network.Connect(std::move(url), [self = Ref<Channel>(this)](LineEvent event) {
        // An event may arrive after the channel or its line has gone, and is dropped then.
        if (self && self->_line) self->Hear(std::move(event));
    });
    // After Connect, because Watch stops at once when there is no line.
    RunSafe(Watch(), "Watching a channel");
}

void Channel::Send(std::string frame) {
    if (_isOpen) {
        _line->Send(std::move(frame));
    } else if (_line) {
        _early.push_back(std::move(frame));
    }
}

void Channel::Hear(LineEvent event) {
    _heardAt = Time::RealNow();
    _waiting += SizeOf(event);
    if (_waiting > kMostWaiting) return End({ChannelEnd::Cause::Broken, 0, "The server sends too much"});
    _arrived.push_back(std::move(event));
    // If others were waiting already, a hand-over is already put off to the next frame.
    if (_arrived.size() == 1) HandOver();
}

void Channel::HandOver() {
    // A handler may destroy the channel within Take; the loop sees it through this and touches no
    // member afterwards.
    const Ref<Channel> self(this);
    while (self && !_arrived.empty()) {
        if (std::exchange(_frame, Time::Frame()) != Time::Frame()) _handedOver = 0;
        // Tested before taking, so a single text larger than the whole budget still gets through.
        if (_handedOver >= kMostInFrame) {
            return Scheduler::PostNextFrame([self] {
                if (self) self->HandOver();
            });
        }
        // Out of the queue before Take, since End clears the queue while the event is in use.
        const LineEvent event = std::move(_arrived.front());
        _arrived.pop_front();
        _waiting -= SizeOf(event);
        _handedOver += std::max(event.text.size(), kShortest);
        Take(event);
    }
}

void Channel::Take(const LineEvent& event) {
    switch (event.kind) {
        case LineEvent::Kind::Opened:
            _isOpen = true;
            // Before Opened is raised, so that what its handlers send comes after the earlier
            // frames.
            for (std::string& frame : std::exchange(_early, {})) _line->Send(std::move(frame));
            return Opened.Raise();
        case LineEvent::Kind::Frame:
            return Received.Raise(event.text);
        case LineEvent::Kind::Alive:
            // Hear has already noted the time, which is all that this kind is for.
            return;
        case LineEvent::Kind::Refused:
            return End({ChannelEnd::Cause::Refused, event.code, event.text});
        case LineEvent::Kind::Closed:
            return End({ChannelEnd::Cause::Closed, event.code, event.text});
        case LineEvent::Kind::Broken:
            return End({ChannelEnd::Cause::Broken, event.code, event.text});
    }
}

Task<> Channel::Watch() {
    for (double left = kLongestSilence; _line && left > kTimeSlack;) {
        // Delay goes on only after what has arrived meanwhile: one long frame of ours is no silence of the server's.
        co_await Delay(left);
        // Sleeps just for what is left: if something was last heard at 7 s, waking at 10 s leaves
        // 7 + 10 - 10 = 7 s.
        left = _heardAt + kLongestSilence - Time::RealNow();
    }
    if (_line) End({ChannelEnd::Cause::Silent, 0, "The server is silent"});
}

void Channel::End(const ChannelEnd& end) {
    _isOpen = false;
    // The line goes before Ended is raised, so a Send from a handler is dropped and Watch finds
    // nothing to end. Raising comes last because a handler may destroy the channel.
    _line.reset();
    _arrived.clear();
    Ended.Raise(end);
}

}  // namespace quenrel
