// How often one may do what costs the server or bothers others: generous for a class of 30 behind one address, and
// tight for a script.
#pragma once

#include "Server/Common/RateLimit.h"
#include "Server/Common/Refusal.h"

namespace quenrel::server {

struct Limits {
    bool enforced;

    RateLimit accounts{120, 10 * kMinute, enforced};  // by address; all but the last by player
    RateLimit idTokens{120, 10 * kMinute, enforced};  // each is kept for an hour
    RateLimit codesTried{100, 10 * kMinute, enforced};
    RateLimit requests{150, 10 * kMinute, enforced};
    RateLimit invitations{100, 10 * kMinute, enforced};
    RateLimit uploads{60, 10 * kMinute, enforced};
    RateLimit eventKilobytes{300, kMinute, enforced};
    RateLimit reports{100, 10 * kMinute, enforced};  // by address
};

inline void Spend(RateLimit& limit, const std::string& key, UnixMillis now, int count = 1) {
    if (!limit.Admit(key, now, count)) throw Refusal{Refused::ResourceExhausted, "too many of these, try again later"};
}

}  // namespace quenrel::server
