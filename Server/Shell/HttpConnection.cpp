#include "Server/Shell/HttpConnection.h"

#include "Server/Common/BodySize.h"
#include "Server/Common/RateLimit.h"
#include "Server/Input/Target.h"
#include "Server/Shell/RoomConnection.h"
#include "Server/Sockets/Listener.h"

namespace quenrel::server {

namespace {

constexpr UnixMillis kTimeToAsk = 10 * kSecond, kTimeToUpload = kMinute, kTimeToTakeAnswer = kMinute;
constexpr UnixMillis kTimeToAnswer = 30 * kSecond;  // a device that waits for a push is answered after 25
constexpr UnixMillis kTimeIdle = 75 * kSecond;      // longer than proxies keep theirs
constexpr std::string_view kRoomsPath = "/v1/rooms/";

// Any page that somebody at home opens could otherwise play on the server there. The game itself names no origin.
bool IsForeign(const Arrived& arrived) {
    return !arrived.origin.empty() && arrived.origin != "http://" + arrived.host &&
           arrived.origin != "https://" + arrived.host;
}

}  // namespace

HttpConnection::HttpConnection(std::shared_ptr<Wire> wire, std::string address, Loop& loop, const HttpContext& context)
    : Connection(std::move(wire), address),
      _loop(loop),
      _context(context),
      _peer(std::move(address)),
      _unfinished(context.unfinished) {
    Begin(Step::Reading);  // who connects has something to ask
}

void HttpConnection::Begin(Step step) {
    _step = step;
    _since = _loop.Now();
    _reader.reset();
    _unfinished.GiveBack();
    if (step != Step::Reading) return;
    _reader.emplace();
    _headOnly = _continued = false;
}

void HttpConnection::OnBytes(std::string_view bytes) {
    if (IsClosing()) return;
    _input += bytes;
    if (_step == Step::Idle) Begin(Step::Reading);
    _step == Step::Reading ? Read() : wire->Listen(false);  // a request that comes early waits for its turn
}

void HttpConnection::OnEnd() {
    *_hungUp = true;
    // Some close their half as soon as they have asked. After the answer we listen again, and hear this once more.
    if (_step == Step::Idle || _step == Step::Reading) BeginClosing(_loop.Now(), 0);
}

void HttpConnection::OnStopping() {
    _stopping = true;
    if (_step != Step::Asking) BeginClosing(_loop.Now(), 0);
}

void HttpConnection::CheckTime(UnixMillis now) {
    const UnixMillis passed = now - _since;
    switch (_step) {
        case Step::Idle:
            if (passed >= kTimeIdle) BeginClosing(now, 0);
            break;
        case Step::Reading:
            if (passed >= (IsUpload(_reader->arrived.request) ? kTimeToUpload : kTimeToAsk)) wire->Cut();
            break;
        case Step::Asking:
            if (passed >= kTimeToAnswer) Refuse({Refused::Unavailable, "no answer in time"});
            break;
        case Step::Answering:
            if (passed >= kTimeToTakeAnswer) wire->Cut();
    }
}

void HttpConnection::Read() {
    try {
        const bool whole = _reader->Read(_input);
        Arrived& arrived = _reader->arrived;
        if (whole) return Dispatch(std::move(arrived));
        // Only what is unfinished counts, so that a crowd of slow ones doesn't keep out those who ask in one breath.
        if (!_unfinished.Resize(arrived.request.body.size() + _input.size(), AddressOf(arrived)))
            throw Refusal{Refused::Unavailable, "too much is arriving at once"};
        if (arrived.expectsContinue && !std::exchange(_continued, true)) wire->Send("HTTP/1.1 100 Continue\r\n\r\n");
    } catch (const Refusal& refusal) {
        Refuse(refusal);
    }
}

std::string HttpConnection::AddressOf(const Arrived& arrived) const {
    return _context.behindProxy ? CountedAddress(arrived.forwardedFor).value_or(_peer) : _peer;
}

void HttpConnection::Dispatch(Arrived arrived) {
    Request& request = arrived.request;
    request.address = address = AddressOf(arrived);
    request.hungUp = _hungUp;
    _keepAlive = arrived.keepAlive;
    _headOnly = request.method == "HEAD";
    Begin(Step::Asking);
    if (request.method == "GET" && request.target.starts_with(kRoomsPath)) return Upgrade(arrived);

    Reply reply = [&loop = _loop, self = weak_from_this()](Response response) {
        loop.Post([self, response = std::move(response)] {
            if (const auto connection = self.lock()) connection->Answer(response);
        });
    };
    if (!_context.api.Submit(std::move(request), std::move(reply)))
        throw Refusal{Refused::Unavailable, "too many requests wait"};
}

void HttpConnection::Upgrade(const Arrived& arrived) {
    const Target target(arrived.request.target);
    const Rooms::Origin origin{std::string(*target.PathAfter(kRoomsPath)), target.Parameter("version"),
                               arrived.request.address};
    if (!_context.rooms.Serves(origin.region)) throw Refusal{Refused::NotFound, "no such region here"};
    if (IsForeign(arrived)) throw Refusal{Refused::PermissionDenied, "rooms are not for other sites' pages"};
    const std::optional<std::string> handshake = HandshakeAnswer(arrived.webSocketKey);
    if (!handshake) throw Refusal{Refused::InvalidArgument, "rooms speak WebSocket"};

    const auto successor = std::make_shared<RoomConnection>(wire, address, _loop, _context.rooms);
    const Rooms::Admission admission = successor->Enter(origin, *handshake);
    if (admission.status == 429) throw Refusal{Refused::ResourceExhausted, "too many connections"};
    if (!admission.id) throw Refusal{Refused::InvalidArgument, "this is no version"};
    _loop.Adopt(successor);
    wire->Listen(true);
    successor->OnBytes(_input);
}

void HttpConnection::Refuse(const Refusal& refusal) {
    _keepAlive = false;
    Answer(refusal.ToResponse());
}

void HttpConnection::Answer(const Response& response) {
    if (IsClosing()) return;
    const bool stays = _keepAlive && !_stopping;
    wire->Send(AnswerHead(response, stays), _headOnly ? std::string_view() : response.body);
    Begin(Step::Answering);
    if (!stays) {
        wire->Listen(true);
        BeginClosing(_since, kTimeToTakeAnswer);
    } else if (wire->IsDrained()) {
        OnDrained();
    }
}

// The next request is read only now, so that at most one answer waits for a connection.
void HttpConnection::OnDrained() {
    if (_step != Step::Answering || IsClosing()) return;
    Begin(_input.empty() ? Step::Idle : Step::Reading);
    if (_step == Step::Reading) Read();
    if (_step != Step::Asking) wire->Listen(true);  // not before, or early requests would pile up
}

}  // namespace quenrel::server
