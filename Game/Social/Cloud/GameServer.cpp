#include "Game/Social/Cloud/GameServer.h"

namespace quenrel {

Task<HttpAnswer> GameServer::SendAsync(HttpRequest request, CancelToken ct) {
    return _connection->SendAsync(std::move(request), ct);
}

Task<HttpAnswer> GameServer::SendAsPlayerAsync(HttpRequest request, CancelToken ct) {
    return AnswerWithin(request.seconds, ct,
                        [&](CancelToken giveUp) { return SignAndSend(std::move(request), giveUp); });
}

// The server says when a token has expired, so no clock of ours has to agree with its own. What it refuses for that
// reason it has not done, and may be asked again.
Task<HttpAnswer> GameServer::SignAndSend(HttpRequest request, CancelToken giveUp) {
    const auto send = [&] {
        request.headers["Authorization"] = "Bearer " + _auth->IdToken();
        return _connection->SendAsync(request, giveUp);
    };
    if (!_auth->IdToken().empty()) {
        HttpAnswer answer = co_await send();
        if (answer.status != 401) co_return answer;
    }
    co_await _auth->EnsureSignedInAsync(giveUp);
    co_return co_await send();
}

Task<std::string> GameServer::ChannelUrlAsync(std::string url, CancelToken ct) {
    if (!url.starts_with('/')) co_return url;
    const std::string server = co_await OrCancelled(_address->FindAsync(), ct);
    co_return "ws" + server.substr(std::string_view("http").size()) + url;
}

}  // namespace quenrel
