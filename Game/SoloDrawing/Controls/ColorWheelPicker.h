#pragma once

#include <vector>

#include "Engine/Tween/Tween.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

// Hue and saturation on a wheel, brightness on a slider, and a die for those who can't decide.
class ColorWheelPicker : public Component, public IPointerTarget, public IDragTarget {
public:
    float randomizeDuration = 2;
    int randomizeSteps = 12;
    float minRandomSaturation = 0.45f, minRandomValue = 0.55f;
    int colorWheelTextureSize = 256;
    Color initialColor{1, 0, 0, 1};
    FIELDS(colorWheelImage, brightnessSlider, brightnessHandle, brightnessGradientImage, previewImage,
           randomColorButton, buttonsToDisableDuringRandomize, wheelMarker, randomizeDuration, randomizeSteps,
           minRandomSaturation, minRandomValue, colorWheelTextureSize, initialColor)

    Event<Color> onColorChanged;

    Color CurrentColor() const { return FromHsv(_hsv); }
    void SetColor(Color color, bool notify = true);
    void RandomizeColor();
    // For a colour that the player has not chosen: who taps yellow on the wheel then gets yellow, however dark the ink
    // was.
    void BrightenFirstPick() { _brightensFirstPick = true; }

    void OnCreated() override;
    void OnDestroyed() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent&) override { _isDraggingWheel = false; }
    void OnPointerCancelled() override { _isDraggingWheel = false; }
    void OnDrag(const PointerEvent& event) override;

private:
    Vec2 OnWheel(Vec2 pixel) const;  // the middle is 0, the edge has a length of 1
    void PickAt(Vec2 onWheel);
    void ApplyCurrentHsv(bool notify);
    void SetRandomizing(bool randomizing);

    Ref<Image> colorWheelImage, brightnessGradientImage, previewImage;
    Ref<Slider> brightnessSlider;
    Ref<Button> randomColorButton;
    std::vector<Ref<Button>> buttonsToDisableDuringRandomize;
    Ref<Card> wheelMarker, brightnessHandle;  // both wear the colour
    Hsv _hsv{0, 1, 1};
    bool _isDraggingWheel = false, _isRandomizing = false, _brightensFirstPick = false;
    Tween _random;
};

}  // namespace quenrel
