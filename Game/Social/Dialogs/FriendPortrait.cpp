#include "Game/Social/Dialogs/FriendPortrait.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

void FriendPortrait::SetAvatar(const std::vector<AvatarLayerSprite>& sprites) {
    if (_avatarPreviewView) _avatarPreviewView->ApplySprites(sprites);
}

void FriendPortrait::SetOnline(bool isOnline) {
    if (_statusDot) _statusDot->SetColor(isOnline ? _onlineColor : _offlineColor);
    if (_onlineMark) _onlineMark->SetActive(isOnline);
    if (_offlineMark) _offlineMark->SetActive(!isOnline);
}

}  // namespace quenrel
