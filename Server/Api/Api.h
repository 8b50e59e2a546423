// All that the server does by HTTP: accounts, functions, push, events, objects and the page that links lead to.
// It waits for disk and database, and is used from one thread at a time.
#pragma once

#include <filesystem>
#include <memory>

#include "Server/Common/Http.h"

namespace quenrel::server {

struct Region {
    std::string code;
    std::string url;  // empty for one that is served here
};

struct ApiOptions {
    std::filesystem::path data;
    std::filesystem::path shippedObjects;  // served as if they lay in data/objects
    std::string database;                  // a PostgreSQL URL; empty for a file in `data`
    std::vector<Region> regions = {{"eu", ""}};
    bool limits = true;
    uint64_t freeDisk = 512 << 20;  // with less left, uploads and events are refused, and all else goes on
};

class Api {
public:
    // Throws std::runtime_error with one clear line when the folder or the database can't be used.
    explicit Api(ApiOptions options);
    ~Api();

    // Replies exactly once and never throws: inside this call, or for a device that waits for a push inside a later
    // Handle or Tick. What is still waiting when the Api ends gets no reply.
    void Handle(const Request& request, UnixMillis now, Reply reply);
    // Some ten times a second: ends waits, fetches other servers' pushes, clears out what has expired.
    void Tick(UnixMillis now);

    // The account with this friend code and all that it uploaded. Says how many uploads that were, or throws when
    // there is none. Other servers may be running on the same data.
    int DeletePlayer(const std::string& code);

private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};

}  // namespace quenrel::server
