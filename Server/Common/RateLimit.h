// So many of something in so much time, counted for each key (an address, a player) from its first one on.
// Used from one thread at a time. It forgets by itself, so that passing keys don't pile up.
#pragma once

#include <string>
#include <unordered_map>

#include "Server/Common/Http.h"

namespace quenrel::server {

inline constexpr UnixMillis kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute;

class RateLimit {
public:
    // One that is not enforced admits everything and keeps nothing.
    RateLimit(int most, UnixMillis period, bool enforced = true) : _most(most), _period(period), _enforced(enforced) {}

    // Counts them and says yes, or counts nothing and says no.
    bool Admit(const std::string& key, UnixMillis now, int count = 1);
    // Whether one more would be refused: for limits that count only failures.
    bool IsSpent(const std::string& key, UnixMillis now) const;

private:
    struct Tally {
        UnixMillis since = 0;
        int count = 0;
    };
    // A clock that was set back ends the period too, or nobody would be admitted until it has caught up.
    bool IsOver(UnixMillis since, UnixMillis now) const { return now - since >= _period || since - now >= _period; }

    int _most;
    UnixMillis _period;
    bool _enforced;
    UnixMillis _swept = 0;
    std::unordered_map<std::string, Tally> _tallies;
};

}  // namespace quenrel::server
