// The caller and one other player, while no server can change what is between them or add to their friends.
#pragma once

#include "Server/Friends/Functions.h"

namespace quenrel::server {

struct Link {
    enum Kind : int64_t { Friend, Incoming, Outgoing, Blocked };  // stored as numbers
};

class Pair {
public:
    // Does the work in one transaction. Throws `nobody` when there is no player with this uid.
    static void With(const Call& call, const std::string& otherUid, const Refusal& nobody,
                     const std::function<void(const Pair&)>& work);

    void Set(Link::Kind toMe, Link::Kind toOther) const;
    // Ends friendship, requests and invitations. Blocks stay.
    void Part() const;
    int64_t Count(PlayerId player, Link::Kind kind) const;

    const Call& call;
    PlayerId me, other;
    std::optional<int64_t> mine, theirs;  // what the other is to me, and I to the other
};

}  // namespace quenrel::server
