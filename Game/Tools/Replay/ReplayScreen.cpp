#include "Game/Tools/Replay/ReplayScreen.h"

namespace quenrel {

void ReplayScreen::OnCreated() {
    if (progressSlider) {
        progressSlider->SetRange(0, 1);
        progressSlider->SetWholeNumbers(false);
        progressSlider->SetSilently(0);
        progressSlider->Changed.Subscribe(this, &ReplayScreen::OnSliderChanged);
    }
    if (!remoteDrawingDisplay) return;
    remoteDrawingDisplay->Construct(&_lineTypeSettingsService);
    // Its start and its end are told as progress too.
    remoteDrawingDisplay->OnProgressChanged.Subscribe(this, &ReplayScreen::SetSliderValueSilently);
}

void ReplayScreen::StartDisplay(RemoteDrawingDisplayForTest::Record record) {
    _isShowing = true;
    remoteDrawingDisplay->StartDisplay(record);
    if (paper) paper->Show(remoteDrawingDisplay->Bounds(), record->Neon);
}

void ReplayScreen::StopDisplay() {
    _isShowing = false;
    if (remoteDrawingDisplay) remoteDrawingDisplay->StopDisplay();
}

void ReplayScreen::OnSliderChanged(float value) {
    if (_isShowing && remoteDrawingDisplay) remoteDrawingDisplay->SetProgress(value, true);
}

void ReplayScreen::SetSliderValueSilently(float value) {
    if (progressSlider) progressSlider->SetSilently(value);
}

void ReplayScreen::SetInteractable(const Ref<Button>& button, bool interactable) {
    if (button) button->SetInteractable(interactable);
}

}  // namespace quenrel
