#include "Game/Infrastructure/Dialogs/DialogService.h"

#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

DialogView* DialogService::ShowDialog(Dialogs dialogType) {
    if (!_dialogLayer) _dialogLayer = _uiFactory->CreateDialogContainer();
    if (_activeDialog) _activeDialog->ShowCloseAnimation();
    _activeDialog = nullptr;
    try {
        _activeDialog = _uiFactory->CreateDialog(_dialogLayer->Container(), this, dialogType);
    } catch (...) {
        HideCurrentDialog();  // or the veil would stay over the screen, with nothing on it to close
        throw;
    }
    _activeDialog->ShowOpenAnimation();
    return _activeDialog.Get();
}

void DialogService::HideCurrentDialog() {
    // The next dialog gets a layer of its own while this one fades.
    if (_dialogLayer) _dialogLayer->PlayCloseAnimation();
    _dialogLayer = nullptr;
    if (_activeDialog) _activeDialog->ShowCloseAnimation();
    _activeDialog = nullptr;
}

// Nothing may come between the last look and `show`, so callers can't do the waiting themselves: what awaits a task
// goes on a little after that has ended.
Task<> DialogService::WhenFree(CancelToken left, std::function<void()> show) {
    while (_activeDialog && !left.IsCancelled()) co_await NextFrame{};
    if (!left.IsCancelled()) show();
}

}  // namespace quenrel
