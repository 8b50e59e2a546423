#include "Server/Common/RateLimit.h"

namespace quenrel::server {

bool RateLimit::Admit(const std::string& key, UnixMillis now, int count) {
    if (!_enforced) return true;
    if (IsOver(_swept, now)) {
        std::erase_if(_tallies, [&](const auto& entry) { return IsOver(entry.second.since, now); });
        _swept = now;
    }
    Tally& tally = _tallies.try_emplace(key, Tally{now}).first->second;
    if (IsOver(tally.since, now)) tally = {now};
    if (count > _most - tally.count) return false;
    tally.count += count;
    return true;
}

bool RateLimit::IsSpent(const std::string& key, UnixMillis now) const {
    const auto found = _tallies.find(key);
    return found != _tallies.end() && !IsOver(found->second.since, now) && found->second.count >= _most;
}

}  // namespace quenrel::server
