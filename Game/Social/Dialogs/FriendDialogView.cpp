#include "Game/Social/Dialogs/FriendDialogView.h"

namespace quenrel {

void FriendDialogView::CloseWith(const Ref<Button>& button, Action action) {
    if (!button) return;
    button->Clicked.Subscribe(this, [this, action = std::move(action)] {
        CloseSelf();  // first, or it would close a dialog that the action opens
        if (action) action();
    });
}

std::string FriendDialogView::Text(const std::string& key, const std::string& fallback) const {
    return _localizationService ? _localizationService->Get(key, fallback) : fallback;
}

}  // namespace quenrel
