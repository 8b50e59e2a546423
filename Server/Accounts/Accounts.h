// Players have no name and no password to sign in with: a refresh token that lasts, and id tokens for an hour each.
#pragma once

#include "Server/Accounts/Limits.h"
#include "Server/Input/Payload.h"
#include "Server/Storage/Schema.h"

namespace quenrel::server {

using UnixSeconds = int64_t;

struct Player {
    PlayerId id = 0;
    std::string uid;
    UnixSeconds seen = 0;
};

// These two give the answer's JSON.
std::string CreateAccount(IDatabase& database, UnixSeconds now);
std::string RenewIdToken(IDatabase& database, Limits& limits, const Payload& body, UnixMillis now);

std::string_view BearerOf(const Request& request);  // empty without one
// Whose id token the request carries. Refuses when it has none that is good.
Player Authenticate(IDatabase& database, const Request& request, UnixSeconds now);
void DeleteAccount(IDatabase& database, PlayerId player);  // with all that leads to it
void ForgetExpiredIdTokens(IDatabase& database, UnixSeconds now);

}  // namespace quenrel::server
