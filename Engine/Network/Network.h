// The network, cut at whole messages: a request with its answer, and a line of text frames (used through Channel.h).
// Main thread only. Whatever arrives is handed over in a later pass, in order.
//
//   const HttpAnswer answer = co_await Fetch(network, {.url = "https://example.org/v1/health"}, token);
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "Engine/Async/Cancel.h"

namespace quenrel {

struct HttpRequest {
    std::string method = "GET";
    std::string url;
    std::map<std::string, std::string> headers;
    std::string body;  // JSON
    double seconds = 10;
    size_t largestAnswer = 64 << 10;  // in bytes
};

struct HttpAnswer {
    int status = 0;
    std::string body;

    bool IsSuccess() const { return status >= 200 && status < 300; }
};

// No answer: nobody there, a wrong certificate, a broken connection, too late or too large.
struct NetworkError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct LineEvent {
    enum class Kind {
        Opened,
        Frame,
        Alive,    // at least every 5 s while the other side is there
        Refused,  // it never opened; `code` is the HTTP status, if there was one
        Closed,   // by the other side, with its `code`
        Broken,
    };
    Kind kind;
    std::string text = {};  // the frame, or why it ended
    int code = 0;
};

// Closes when it is destroyed, after what was sent.
class ILine {
public:
    virtual ~ILine() = default;
    virtual void Send(std::string frame) = 0;  // only once it is open
};

// Carries messages and has no clock: the time limits are those of Fetch and Channel.
class INetwork {
public:
    using Listener = std::function<void(LineEvent)>;

    virtual ~INetwork() = default;
    // Follows no redirection. After `giveUp` the task need not end.
    virtual Task<HttpAnswer> Send(HttpRequest request, CancelToken giveUp) = 0;
    // To a ws or wss address. What was already on its way may reach the listener after the line has gone.
    virtual std::unique_ptr<ILine> Connect(std::string url, Listener listener) = 0;
};

// The answer, whatever its status. Throws NetworkError, at the latest after the request's seconds on the game's clock.
Task<HttpAnswer> Fetch(INetwork* network, HttpRequest request, CancelToken ct = {});
// The same limit around all that it takes to get an answer. `ask` is called at once, with a token for giving up.
Task<HttpAnswer> AnswerWithin(double seconds, CancelToken ct, std::function<Task<HttpAnswer>(CancelToken)> ask);

// Real sockets, on a thread of their own that starts with the first use. Certificates are checked against the
// system's authorities, or against those in the file that SSL_CERT_FILE names.
std::unique_ptr<INetwork> OpenNetwork();
// Refuses everything.
std::unique_ptr<INetwork> NoNetwork();

// For one part of an address: all but letters, digits and "-_.~" becomes %XX.
std::string EscapeUrlPart(std::string_view text);
std::string UnescapeUrlPart(std::string_view text);  // a '+' stays, and so does a '%' without two digits

}  // namespace quenrel
