#pragma once

#include <string>

#include "Engine/Network/Network.h"

namespace quenrel {

// The server that this game plays on, wherever it is. A request's `url` is a path there: "/v1/events".
//
//   const HttpAnswer answer = co_await _server->SendAsPlayerAsync({.method = "POST", .url = path, .body = json}, ct);
//
// Requests give the answer whatever its status, and throw NetworkError when none comes in their time.
class IGameServer {
public:
    virtual ~IGameServer() = default;

    // Where others reach it, such as "https://example.org", without a last slash. Empty for the game's own server,
    // which nobody else can reach.
    virtual std::string PublicAddress() const = 0;

    virtual Task<HttpAnswer> SendAsync(HttpRequest request, CancelToken ct) = 0;
    // With the player's token; signs in first when nobody is.
    virtual Task<HttpAnswer> SendAsPlayerAsync(HttpRequest request, CancelToken ct) = 0;
    // What to open a Channel to for a region's URL, which is a path when the region is served here.
    virtual Task<std::string> ChannelUrlAsync(std::string url, CancelToken ct) = 0;
};

}  // namespace quenrel
