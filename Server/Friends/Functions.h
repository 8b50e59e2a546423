// The functions that the game calls by name.
#pragma once

#include "Server/Accounts/Accounts.h"
#include "Server/Accounts/Limits.h"
#include "Server/Friends/Cards.h"

namespace quenrel::server {

struct Call {
    IDatabase& database;
    Cards& cards;
    Limits& limits;
    Player me;
    Payload data;
    UnixMillis now;

    UnixSeconds Seconds() const { return now / kSecond; }
    void Spend(RateLimit& limit) const { server::Spend(limit, me.uid, now); }
};

// The answer's JSON. Throws Refusal and DatabaseError.
std::string CallFunction(std::string_view name, const Call& call);

}  // namespace quenrel::server
