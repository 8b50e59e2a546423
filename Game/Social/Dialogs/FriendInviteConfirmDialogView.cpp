/*
 * Asks whether to accept a friend request, with the inviter's name put into a translated sentence.
 * ApplyLocalization sets the fixed texts, and Init the message, which depends on the name.
 */
#include "Game/Social/Dialogs/FriendInviteConfirmDialogView.h"

#include "Engine/Base/Text.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Localization/TextFormatter.h"

namespace quenrel {

namespace Keys = LocKeys::Dialogs::FriendInvite;

void FriendInviteConfirmDialogView::ApplyLocalization() {
    Set(_title.Get(), Keys::Title, "Friend Request");
    Set(_acceptLabel.Get(), LocKeys::Friends::Accept, "Accept");
    Set(_declineLabel.Get(), LocKeys::Friends::Decline, "Decline");
}

void FriendInviteConfirmDialogView::Init(const std::string& inviterName, Action onAccept, Action onDecline) {
    // A blank name becomes the translated "Player". Any other is trimmed and escaped, so that tags
    // in it aren't taken for markup. Wrapping comes last, so that what it adds isn't escaped.
    const std::string name =
        IsBlank(inviterName)
            ? _localizationService->GetRaw(Keys::PlayerFallback, "Player")
            : _localizedTextApplier->WrapLtrIfNeeded(TextFormatter::EscapeTags(std::string(Trim(inviterName))));
    _localizedTextApplier->SetFormat(_message.Get(), Keys::MessageTemplate, "{name} wants to add you as a friend",
                                     {{"name", name}});
    CloseWith(_acceptButton, std::move(onAccept));
    CloseWith(_declineButton, std::move(onDecline));
}

}  // namespace quenrel
