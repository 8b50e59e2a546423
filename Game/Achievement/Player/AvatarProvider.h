#pragma once

#include <map>

#include "Game/Achievement/Player/IProfileService.h"

namespace quenrel {

class IDrawingSaveService;

// An id is a drawing of the group PixelArt ("PixelFox"), or "avatar:" and a file in the player's folder "avatars".
// Whatever can't be found is the penguin.
class AvatarProvider : public IAvatarProvider {
public:
    explicit AvatarProvider(IDrawingSaveService* drawingSaveService);

    std::shared_ptr<Sprite> GetAvatar(const std::string& avatarId) override;
    std::string GetRandomAvatarId() override;  // one of the player's own drawings, once there are five

private:
    bool TryCopyPreviewToAvatar();

    IDrawingSaveService* _drawingSaveService;
    std::map<std::string, std::shared_ptr<Sprite>> _cache;
    std::shared_ptr<Sprite> _defaultAvatar;
};

}  // namespace quenrel
