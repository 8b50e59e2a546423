// The three kinds of rows in the friends tab. A row may be filled again, and works on after its tab was hidden.
#pragma once

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"
#include "Game/Social/Dialogs/FriendPortrait.h"

namespace quenrel {

class ProfileRowView : public Component {
public:
    using Action = std::function<void()>;

    // While the server is asked about this player: the buttons are off, and a row with a group is dimmed.
    void SetLoading(bool loading);

    FIELDS(_titleText, _loadingRoot)

protected:
    void Begin(const std::string& title);
    void Bind(const Ref<Button>& button, Action action, const Ref<Label>& label = {}, const std::string& text = {});

private:
    Ref<Label> _titleText;
    Ref<Node> _loadingRoot;
};

class ProfileFriendRowView : public ProfileRowView {
public:
    void Init(const std::string& title, bool isOnline, const std::vector<AvatarLayerSprite>& avatarSprites,
              Action onMore);

    FIELDS_OF_BASE(ProfileRowView, _portrait, _moreButton)

private:
    Ref<FriendPortrait> _portrait;
    Ref<Button> _moreButton;
};

class ProfileIncomingRequestRowView : public ProfileRowView {
public:
    void Init(const std::string& title, const std::string& acceptLabel, const std::string& declineLabel,
              Action onAccept, Action onDecline);

    FIELDS_OF_BASE(ProfileRowView, _acceptButton, _acceptText, _declineButton, _declineText)

private:
    Ref<Button> _acceptButton, _declineButton;
    Ref<Label> _acceptText, _declineText;
};

class ProfileOutgoingRequestRowView : public ProfileRowView {
public:
    void Init(const std::string& title, const std::string& cancelLabel, Action onCancel);

    FIELDS_OF_BASE(ProfileRowView, _cancelButton, _cancelText)

private:
    Ref<Button> _cancelButton;
    Ref<Label> _cancelText;
};

}  // namespace quenrel
