// The devices that wait at this server for their next push.
#pragma once

#include <unordered_map>

#include "Server/Storage/Database.h"

namespace quenrel::server {

class Polls {
public:
    explicit Polls(IDatabase& database) : _database(database) {}

    // The answer, when a push is due already. Else it takes the reply, and uses it in a later Deliver or EndOverdue.
    std::optional<Response> Begin(const Request& request, UnixMillis now, Reply& reply);
    // To the devices that were announced, here or on another server. Throws nothing.
    void Deliver(UnixMillis now);
    void EndOverdue(UnixMillis now);

private:
    struct Poll {
        bool IsListening() const { return !hungUp || !*hungUp; }

        UnixMillis since;
        Reply reply;
        decltype(Request::hungUp) hungUp;
    };

    IDatabase& _database;
    // A device may have several, since it may ask anew before the last one has ended.
    std::unordered_multimap<std::string, Poll> _waiting;
};

}  // namespace quenrel::server
