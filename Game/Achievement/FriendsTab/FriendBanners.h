// What the profile tells the player about friends, codes and names.
#pragma once

#include <string>

#include "Game/Social/Friends/IFriendsService.h"

namespace quenrel {

class IAppNotificationService;

class FriendBanners {
public:
    explicit FriendBanners(IAppNotificationService* banners) : _banners(banners) {}

    void Success(const std::string& dedupKey, const char* titleKey, const char* fallback) const;
    void Error(const std::string& dedupKey, const char* titleKey, const char* fallback) const;

    void AddFriendRefused(FriendsError error) const;
    void NameInvalid(const std::string& error) const;  // DisplayNameValidator's
    void NameRefused(const std::string& serverMessage) const;

private:
    IAppNotificationService* _banners;
};

}  // namespace quenrel
