#include "Server/Push/Polls.h"

#include "Engine/Base/Log.h"
#include "Server/Accounts/Secrets.h"
#include "Server/Common/RateLimit.h"
#include "Server/Common/Refusal.h"
#include "Server/Push/Devices.h"

namespace quenrel::server {

namespace {

constexpr UnixMillis kLongestWait = 25 * kSecond;
constexpr size_t kMostWaiting = 100'000, kCrowd = 10'000;

constexpr char kInvited[] = R"({"messages":[{"data":{"type":"game_invite"}}]})";
constexpr char kNothing[] = R"({"messages":[]})";

}  // namespace

std::optional<Response> Polls::Begin(const Request& request, UnixMillis now, Reply& reply) {
    const std::string& token = request.deviceToken;
    if (token.size() < 32 || token.find_first_not_of("0123456789abcdefABCDEF") != token.npos) {
        throw Refusal{Refused::InvalidArgument, "X-Device-Token has to be 32 hex digits or more"};
    }
    std::string device = HashOf(token);
    if (TakePush(_database, device, now / kSecond)) return Response{.body = kInvited};
    if (_waiting.size() >= kMostWaiting) throw Refusal{Refused::Unavailable, "too many devices are waiting"};
    _waiting.emplace(std::move(device), Poll{now, std::move(reply), request.hungUp});
    return std::nullopt;
}

// Here and below the replies come last, because one may bring the next poll at once.
void Polls::Deliver(UnixMillis now) {
    std::vector<Reply> replies;
    try {
        for (const std::string& device : _database.TakeAnnounced()) {
            const auto [first, end] = _waiting.equal_range(device);
            // When nobody is listening any more, the push stays due for the device's next poll.
            const auto listens = [](const auto& poll) { return poll.second.IsListening(); };
            if (std::any_of(first, end, listens) && !TakePush(_database, device, now / kSecond)) continue;
            for (auto poll = first; poll != end; ++poll) replies.push_back(std::move(poll->second.reply));
            _waiting.erase(first, end);
        }
    } catch (const DatabaseError&) {
        LogWarning(Describe());  // the push stays due, and the next poll finds it
    }
    for (const Reply& reply : replies) reply({.body = kInvited});
}

void Polls::EndOverdue(UnixMillis now) {
    // Asking and hanging up takes no account and holds no connection, so it must not use up the places. While there
    // is room they wait like the others: some only close their half of the connection.
    const bool crowded = _waiting.size() > kCrowd;
    std::vector<Reply> replies;
    for (auto poll = _waiting.begin(); poll != _waiting.end();) {
        if (std::abs(now - poll->second.since) < kLongestWait && (!crowded || poll->second.IsListening())) {
            ++poll;
        } else {
            replies.push_back(std::move(poll->second.reply));
            poll = _waiting.erase(poll);
        }
    }
    for (const Reply& reply : replies) reply({.body = kNothing});
}

}  // namespace quenrel::server
