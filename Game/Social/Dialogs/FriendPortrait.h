#pragma once

#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"

namespace quenrel {

// A friend's face in a row, with a dot that says whether they are online. Its template is UI/Parts/FriendPortrait.
class FriendPortrait : public Component {
public:
    void SetAvatar(const std::vector<AvatarLayerSprite>& sprites);  // none: the template's figure
    void SetOnline(bool isOnline);

    FIELDS(_avatarPreviewView, _statusDot, _onlineMark, _offlineMark, _onlineColor, _offlineColor)

private:
    Ref<AvatarLayeredPreviewView> _avatarPreviewView;
    Ref<Image> _statusDot;
    Ref<Node> _onlineMark, _offlineMark;  // colour never says it alone
    Color _onlineColor{0.1f, 0.9f, 0.2f, 1}, _offlineColor{0.55f, 0.55f, 0.55f, 1};
};

}  // namespace quenrel
