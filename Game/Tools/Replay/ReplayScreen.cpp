#include "Game/Tools/Replay/ReplayScreen.h"

#include "Game/Tools/Quality/UploadedDrawing.h"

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
    SetInteractable(progressSlider, true);
    remoteDrawingDisplay->StartDisplay(record);
    if (paper) paper->Show(AreaOf(*record), record->Neon);
}

void ReplayScreen::StopDisplay() {
    SetInteractable(progressSlider, false);  // the display would bring back what it has shown
    if (remoteDrawingDisplay) remoteDrawingDisplay->StopDisplay();
}

void ReplayScreen::OnSliderChanged(float value) {
    if (remoteDrawingDisplay) remoteDrawingDisplay->SetProgress(value, true);
}

void ReplayScreen::SetSliderValueSilently(float value) {
    if (progressSlider) progressSlider->SetSilently(value);
}

}  // namespace quenrel
