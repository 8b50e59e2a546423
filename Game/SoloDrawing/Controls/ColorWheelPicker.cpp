/*
 * Holds one colour as hue, saturation and value in _hsv, which the wheel, the slider, SetColor and
 * a random run can change. Each change is followed by ApplyCurrentHsv, which repaints the widgets
 * from _hsv and, if asked, raises onColorChanged. During a random run _isRandomizing turns the
 * other ways in away, so only the tween writes the colour.
 */
#include "Game/SoloDrawing/Controls/ColorWheelPicker.h"

#include "Engine/Base/Random.h"

namespace quenrel {

namespace {

// Red at the right, then counter-clockwise.
Hsv AtWheel(Vec2 point) {
    // atan2 gives -0.5 to 0.5 of a turn, and negative turns are raised by one: the point (0, -1)
    // gives -0.25 and so hue 0.75.
    const float turn = std::atan2(point.y, point.x) / (2 * kPi);
    return {turn < 0 ? turn + 1 : turn, Clamp01(point.Length()), 1};
}

std::shared_ptr<Sprite> MakeWheel(int size) {
    Bitmap wheel(size, size);
    // Half of size - 1 puts the centre between the two middle pixels of an even size: 127.5 for
    // 256.
    const float middle = static_cast<float>(size - 1) / 2;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const Vec2 point{static_cast<float>(x) - middle, static_cast<float>(y) - middle};
            if (point.Length() <= middle) wheel.At(x, y) = Rgba8::From(FromHsv(AtWheel(point / middle)));
        }
    }
    return Sprite::From(Texture::From(std::move(wheel)));
}

// From black to white; the present hue comes from its tint.
std::shared_ptr<Sprite> MakeBrightnessStrip() {
    Bitmap strip(1, 256);
    for (int y = 0; y < strip.height; ++y) {
        const auto grey = static_cast<uint8_t>(y);
        strip.At(0, y) = {grey, grey, grey, 255};
    }
    return Sprite::From(Texture::From(std::move(strip)));
}

}  // namespace

void ColorWheelPicker::OnCreated() {
    if (colorWheelImage) colorWheelImage->SetSprite(MakeWheel(colorWheelTextureSize));
    if (brightnessGradientImage) brightnessGradientImage->SetSprite(MakeBrightnessStrip());
    if (randomColorButton) randomColorButton->Clicked.Subscribe(this, &ColorWheelPicker::RandomizeColor);
    if (brightnessSlider) {
        brightnessSlider->SetRange(0, 1);
        // Moves only the value; hue and saturation stay as the wheel left them.
        brightnessSlider->Changed.Subscribe(this, [this](float value) {
            if (_isRandomizing) return;
            _hsv.v = Clamp01(value);
            ApplyCurrentHsv(true);
        });
    }
    // Comes last, once the slider has its range and the images their sprites, and raises no event.
    SetColor(initialColor, false);
}

// The tween's callbacks hold a bare this, so it must not outlive the component.
void ColorWheelPicker::OnDestroyed() { _random.Kill(); }

void ColorWheelPicker::SetColor(Color color, bool notify) {
    // A colour set during a random run is dropped, not kept for later.
    if (_isRandomizing) return;
    _hsv = ToHsv(color);
    ApplyCurrentHsv(notify);
}

