/*
 * Passes requests and lines on to an inner network, and holds back or breaks them as the switch
 * says, which may change between any two frames. For a line, the caller's Line and the coroutine
 * Carry share a Wire: Line only queues frames and marks the hang-up, while Carry alone touches the
 * inner line, moves both queues once a frame and reports to the listener.
 */
#include "Game/Robot/SwitchedNetwork.h"

#include "Engine/Base/Time.h"
#include "Server/Rooms/Rooms.h"

namespace quenrel {

namespace {

constexpr const char* kIsOff = "The network is off";

}  // namespace

// What waits at the switch.
struct SwitchedNetwork::Wire {
    std::vector<std::string> outgoing;
    std::vector<LineEvent> incoming;
    bool isHungUp = false;
};

class SwitchedNetwork::Line : public ILine {
public:
    explicit Line(std::shared_ptr<Wire> wire) : _wire(std::move(wire)) {}
    ~Line() override { _wire->isHungUp = true; }
    void Send(std::string frame) override { _wire->outgoing.push_back(std::move(frame)); }

private:
    std::shared_ptr<Wire> _wire;
};

Task<HttpAnswer> SwitchedNetwork::Send(HttpRequest request, CancelToken giveUp) {
    if (state != NetworkState::On) co_await PassWhen([] { return true; }, giveUp);
    const Task<HttpAnswer> answer = _inner->Send(std::move(request), giveUp);
    answer.Then([answer] { answer.Fault(); });  // it may be cut off
    // Even a finished answer waits here while the network is silent, and is lost if it goes off
    // first.
    co_await PassWhen([answer] { return answer.IsDone(); }, giveUp);
    co_return co_await answer;
}

Task<> SwitchedNetwork::PassWhen(std::function<bool()> isReady, CancelToken giveUp) {
    do {
        co_await NextFrame{};
        giveUp.ThrowIfCancelled();
        if (IsOff()) throw NetworkError(kIsOff);
    } while (state == NetworkState::Silent || !isReady());
}

std::unique_ptr<ILine> SwitchedNetwork::Connect(std::string url, Listener listener) {
    const auto wire = std::make_shared<Wire>();
    RunSafe(Carry(wire, std::move(url), std::move(listener)), "Carrying a line's frames");
    return std::make_unique<Line>(wire);
}

Task<> SwitchedNetwork::Carry(std::shared_ptr<Wire> wire, std::string url, Listener listener) {
    std::unique_ptr<ILine> line;
    bool hasOpened = false;
    // The count is kept from the start, so a later StrandLines silences this line for good, while
    // one connected after it begins with the new count.
    const auto isSilent = [this, before = _strandings] {
        return state == NetworkState::Silent || _strandings != before;
    };
    for (double movedAt = Time::RealNow();;) {
        co_await NextFrame{};
        if (IsOff()) break;
        if (isSilent()) {
            if (Time::RealNow() - movedAt < server::kGoneAfterSilence / 1000.0) continue;
            line.reset();
            while (isSilent() && !wire->isHungUp) co_await NextFrame{};
            break;
        }
        movedAt = Time::RealNow();
        if (!line) line = _inner->Connect(url, [wire](LineEvent event) { wire->incoming.push_back(std::move(event)); });
        for (LineEvent& event : std::exchange(wire->incoming, {})) {
            hasOpened |= event.kind == LineEvent::Kind::Opened;
            listener(std::move(event));
        }
        for (std::string& frame : std::exchange(wire->outgoing, {})) line->Send(std::move(frame));
        // Checked after sending, so that frames queued before the hang-up still go out.
        if (wire->isHungUp) co_return;
    }
    // When the network is lost, the listener hears at once, but the inner line stays open through
    // the delay, so that the server misses it only later.
    const bool isMissedLater = state == NetworkState::Lost && line;
    listener({hasOpened ? LineEvent::Kind::Broken : LineEvent::Kind::Refused, kIsOff});
    if (isMissedLater) co_await Delay(server::kGoneAfterSilence / 1000.0);
}

}  // namespace quenrel
