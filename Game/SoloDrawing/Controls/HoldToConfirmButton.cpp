/*
 * Decides whether a press on the button confirms at once or has to last. Pressing down settles
 * which it is, and every later step goes by that: a direct press confirms on the click, a hold in
 * OnUpdate as soon as the ring is full. Leaving, cancelling and disabling all end in CancelHold,
 * after which only a new press can confirm.
 */
#include "Game/SoloDrawing/Controls/HoldToConfirmButton.h"

#include "Engine/Base/Time.h"
#include "Engine/UI/Motion.h"

namespace quenrel {

namespace {
constexpr float kEmptySeconds = 0.15f;  // for the ring, when the finger lets go too early
}

void HoldToConfirmButton::Construct(std::function<bool()> holdRequiredProvider, std::function<bool()> cancelProvider) {
    // A press under way was judged by the old providers, so it doesn't carry over.
    CancelHold();
    _holdRequiredProvider = std::move(holdRequiredProvider);
    _cancelProvider = std::move(cancelProvider);
}

void HoldToConfirmButton::CancelHold() {
    _press = Press::None;
    if (!_holdProgressFill || _holdProgressFill->FillAmount() == 0) return;
    KillTweens(_holdProgressFill.Get());
    FillTo(*_holdProgressFill, 0, kEmptySeconds).Unscaled();
}

bool HoldToConfirmButton::IsAllowed(PointerKind kind) const {
    switch (kind) {
        case PointerKind::Mouse:
            return _allowMouseWhenHoldRequired;
        case PointerKind::Pen:
            return _allowPenWhenHoldRequired;
        default:
            return _allowTouchHoldWhenHoldRequired;
    }
}

void HoldToConfirmButton::OnPointerDown(const PointerEvent& event) {
    Button::OnPointerDown(event);
    CancelHold();
    if (!IsInteractable()) return;
    const bool isHoldRequired = _holdRequiredProvider && _holdRequiredProvider();
    if (isHoldRequired && !IsAllowed(event.kind)) return;
    // Only touch has to hold. Pen and mouse, where they are allowed, confirm with a click even
    // now.
    _press = isHoldRequired && event.kind == PointerKind::Touch ? Press::Holding : Press::Direct;
    _holdStartTime = Time::UnscaledNow();
}

void HoldToConfirmButton::OnUpdate() {
    if (_press != Press::Holding) return;
    if (!IsInteractable() || (_cancelProvider && _cancelProvider())) return CancelHold();
    const auto held = static_cast<float>(Time::UnscaledNow() - _holdStartTime + kTimeSlack);
    // Half of 0.99 seconds fills half the ring. The lower limit keeps a duration of zero from
    // dividing by zero.
    const float progress = Clamp01(held / std::max(_holdDuration, 0.01f));
    if (_holdProgressFill) {
        // The ring may still be emptying from an earlier press, and that tween would work against
        // the value set here.
        KillTweens(_holdProgressFill.Get());
        _holdProgressFill->SetFillAmount(progress);
    }
    if (progress < 1) return;
    // Reset before the event, so that lifting the finger afterwards doesn't confirm a second time.
    _press = Press::None;
    if (_holdProgressFill) _holdProgressFill->SetFillAmount(0);
    Clicked.Raise();
}

void HoldToConfirmButton::OnPointerClick(const PointerEvent&) {
    // Has to be read before CancelHold, which forgets the press.
    const bool isConfirmed = _press == Press::Direct && IsInteractable();
    CancelHold();
    if (isConfirmed) Clicked.Raise();
}

void HoldToConfirmButton::OnPointerExit(const PointerEvent& event) {
    Button::OnPointerExit(event);
    CancelHold();
}

void HoldToConfirmButton::OnPointerCancelled() {
    Button::OnPointerCancelled();
    CancelHold();
}

void HoldToConfirmButton::OnDisabled() {
    Button::OnDisabled();
    CancelHold();
}

}  // namespace quenrel
