#pragma once

#include "Engine/Async/Task.h"

namespace quenrel {

class IAvatarService;
class IFriendsService;
class IProfileService;

// Tells the server what friends see of the player: name and avatar. Neither ever reports a failure.
class PublicProfile {
public:
    PublicProfile(IFriendsService* friends, IProfileService* profile, IAvatarService* avatar)
        : _friends(friends), _profile(profile), _avatar(avatar) {}

    // Once the friends service knows the account, and unless this account has got this name within the last week.
    Task<> PublishNameAsync();
    // Tried once while the game runs, and only when this account lacks it.
    Task<> UploadAvatarAsync();

private:
    IFriendsService* _friends;
    IProfileService* _profile;
    IAvatarService* _avatar;
    bool _isPublishing = false;
    bool _avatarSocialUploadAttemptedThisSession = false;
};

}  // namespace quenrel
