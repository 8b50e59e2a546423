/*
 * Puts a time limit around requests, offers a network that refuses everything, and escapes parts
 * of addresses. Fetch is AnswerWithin around a single Send. AnswerWithin joins the caller's
 * cancelling and the time limit in one token, and afterwards tells the two apart by asking the
 * caller's token.
 */
#include "Engine/Network/Network.h"

#include <fmt/format.h>

#include <charconv>

namespace quenrel {

namespace {

class Nowhere : public INetwork {
public:
    Task<HttpAnswer> Send(HttpRequest, CancelToken) override {
        // Fails a frame later, as a real answer would also come in a later pass; Connect does
        // likewise.
        co_await NextFrame{};
        throw NetworkError(kWhy);
    }
    std::unique_ptr<ILine> Connect(std::string, Listener listener) override {
        Scheduler::PostNextFrame([listener] { listener({LineEvent::Kind::Refused, kWhy}); });
        return std::make_unique<Line>();
    }

private:
    static constexpr const char* kWhy = "There is no network";
    struct Line : ILine {
        void Send(std::string) override {}
    };
};

}  // namespace

Task<HttpAnswer> Fetch(INetwork* network, HttpRequest request, CancelToken ct) {
    // Capturing by reference works only because AnswerWithin calls this before it first waits;
    // `request` is gone once Fetch returns.
    return AnswerWithin(request.seconds, ct,
                        [&](CancelToken giveUp) { return network->Send(std::move(request), giveUp); });
}

Task<HttpAnswer> AnswerWithin(double seconds, CancelToken ct, std::function<Task<HttpAnswer>(CancelToken)> ask) {
    ct.ThrowIfCancelled();
    const CancelSource giveUp;
    const CancelRegistration whenCancelled = ct.OnCancel([giveUp] { giveUp.Cancel(); });
    giveUp.CancelAfter(seconds);
    const Task<HttpAnswer> asking = ask(giveUp.Token());
    asking.Then([asking] { asking.Fault(); });  // how it ends after it was given up is no news for the log
    try {
        // Waits for the token as well, because a network's task need not end after it was told to
        // give up.
        co_return co_await OrCancelled(asking, giveUp.Token());
    } catch (const Cancelled&) {
        // If the caller cancelled, this throws Cancelled again. Otherwise it was the time limit,
        // which becomes a NetworkError.
        ct.ThrowIfCancelled();
        throw NetworkError(fmt::format("No answer within {:.0f} s", seconds));
    }
}

std::unique_ptr<INetwork> NoNetwork() { return std::make_unique<Nowhere>(); }

// Works on bytes, not characters: "é" in UTF-8 becomes "%C3%A9".
std::string EscapeUrlPart(std::string_view text) {
    constexpr std::string_view kKept = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
    std::string escaped;
    for (const char c : text) {
        if (kKept.find(c) != std::string_view::npos) {
            escaped += c;
        } else {
            // Where char is signed, a byte above 127 would be formatted as a negative number
            // without the cast.
            escaped += fmt::format("%{:02X}", static_cast<unsigned char>(c));
        }
    }
    return escaped;
}

std::string UnescapeUrlPart(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        const char* digits = text.data() + i + 1;
        // The length is tested before the digits are read. Both must be hexadecimal: in "%4g"
        // parsing stops after one digit, so the '%' stays as text.
        const bool isEscape =
            text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
        plain += isEscape ? static_cast<char>(byte) : text[i];
        // Skips the two digits, so a decoded '%' is not decoded again: "%2541" gives "%41".
        if (isEscape) i += 2;
    }
    return plain;
}

}  // namespace quenrel
