/*
 * Shows the player's own code and takes a friend's. Each change of the field passes through
 * ShowEntry, which rewrites it in the normal form and enables the button for a whole code. The
 * button and Enter both lead to Add, which closes the dialog and reports the code, or puts the
 * player back into the field.
 */
#include "Game/Social/Dialogs/AddFriendDialogView.h"

#include "Engine/Platform/System.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Social/Friends/FriendCodeInput.h"

namespace quenrel {

void AddFriendDialogView::ApplyLocalization() {
    namespace Keys = LocKeys::Friends;
    Set(_title.Get(), Keys::AddFriendTitle, "Add Friend");
    Set(_description.Get(), Keys::AddFriendPlaceholder, "Enter a friend's code or share yours");
    Set(_shareLabel.Get(), "ui.fr.share", "Share");
    Set(_addLabel.Get(), Keys::AddFriendButton, "Add Friend");
    if (_inputField) SetRaw(_inputField->Placeholder().Get(), "JQ-C5KB27");
}

void AddFriendDialogView::Init(const std::string& myCode, Action onCopy, Action onShare, TextAction onAddFriend,
                               Action onClose) {
    _onAdd = std::move(onAddFriend);
    SetRaw(_myCodeText.Get(), myCode.empty() ? "—" : myCode);
    // Holds copies, since it runs long after Init has returned. Without a code the clipboard stays
    // as it is.
    const auto copy = [myCode, onCopy] {
        if (myCode.empty()) return;
        Clipboard::SetText(myCode);
        if (onCopy) onCopy();
    };
    if (_myCodeButton) _myCodeButton->Clicked.Subscribe(this, copy);
    // Not through CloseWith: the dialog stays open after sharing.
    if (_shareButton && onShare) _shareButton->Clicked.Subscribe(this, std::move(onShare));
    CloseWith(_closeButton, std::move(onClose));

    if (!_inputField) return;
    if (_addButton) _addButton->Clicked.Subscribe(this, &AddFriendDialogView::Add);
    _inputField->characterLimit = kFriendCodeLength;
    _inputField->Changed.Subscribe(this, &AddFriendDialogView::ShowEntry);
    _inputField->Submitted.Subscribe(this, [this](const std::string&) { Add(); });
    _inputField->SetText(NormalizeFriendCodeInput(""));
    RunSafe(FocusOnceOpen(), "[AddFriendDialogView]");
}

void AddFriendDialogView::ShowEntry(const std::string& typed) {
    const std::string entry = NormalizeFriendCodeInput(typed);
    // Silently, or the correction would come back here as another change.
    if (entry != typed) _inputField->SetSilently(entry);
    if (_addButton) _addButton->SetInteractable(entry.size() == kFriendCodeLength);
}

void AddFriendDialogView::Add() {
    // Enter gets here even while the button is disabled, so the length is checked again: the bare
    // "JQ-" goes back to typing.
    const std::string code = NormalizeFriendCodeInput(_inputField->GetText());
    if (code.size() != kFriendCodeLength) return ContinueTyping();  // Enter came too early
    CloseSelf();
    if (_onAdd) _onAdd(code);
}

void AddFriendDialogView::ContinueTyping() {
    _inputField->Focus();
    _inputField->SetSilently(_inputField->GetText());  // the caret at the end, and nothing selected
}

Task<> AddFriendDialogView::FocusOnceOpen() {
    while (!_inputField->IsInteractable()) co_await NextFrame{};
    // A player who was quicker and is already in the field keeps the caret where it is.
    if (!_inputField->IsFocused()) ContinueTyping();
}

}  // namespace quenrel
