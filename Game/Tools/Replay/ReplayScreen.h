// What the screens that review drawings have in common: brushes for the display, paper that fits the drawing, and a
// slider that follows the replay and scrubs it.
#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/DrawScripts/Brushes/LineTypeSettingsService.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Tools/Frame/PaperFrame.h"
#include "Game/Tools/Replay/RemoteDrawingDisplayForTest.h"

namespace quenrel {

class ReplayScreen : public Component {
public:
    // Each may be none.
    Ref<RemoteDrawingDisplayForTest> remoteDrawingDisplay;
    Ref<PaperFrame> paper;
    Ref<Slider> progressSlider;
    Ref<Label> statusText;
    FIELDS(remoteDrawingDisplay, paper, progressSlider, statusText)

    void OnCreated() override;
    void OnDestroyed() override { StopDisplay(); }

protected:
    void StartDisplay(RemoteDrawingDisplayForTest::Record record);
    void StopDisplay();
    void SetSliderValueSilently(float value);
    static void SetInteractable(const auto& control, bool interactable) {
        if (control) control->SetInteractable(interactable);
    }

private:
    void OnSliderChanged(float value);

    AssetProvider _assetProvider{nullptr};
    LineTypeSettingsService _lineTypeSettingsService{&_assetProvider};
};

}  // namespace quenrel
