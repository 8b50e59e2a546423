#pragma once

#include <string>

#include "Engine/Async/Task.h"

namespace quenrel {

class IFriendsService;
class PublicProfile;

// The player's friend code, which is also what they tell the support. The last one is kept, to show without a server.
class SupportId {
public:
    SupportId(IFriendsService* friends, PublicProfile* publicProfile)
        : _friends(friends), _publicProfile(publicProfile) {}

    static std::string Cached();  // empty before the first
    // The present account's, which takes the cached one's place. Empty when it isn't to be had.
    // Whoever gets the code is also to see whose it is, so the name is published with it.
    Task<std::string> FetchAsync();

private:
    IFriendsService* _friends;
    PublicProfile* _publicProfile;
};

}  // namespace quenrel
