// How often one may do what costs the server or bothers others: generous for a school of 300 behind one address, and
// tight for a script.
#pragma once

#include "Server/Common/RateLimit.h"
#include "Server/Common/Refusal.h"

namespace quenrel::server {

struct Limits {
    bool enforced;

    // By address. What one player may have is bounded, so the number of accounts bounds what a stranger can have.
    RateLimit accounts{1000, 24 * kHour, enforced};
    RateLimit reports{100, 10 * kMinute, enforced};

    // By player:
    RateLimit idTokens{60, 10 * kMinute, enforced};  // each is kept for an hour
    RateLimit codesTried{100, 10 * kMinute, enforced};
    RateLimit requests{150, 10 * kMinute, enforced};
    RateLimit blocks{100, 10 * kMinute, enforced};
    RateLimit invitations{40, 10 * kMinute, enforced};
    RateLimit uploads{60, 10 * kMinute, enforced};
    RateLimit eventKilobytes{300, kMinute, enforced};
};

inline const Refusal kTooMany{Refused::ResourceExhausted, "too many of these, try again later"};

inline void Spend(RateLimit& limit, const std::string& key, UnixMillis now, int count = 1) {
    if (!limit.Admit(key, now, count)) throw kTooMany;
}

}  // namespace quenrel::server
