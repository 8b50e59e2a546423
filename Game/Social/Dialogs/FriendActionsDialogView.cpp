/*
 * Offers up to two actions on a friend and a way out. Each button closes the dialog before its
 * action runs.
 */
#include "Game/Social/Dialogs/FriendActionsDialogView.h"

#include "Engine/Base/Text.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void FriendActionsDialogView::ApplyLocalization() {
    Set(_titleText.Get(), LocKeys::Dialogs::FriendActions::FriendFallback, "Friend");
    Set(_messageText.Get(), LocKeys::Friends::FriendActionsMessage, "What do you want to do?");
    Set(_removeLabel.Get(), LocKeys::Friends::Remove, "Remove");
    Set(_blockLabel.Get(), LocKeys::Friends::Block, "Block");
}

void FriendActionsDialogView::Init(const std::string& friendName, Action onRemove, Action onBlock, Action onCancel) {
    // A blank name leaves the translated "Friend" from ApplyLocalization in the title.
    if (!IsBlank(friendName)) SetLtr(_titleText.Get(), std::string(Trim(friendName)));
    // Both checks must come before the moves below, after which the actions can no longer be
    // relied on to tell whether they were given.
    if (_removeButton) _removeButton->GetNode().SetActive(onRemove != nullptr);
    if (_blockButton) _blockButton->GetNode().SetActive(onBlock != nullptr);
    CloseWith(_removeButton, std::move(onRemove));
    CloseWith(_blockButton, std::move(onBlock));
    CloseWith(_cancelButton, std::move(onCancel));
}

}  // namespace quenrel
