#pragma once

#include <string>

#include "Engine/Async/Task.h"

namespace quenrel {

class IFriendsService;

// The player's friend code, which is also what they tell the support. The last one is kept, to show without a server.
class SupportId {
public:
    explicit SupportId(IFriendsService* friends) : _friends(friends) {}

    static std::string Cached();  // empty before the first
    // The present account's, which takes the cached one's place. Empty when it isn't to be had.
    Task<std::string> FetchAsync();

private:
    IFriendsService* _friends;
};

}  // namespace quenrel
