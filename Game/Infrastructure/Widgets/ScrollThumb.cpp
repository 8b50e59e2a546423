#include "Game/Infrastructure/Widgets/ScrollThumb.h"

namespace quenrel {

void ScrollThumb::OnLateUpdate() {
    if (!_list || !_list->Content()) return;
    const float seen = Clamp01(_list->Viewport()->Size().y / std::max(_list->Content()->Size().y, 1.0f));
    const float below = (1 - seen) * Clamp01(_list->VerticalPosition());
    const Vec2 min{0, below}, max{1, below + seen};
    Rectangle& thumb = *Rectangle::Of(GetNode());
    if (min != thumb.AnchorMin() || max != thumb.AnchorMax()) thumb.SetAnchors(min, max);
}

}  // namespace quenrel
