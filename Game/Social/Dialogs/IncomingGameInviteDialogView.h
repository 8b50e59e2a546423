#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"
#include "Game/Social/Friends/GameInviteVM.h"

namespace quenrel {

struct IncomingGameInviteDialogData {
    GameInviteVM Invite;
    std::string FriendName;
    std::string DrawingTitle;  // localized already
    std::string RoomName;
    std::shared_ptr<Sprite> DrawingSprite;
};

// Who invites to draw what, in which room. It takes one answer, and stays until whoever opened it hides it.
class IncomingGameInviteDialogView : public DialogView {
public:
    using Answer = std::function<void()>;
    void Init(IncomingGameInviteDialogData data, Answer onAccept, Answer onDecline, Answer onClose);

    FIELDS(_titleText, _friendNameText, _drawingTitleText, _roomNameText, _acceptButtonLabel, _declineButtonLabel,
           _drawingPreviewImage, _acceptButton, _declineButton, _closeButton)

private:
    void ApplyLocalization() override;
    void RefreshTexts();
    void Bind(Ref<Button> button, Answer answer);
    void SetButtonsInteractable(bool interactable);

    Ref<Label> _titleText;
    Ref<Label> _friendNameText;  // the whole sentence
    Ref<Label> _drawingTitleText;
    Ref<Label> _roomNameText;
    Ref<Label> _acceptButtonLabel;
    Ref<Label> _declineButtonLabel;
    Ref<Image> _drawingPreviewImage;
    Ref<Button> _acceptButton;
    Ref<Button> _declineButton;
    Ref<Button> _closeButton;
    IncomingGameInviteDialogData _data;
};

}  // namespace quenrel
