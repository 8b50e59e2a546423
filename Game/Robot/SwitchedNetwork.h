#pragma once

#include "Engine/Network/Network.h"

namespace quenrel {

enum class NetworkState {
    On,
    Off,     // all is refused, and what was under way breaks
    Lost,    // the same, but the server misses the lines only after 10 s, as when a cable is pulled out
    Silent,  // nothing moves until it is on again; after 10 s the server has dropped the lines
};

// Another network, with a switch in it.
class SwitchedNetwork : public INetwork, public Object {
public:
    explicit SwitchedNetwork(INetwork* inner) : _inner(inner) {}

    NetworkState state = NetworkState::On;
    // As when a laptop changes its Wi-Fi: lines that are open go silent, and new ones work.
    void StrandLines() { ++_strandings; }

    Task<HttpAnswer> Send(HttpRequest request, CancelToken giveUp) override;
    std::unique_ptr<ILine> Connect(std::string url, Listener listener) override;

private:
    struct Wire;
    class Line;

    bool IsOff() const { return state == NetworkState::Off || state == NetworkState::Lost; }
    Task<> PassWhen(std::function<bool()> isReady, CancelToken giveUp);
    Task<> Carry(std::shared_ptr<Wire> wire, std::string url, Listener listener);

    INetwork* _inner;
    int _strandings = 0;
};

}  // namespace quenrel
