// Tweens of the UI, and the few motions that everything shares.
#pragma once

#include "Engine/Tween/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Graphic.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

Tween MoveTo(Rectangle& rectangle, Vec2 anchoredPosition, float seconds);
Tween MoveXTo(Rectangle& rectangle, float x, float seconds);
Tween MoveYTo(Rectangle& rectangle, float y, float seconds);
Tween FadeTo(Group& group, float alpha, float seconds);
Tween FadeTo(Graphic& graphic, float alpha, float seconds);
Tween ColorTo(Graphic& graphic, Color color, float seconds);
Tween FillTo(Image& image, float amount, float seconds);
Tween ValueTo(Slider& slider, float value, float seconds);

// From 0.6 of its size to all of it, as buttons, stickers and badges appear.
Tween PopIn(Node& node, float delay = 0);

}  // namespace quenrel
