#pragma once

#include <functional>

#include "Engine/UI/Widgets.h"
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"

namespace quenrel {

// One player in the lobby's list. The kick and mute buttons are for a template that has them; ours has none, since
// nobody can be removed from a room or muted.
class LobbyPlayerItem : public Component {
public:
    Event<int> OnKickRequested, OnMuteToggled;  // with the actor number

    int ActorNumber() const { return _actorNumber; }
    bool IsLocal() const { return _isLocal; }
    bool IsHost() const { return _isHost; }
    bool IsReady() const { return _isReady; }

    void Setup(int actorNumber, const std::string& nick, bool isLocal, bool isHost, bool showKickButton);
    void SetReady(bool ready);
    void SetAvatar(const std::vector<AvatarLayerSprite>& sprites);
    void AnimateRemove(std::function<void()> onComplete);

    void OnCreated() override;
    FIELDS(_nameText, _avatarPreviewView, _hostBadge, _readyBadge, _kickButton, _muteButton, _bg, _defaultBG, _localBG,
           _readyAccent)

private:
    void RefreshBG();
    void AnimateAppear();
    void CalmName();

    Ref<Label> _nameText;
    Ref<AvatarLayeredPreviewView> _avatarPreviewView;
    Ref<Node> _hostBadge, _readyBadge;
    Ref<Button> _kickButton, _muteButton;
    Ref<Graphic> _bg;
    Color _defaultBG{1, 1, 1, 0.06f}, _localBG{0.35f, 0.72f, 1, 0.18f}, _readyAccent{0.45f, 1, 0.55f, 1};

    Color _defaultNameColor;
    int _actorNumber = 0;
    bool _isLocal = false, _isHost = false, _isReady = false;
};

}  // namespace quenrel
