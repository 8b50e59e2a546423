#include "Server/Shell/HttpText.h"

#include <fmt/format.h>

// One of the parser's assertions is wrong: a last chunk that arrives byte by byte would end the server.
#define BOOST_DISABLE_ASSERTS
#include <boost/beast/http/basic_parser.hpp>
#include <boost/beast/http/status.hpp>

#include "Engine/Base/Text.h"
#include "Server/Common/BodySize.h"

namespace quenrel::server {

namespace beast = boost::beast;
namespace http = beast::http;

namespace {
constexpr size_t kMostHeaderBytes = 8 * 1024;
}

class RequestReader::Parser final : public http::basic_parser<true> {
public:
    explicit Parser(Arrived& arrived) : _arrived(arrived) { body_limit(std::numeric_limits<uint64_t>::max()); }

private:
    using Error = beast::error_code;
    using Text = beast::string_view;

    void on_request_impl(http::verb, Text method, Text target, int, Error&) override {
        _arrived.request.method = std::string(method);
        _arrived.request.target = std::string(target);
    }

    void on_field_impl(http::field field, Text name, Text value, Error& error) override {
        if (is_header_done()) return;  // fields behind the body have got past the proxy unseen
        if (field == http::field::authorization) {
            _arrived.request.authorization = std::string(value);
        } else if (field == http::field::accept_language) {
            _arrived.request.languages = std::string(value);
        } else if (field == http::field::expect) {
            _arrived.expectsContinue = beast::iequals(value, "100-continue");
        } else if (field == http::field::transfer_encoding) {
            // A proxy before us might see another end of such a request than we do.
            if (!beast::iequals(value, "chunked")) error = http::error::bad_transfer_encoding;
        } else if (field == http::field::upgrade) {
            _toWebSocket = beast::iequals(value, "websocket");
        } else if (field == http::field::sec_websocket_version) {
            _knownVersion = value == "13";
        } else if (field == http::field::sec_websocket_key) {
            _arrived.webSocketKey = std::string(value);
        } else if (field == http::field::host) {
            _arrived.host = std::string(value);
        } else if (field == http::field::origin) {
            _arrived.origin = std::string(value);
        } else if (beast::iequals(name, "X-Device-Token")) {
            _arrived.request.deviceToken = std::string(value);
        } else if (beast::iequals(name, "X-Forwarded-For")) {
            _arrived.forwardedFor = Trim(std::string(value.substr(value.rfind(',') + 1)));
        }
    }

    void on_header_impl(Error&) override {
        if (!upgrade() || !_toWebSocket || !_knownVersion) _arrived.webSocketKey.clear();
    }

    void on_chunk_header_impl(uint64_t, Text, Error&) override {}
    size_t on_chunk_body_impl(uint64_t, Text part, Error& error) override { return on_body_impl(part, error); }
    size_t on_body_impl(Text part, Error&) override {
        _arrived.request.body.append(part.data(), part.size());
        return part.size();
    }

    void on_response_impl(int, Text, int, Error&) override {}
    void on_body_init_impl(const boost::optional<uint64_t>&, Error&) override {}
    void on_finish_impl(Error&) override {}

    Arrived& _arrived;
    bool _toWebSocket = false, _knownVersion = false;
};

RequestReader::RequestReader() : _parser(std::make_unique<Parser>(arrived)) {}
RequestReader::~RequestReader() = default;

bool RequestReader::Read(std::string& input) {
    std::string_view rest = input;
    // The parser gets the headers in one piece: in several it would count them anew with each.
    if (!_parser->is_header_done() && rest.substr(0, kMostHeaderBytes).find("\r\n\r\n") == rest.npos) {
        if (rest.size() >= kMostHeaderBytes) throw Refusal{Refused::InvalidArgument, "the headers are too large"};
        return false;
    }
    beast::error_code error;
    while (!error && !rest.empty() && !_parser->is_done()) {
        rest.remove_prefix(_parser->put(boost::asio::const_buffer(rest.data(), rest.size()), error));
    }
    // What it leaves lying is the head of a chunk that has not ended.
    const bool waits = error == http::error::need_more && rest.size() < kMostHeaderBytes;
    if ((error && !waits) || !_parser->is_header_done()) throw Refusal{Refused::InvalidArgument, "this is not HTTP"};
    CheckBodySize(arrived.request,
                  std::max<uint64_t>(_parser->content_length().value_or(0), arrived.request.body.size()));

    input = std::string(rest);
    arrived.keepAlive = _parser->keep_alive();
    return _parser->is_done();
}

std::string AnswerHead(const Response& response, bool keepAlive) {
    std::string head =
        fmt::format("HTTP/1.1 {} {}\r\nContent-Type: {}\r\nContent-Length: {}\r\nConnection: {}\r\n", response.status,
                    std::string(http::obsolete_reason(http::int_to_status(response.status))), response.contentType,
                    response.body.size(), keepAlive ? "keep-alive" : "close");
    for (const auto& [name, value] : response.headers) head += fmt::format("{}: {}\r\n", name, value);
    return head + "\r\n";
}

}  // namespace quenrel::server