void ColorWheelPicker::ApplyCurrentHsv(bool notify) {
    // Any applied colour uses up the flag, even one set by code, so BrightenFirstPick has to come
    // after SetColor.
    _brightensFirstPick = false;
    // Silently, or the Changed handler would lead straight back here.
    if (brightnessSlider) brightnessSlider->SetSilently(_hsv.v);
    if (brightnessGradientImage) brightnessGradientImage->SetColor(FromHsv({_hsv.h, _hsv.s, 1}));
    if (previewImage) previewImage->SetColor(CurrentColor());
    if (brightnessHandle) brightnessHandle->paint = CurrentColor();
    if (wheelMarker && colorWheelImage) {
        wheelMarker->paint = CurrentColor();
        // By its node: the wheel isn't mirrored where screens are.
        const Vec2 size = Rectangle::Of(colorWheelImage->GetNode())->Size();
        // The reverse of AtWheel: on a wheel of 200 by 300 with saturation 0.5 and hue 0.25, the
        // radius is 50 and the marker sits at (0, 50).
        const float radius = std::min(size.x, size.y) / 2 * _hsv.s, angle = 2 * kPi * _hsv.h;
        wheelMarker->GetNode().SetLocalPosition({radius * std::cos(angle), radius * std::sin(angle)});
    }
    if (notify) onColorChanged.Raise(CurrentColor());
}

// --- the wheel ----------------------------------------------------------------------------------------------------

Vec2 ColorWheelPicker::OnWheel(Vec2 pixel) const {
    // Needs colorWheelImage; OnDrag may rely on it because a drag only starts once OnPointerDown
    // has checked it.
    const Rectangle& wheel = *Rectangle::Of(colorWheelImage->GetNode());
    return wheel.ScreenToLocal(pixel) / (std::min(wheel.Size().x, wheel.Size().y) / 2);
}

void ColorWheelPicker::OnPointerDown(const PointerEvent& event) {
    if (_isRandomizing || !colorWheelImage) return;
    const Vec2 point = OnWheel(event.position);
    // A press in the corners of the image, outside the circle, starts no drag.
    _isDraggingWheel = point.Length() <= 1;
    if (_isDraggingWheel) PickAt(point);
}

void ColorWheelPicker::OnDrag(const PointerEvent& event) {
    // The pointer may leave the circle here; AtWheel then clamps saturation to 1, so the pick
    // follows the rim.
    if (_isDraggingWheel && !_isRandomizing) PickAt(OnWheel(event.position));
}

void ColorWheelPicker::PickAt(Vec2 onWheel) {
    const Hsv picked = AtWheel(onWheel);
    // AtWheel's value is 1 for every point, so it isn't copied; the brightness stays unless this
    // is the marked first pick.
    _hsv.h = picked.h;
    _hsv.s = picked.s;
    if (_brightensFirstPick) _hsv.v = 1;
    ApplyCurrentHsv(true);
}

// --- chance -------------------------------------------------------------------------------------------------------

void ColorWheelPicker::RandomizeColor() {
    if (_isRandomizing) return;
    SetRandomizing(true);
    const auto get = [this] { return Vec3(_hsv.h, _hsv.s, _hsv.v); };
    const auto set = [this](Vec3 hsv) {
        _hsv = {hsv.x, hsv.y, hsv.z};
        // Listeners hear nothing of the colours in between, only the last one.
        ApplyCurrentHsv(false);
    };
    _random = MakeSequence();
    for (int i = 0; i < randomizeSteps; ++i) {
        const Vec3 next{Random::Value(), Random::Range(minRandomSaturation, 1.0f), Random::Range(minRandomValue, 1.0f)};
        // With the defaults, 2 seconds over 12 steps is about 0.17 seconds each.
        const float seconds = randomizeDuration / static_cast<float>(randomizeSteps);
        _random.Append(Animate<Vec3>(seconds, get, set, next).Ease(Easing::InOutSine));
    }
    _random.BoundTo(GetNode())
        .OnComplete([this] {
            // Unlocked before the event, so that a listener's SetColor isn't dropped.
            SetRandomizing(false);
            ApplyCurrentHsv(true);
        })
        .OnEnd([this] { SetRandomizing(false); });
}

void ColorWheelPicker::SetRandomizing(bool randomizing) {
    _isRandomizing = randomizing;
    if (brightnessSlider) brightnessSlider->SetInteractable(!randomizing);
    for (const Ref<Button>& button : buttonsToDisableDuringRandomize) {
        if (button) button->SetInteractable(!randomizing);
    }
}

}  // namespace quenrel
