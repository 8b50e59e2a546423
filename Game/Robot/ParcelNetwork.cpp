/*
 * Turns requests and lines into parcels that wait in _sent until TakeSent collects them, and hands
 * what Deliver brings back to whoever waits for that id. Both kinds draw ids from one counter, so
 * an id belongs either to a request or to a line.
 */
#include "Game/Robot/ParcelNetwork.h"

namespace quenrel {

class ParcelNetwork::Line : public ILine {
public:
    Line(ParcelNetwork* network, int id) : _network(network), _id(id) {}
    // Forgetting the listener first means that parcels still under way for this id find nobody.
    // Events already posted hold their own copy and still arrive.
    ~Line() override {
        if (!_network) return;
        _network->_lines.erase(_id);
        _network->_sent.push_back({.kind = Parcel::Kind::HangUp, .id = _id});
    }
    void Send(std::string frame) override {
        if (_network) _network->_sent.push_back({.kind = Parcel::Kind::Frame, .id = _id, .text = std::move(frame)});
    }

private:
    Ref<ParcelNetwork> _network;
    int _id;
};

Task<HttpAnswer> ParcelNetwork::Send(HttpRequest request, CancelToken) {
    const int id = ++_lastId;
    _sent.push_back({.kind = Parcel::Kind::Request,
                     .id = id,
                     .text = std::move(request.body),
                     .method = request.method,
                     .url = request.url,
                     .headers = request.headers});
    // The lookup creates the source that Deliver completes.
    HttpAnswer answer = co_await _requests[id].GetTask();
    if (answer.body.size() > request.largestAnswer) throw NetworkError("The answer is too large");
    co_return answer;
}

std::unique_ptr<ILine> ParcelNetwork::Connect(std::string url, Listener listener) {
    const int id = ++_lastId;
    _lines[id] = std::move(listener);
    _sent.push_back({.kind = Parcel::Kind::Connect, .id = id, .url = std::move(url)});
    return std::make_unique<Line>(this, id);
}

void ParcelNetwork::Deliver(Parcels parcels) {
    for (Parcel& parcel : parcels) {
        if (const auto line = _lines.find(parcel.id); line != _lines.end()) {
            // Posted with copies, because a listener may destroy its Line, which erases the entry
            // from _lines during this loop.
            Scheduler::Post([listener = line->second, event = LineEvent{parcel.event, parcel.text, parcel.code}] {
                listener(event);
            });
        } else if (const auto request = _requests.extract(parcel.id)) {
            // The request has already left the map, so a second parcel with its id is ignored.
            // Anything but an Answer fails it, with the text as the reason.
            if (parcel.kind == Parcel::Kind::Answer) {
                request.mapped().TrySetResult(HttpAnswer{parcel.code, std::move(parcel.text)});
            } else {
                request.mapped().TrySetFault(std::make_exception_ptr(NetworkError(parcel.text)));
            }
        }
    }
}

}  // namespace quenrel
