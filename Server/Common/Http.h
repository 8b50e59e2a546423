// A whole request and a whole answer, as the server's library takes and gives them.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace quenrel::server {

using UnixMillis = int64_t;  // the library has no clock: it is told the time

struct Request {
    std::string method;
    std::string target;         // path and query, as sent
    std::string authorization;  // the headers that we read; empty when they are missing
    std::string deviceToken;
    std::string body;
    std::string address;         // who asks: what limits are counted by
    std::string languages = "";  // Accept-Language, for the page that links lead to
    // Set from any thread once the asker has closed the connection, where that can be known.
    std::shared_ptr<const std::atomic<bool>> hungUp = nullptr;
};

struct Response {
    int status = 200;
    std::string contentType = "application/json";
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;  // any others
};

using Reply = std::function<void(Response)>;

}  // namespace quenrel::server
