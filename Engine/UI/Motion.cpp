/*
 * Turns a wish such as "move there" or "fade to this" into a running tween on a UI component. The
 * functions ending in To hand the target value, a getter and a setter to one template, which
 * starts the tween and ties it to the component and its node. PopIn stands apart: it animates the
 * scale of a node from a fixed start, so it needs no getter.
 */
#include "Engine/UI/Motion.h"

namespace quenrel {

namespace {

constexpr float kPopSeconds = 0.28f, kPopFrom = 0.6f;

// Whoever wants to end it finds it by the component or by its node.
template <class T, class Value>
Tween To(T& object, float seconds, Value to, std::type_identity_t<Value (*)(T&)> get,
         std::type_identity_t<void (*)(T&, Value)> set) {
    const Ref<T> ref(object);
    // The start is handed over as a function, so Animate reads it from the object and callers
    // needn't know it.
    return Animate(
               seconds, [=] { return get(*ref); }, [=](Value value) { set(*ref, value); }, to)
        .BoundTo(object.GetNode())
        .Target(&object);
}

}  // namespace

Tween MoveTo(Rectangle& rectangle, Vec2 to, float seconds) {
    return To(
        rectangle, seconds, to, [](Rectangle& r) { return r.AnchoredPosition(); },
        [](Rectangle& r, Vec2 place) { r.SetAnchoredPosition(place); });
}

// The setter reads the other coordinate anew at each step, so a MoveYTo can run on the same
// rectangle at the same time. MoveTo writes both and would overwrite it.
Tween MoveXTo(Rectangle& rectangle, float x, float seconds) {
    return To(
        rectangle, seconds, x, [](Rectangle& r) { return r.AnchoredPosition().x; },
        [](Rectangle& r, float value) { r.SetAnchoredPosition({value, r.AnchoredPosition().y}); });
}

Tween MoveYTo(Rectangle& rectangle, float y, float seconds) {
    return To(
        rectangle, seconds, y, [](Rectangle& r) { return r.AnchoredPosition().y; },
        [](Rectangle& r, float value) { r.SetAnchoredPosition({r.AnchoredPosition().x, value}); });
}

Tween FadeTo(Group& group, float alpha, float seconds) {
    return To(group, seconds, alpha, [](Group& g) { return g.alpha; }, [](Group& g, float value) { g.alpha = value; });
}

// Red, green and blue are read again at each step and kept. ColorTo writes alpha as well, so the
// two disturb each other on one graphic.
Tween FadeTo(Graphic& graphic, float alpha, float seconds) {
    return To(
        graphic, seconds, alpha, [](Graphic& g) { return g.GetColor().a; },
        [](Graphic& g, float value) { g.SetColor(g.GetColor().WithAlpha(value)); });
}

Tween ColorTo(Graphic& graphic, Color to, float seconds) {
    return To(
        graphic, seconds, to, [](Graphic& g) { return g.GetColor(); }, [](Graphic& g, Color c) { g.SetColor(c); });
}

Tween FillTo(Image& image, float amount, float seconds) {
    return To(
        image, seconds, amount, [](Image& i) { return i.FillAmount(); },
        [](Image& i, float value) { i.SetFillAmount(value); });
}

Tween ValueTo(Slider& slider, float value, float seconds) {
    return To(slider, seconds, value, [](Slider& s) { return s.Value(); }, [](Slider& s, float v) { s.SetValue(v); });
}

Tween PopIn(Node& node, float delay) {
    // Scaled to nothing first, so that the node can't be seen while the delay runs. The tween then
    // starts at 0.6, not at 0.
    node.SetLocalScale({0, 0, 1});
    Tween tween = Animate(
        kPopSeconds,
        [node = Ref<Node>(node)](float scale) {
            if (node) node->SetLocalScale({scale, scale, 1});
        },
        kPopFrom, 1);
    // OutBack overshoots, so the scale passes 1 for a moment before it settles there.
    tween.Ease(Easing::OutBack, 1.7f).Delay(delay).BoundTo(node);
    return tween;
}

}  // namespace quenrel
