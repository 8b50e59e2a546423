#include "Engine/UI/Motion.h"

namespace quenrel {

namespace {

constexpr float kPopSeconds = 0.28f, kPopFrom = 0.6f;

// From where it stands when the tween starts; nothing happens to what has gone meanwhile.
template <class T, class Get, class Set>
Tween To(T& object, float seconds, float to, Get get, Set set) {
    const Ref<T> ref(object);
    Tween tween = Animate(
        seconds, [ref, get, to] { return ref ? get(*ref) : to; },
        [ref, set](float value) {
            if (ref) set(*ref, value);
        },
        to);
    tween.BoundTo(object.GetNode()).Target(&object);
    return tween;
}

}  // namespace

Tween MoveTo(Rectangle& rectangle, Vec2 to, float seconds) {
    // One value runs from start to end, the place lies between the two.
    const auto from = std::make_shared<std::optional<Vec2>>();
    return To(
        rectangle, seconds, 1, [](Rectangle&) { return 0.0f; },
        [from, to](Rectangle& r, float t) {
            if (!*from) *from = r.AnchoredPosition();
            r.SetAnchoredPosition(Lerp(**from, to, t));
        });
}

Tween MoveXTo(Rectangle& rectangle, float x, float seconds) {
    return To(
        rectangle, seconds, x, [](Rectangle& r) { return r.AnchoredPosition().x; },
        [](Rectangle& r, float value) {
            r.SetAnchoredPosition({value, r.AnchoredPosition().y});
        });
}

Tween MoveYTo(Rectangle& rectangle, float y, float seconds) {
    return To(
        rectangle, seconds, y, [](Rectangle& r) { return r.AnchoredPosition().y; },
        [](Rectangle& r, float value) {
            r.SetAnchoredPosition({r.AnchoredPosition().x, value});
        });
}

Tween FadeTo(Group& group, float alpha, float seconds) {
    return To(
        group, seconds, alpha, [](Group& g) { return g.alpha; }, [](Group& g, float value) { g.alpha = value; });
}

Tween FadeTo(Graphic& graphic, float alpha, float seconds) {
    return To(
        graphic, seconds, alpha, [](Graphic& g) { return g.GetColor().a; },
        [](Graphic& g, float value) { g.SetColor(g.GetColor().WithAlpha(value)); });
}

Tween ColorTo(Graphic& graphic, Color to, float seconds) {
    const auto from = std::make_shared<std::optional<Color>>();
    return To(
        graphic, seconds, 1, [](Graphic&) { return 0.0f; },
        [from, to](Graphic& g, float t) {
            if (!*from) *from = g.GetColor();
            g.SetColor(Lerp(**from, to, t));
        });
}

Tween FillTo(Image& image, float amount, float seconds) {
    return To(
        image, seconds, amount, [](Image& i) { return i.FillAmount(); },
        [](Image& i, float value) { i.SetFillAmount(value); });
}

Tween ValueTo(Slider& slider, float value, float seconds) {
    return To(
        slider, seconds, value, [](Slider& s) { return s.Value(); }, [](Slider& s, float v) { s.SetValue(v); });
}

Tween PopIn(Node& node, float delay) {
    node.SetLocalScale({0, 0, 1});
    Tween tween = Animate(
        kPopSeconds,
        [node = Ref<Node>(node)](float scale) {
            if (node) node->SetLocalScale({scale, scale, 1});
        },
        kPopFrom, 1);
    tween.Ease(Easing::OutBack, 1.7f).Delay(delay).BoundTo(node);
    return tween;
}

}  // namespace quenrel
