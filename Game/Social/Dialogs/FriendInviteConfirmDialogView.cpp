#include "Game/Social/Dialogs/FriendInviteConfirmDialogView.h"

#include "Engine/Base/Text.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Localization/TextFormatter.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::Dialogs::FriendInvite;

// A name in a sentence opens no tag, and can't turn the words after it around.
std::string ForASentence(std::string_view name) {
    std::u32string letters = ToCodePoints(name);
    std::erase_if(letters, [](char32_t c) { return (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069); });
    return TextFormatter::EscapeTags(ToUtf8(letters));
}

}  // namespace

void FriendInviteConfirmDialogView::ApplyLocalization() {
    Set(_title.Get(), Keys::Title, "Friend Request");
    Set(_acceptLabel.Get(), LocKeys::Friends::Accept, "Accept");
    Set(_declineLabel.Get(), LocKeys::Friends::Decline, "Decline");
}

void FriendInviteConfirmDialogView::Init(const std::string& inviterName, Action onAccept, Action onDecline) {
    const std::string name = IsBlank(inviterName)
                                 ? _localizationService->GetRaw(Keys::PlayerFallback, "Player")
                                 : _localizedTextApplier->WrapLtrIfNeeded(ForASentence(Trim(inviterName)));
    _localizedTextApplier->SetFormat(_message.Get(), Keys::MessageTemplate, "{name} wants to add you as a friend",
                                     {{"name", name}});
    CloseWith(_acceptButton, std::move(onAccept));
    CloseWith(_declineButton, std::move(onDecline));
}

}  // namespace quenrel
