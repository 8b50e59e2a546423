#include "Game/Social/Dialogs/IncomingGameInviteDialogView.h"

#include "Engine/Base/Text.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace Keys = LocKeys::Dialogs::GameInvite;

void IncomingGameInviteDialogView::Init(IncomingGameInviteDialogData data, Answer onAccept, Answer onDecline,
                                        Answer onClose) {
    _data = std::move(data);
    RefreshTexts();
    if (_drawingPreviewImage) {
        _drawingPreviewImage->SetSprite(_data.DrawingSprite);
        _drawingPreviewImage->GetNode().SetActive(_data.DrawingSprite != nullptr);
    }
    SetButtonsInteractable(true);
    Bind(_acceptButton, std::move(onAccept));
    Bind(_declineButton, std::move(onDecline));
    Bind(_closeButton, std::move(onClose));
}

void IncomingGameInviteDialogView::ApplyLocalization() {
    Set(_titleText.Get(), Keys::Title, "Game Invite");
    Set(_acceptButtonLabel.Get(), Keys::JoinButton, "Join");
    Set(_declineButtonLabel.Get(), Keys::DeclineButton, "Decline");
    RefreshTexts();
}

void IncomingGameInviteDialogView::RefreshTexts() {
    const std::string name = IsBlank(_data.FriendName) ? _localizationService->GetRaw(Keys::FriendFallback, "Friend")
                                                       : _localizedTextApplier->WrapLtrIfNeeded(_data.FriendName);
    _localizedTextApplier->SetFormat(_friendNameText.Get(), Keys::InviteMessage,
                                     "{friend} invited you to draw together", {{"friend", name}});

    if (IsBlank(_data.DrawingTitle)) {
        Set(_drawingTitleText.Get(), Keys::DrawingFallback, "Drawing");
    } else {
        SetLtr(_drawingTitleText.Get(), _data.DrawingTitle);
    }

    if (_roomNameText) _roomNameText->GetNode().SetActive(!IsBlank(_data.RoomName));
    SetLabelValue(_roomNameText.Get(), Keys::RoomLabel, "Room:", _data.RoomName, true);
}

void IncomingGameInviteDialogView::Bind(Ref<Button> button, Answer answer) {
    if (!button) return;
    button->Clicked.Subscribe(this, [this, answer = std::move(answer)] {
        SetButtonsInteractable(false);
        if (answer) answer();
    });
}

void IncomingGameInviteDialogView::SetButtonsInteractable(bool interactable) {
    for (const Ref<Button>& button : {_acceptButton, _declineButton, _closeButton}) {
        if (button) button->SetInteractable(interactable);
    }
}

}  // namespace quenrel
