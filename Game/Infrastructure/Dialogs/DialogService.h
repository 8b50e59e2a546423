/*
 * Keeps at most one dialog current, on a layer that successive dialogs share until it is hidden.
 */
#pragma once

#include "Game/Infrastructure/Dialogs/DialogContainer.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"

namespace quenrel {

class IUIFactory;

class DialogService : public IDialogService {
public:
    explicit DialogService(IUIFactory* uiFactory) : _uiFactory(uiFactory) {}

    DialogView* ShowDialog(Dialogs dialogType) override;
    void HideCurrentDialog() override;
    DialogView* CurrentDialog() const override { return _activeDialog.Get(); }
    Task<> WhenFree(CancelToken left, std::function<void()> show) override;

private:
    IUIFactory* _uiFactory;
    // Empty once hidden, even while the old layer still fades; the next ShowDialog then makes a
    // new one.
    Ref<DialogContainer> _dialogLayer;
    Ref<DialogView> _activeDialog;
};

}  // namespace quenrel
