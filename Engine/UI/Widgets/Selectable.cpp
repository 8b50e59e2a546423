/*
 * Turns pointer events into a pressed look, clicks and toggled states. SetPressed acts only on a
 * change and has LookPressed animate the card, while Button and Toggle wait for the click and ask
 * again whether they may act. A toggle's Set tells its listeners; SetSilently only moves the mark.
 */
#include "Engine/Tween/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

constexpr float kDownSeconds = 0.06f, kUpSeconds = 0.14f, kUpOvershoot = 1.7f;

// One that moves while its place stays has its card in a child.
Card* CardOf(const Node& widget) {
    if (Card* own = widget.Get<Card>()) return own;
    const Node* face = widget.FindChild("Face");
    return face ? face->Get<Card>() : nullptr;
}

}  // namespace

// A group above can switch off a whole branch, whatever the widget's own flag says.
bool Selectable::IsInteractable() const { return _interactable && Group::Above(&GetNode()).interactable; }

void Selectable::SetInteractable(bool interactable) {
    if (interactable == _interactable) return;
    _interactable = interactable;
    GetNode().Note(Node::kComponents);
    if (!interactable) SetPressed(false);
}

void Selectable::SetPressed(bool pressed) {
    if (pressed == _pressed) return;
    _pressed = pressed;
    LookPressed(pressed);
}

void Selectable::LookPressed(bool pressed) {
    Card* card = CardOf(GetNode());
    if (!card) return;
    // A quick tap lifts the card while it is still sinking. Two tweens would fight over one depth;
    // the new one starts from what is reached, say 0.4.
    KillTweens(card);
    const auto sink = [card = Ref<Card>(card)](float depth) { card->pressed = depth; };
    Tween tween = Animate(pressed ? kDownSeconds : kUpSeconds, sink, card->pressed, pressed ? 1.0f : 0.0f);
    tween.Ease(pressed ? Easing::OutQuad : Easing::OutBack, kUpOvershoot).Unscaled().BoundTo(GetNode()).Target(card);
}

void Selectable::OnPointerDown(const PointerEvent&) { SetPressed(IsInteractable()); }
void Selectable::OnPointerUp(const PointerEvent&) { SetPressed(false); }
void Selectable::OnPointerExit(const PointerEvent&) { SetPressed(false); }
void Selectable::OnPointerCancelled() { SetPressed(false); }

// Sets the card straight, without starting another tween.
void Selectable::OnDisabled() {
    _pressed = false;
    if (Card* card = CardOf(GetNode())) card->pressed = 0;
}

// --- buttons and toggles -------------------------------------------------------------------------------------------

void Button::OnPointerClick(const PointerEvent&) {
    if (IsInteractable()) Clicked.Raise();
}

// Set would return at once, as nothing changes, and leave the mark as it was loaded.
void Toggle::OnCreated() { SetSilently(_isOn); }

void Toggle::OnPointerClick(const PointerEvent&) {
    if (IsInteractable()) Set(!_isOn);
}

void Toggle::Set(bool on) {
    if (on == _isOn) return;
    SetSilently(on);
    Changed.Raise(on);
}

void Toggle::SetSilently(bool on) {
    _isOn = on;
    if (_mark) _mark->SetActive(on);
}

}  // namespace quenrel
