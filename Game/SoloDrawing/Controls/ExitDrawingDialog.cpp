/*
 * Puts the question to the player and runs the given callback only when the answer is to leave.
 * Ask opens the dialog and hands it the callback, the leave button runs it and closes, and the
 * other two buttons just close.
 */
#include "Game/SoloDrawing/Controls/ExitDrawingDialog.h"

#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

ExitDrawingDialog* ExitDrawingDialog::Ask(IDialogService& dialogs, std::function<void()> onConfirm) {
    auto* dialog = dynamic_cast<ExitDrawingDialog*>(dialogs.ShowDialog(Dialogs::ExitDrawingDialog));
    // Without a dialog the callback runs at once and null is returned. It must not be empty then,
    // as calling an empty std::function throws.
    dialog ? dialog->Init(std::move(onConfirm)) : onConfirm();
    return dialog;
}

void ExitDrawingDialog::OnCreated() {
    if (_leaveButton) _leaveButton->Clicked.Subscribe(this, [this] { Leave(); });
    if (_stayButton) _stayButton->Clicked.Subscribe(this, [this] { CloseSelf(); });
    if (_closeButton) _closeButton->Clicked.Subscribe(this, [this] { CloseSelf(); });
}

void ExitDrawingDialog::ApplyLocalization() {
    namespace Keys = LocKeys::ConfirmLeaveDrawing;
    Set(_titleText.Get(), Keys::Title, "Leave drawing?");
    Set(_messageText.Get(), Keys::Message,
        "Are you sure you want to leave?\nYour progress in this drawing will be lost.");
    Set(_leaveButtonLabel.Get(), Keys::LeaveButton, "Leave");
    Set(_stayButtonLabel.Get(), Keys::StayButton, "Stay");
}

void ExitDrawingDialog::Leave() {
    if (const auto onConfirm = std::exchange(_onConfirm, nullptr)) onConfirm();  // a second tap does nothing
    CloseSelf();
}

}  // namespace quenrel
