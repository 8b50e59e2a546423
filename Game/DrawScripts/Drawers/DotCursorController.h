// The tip of the brush: a dot under the pointer while it draws.
#pragma once

#include <string_view>

#include "Engine/Graphics/Renderer.h"

namespace quenrel {

class DotCursorController : public Component {
public:
    void Show(float size, Color color);
    // Right beside the live stroke in the drawing order it costs no kept picture of its own.
    void SetSorting(std::string_view layer, int order);
    void Move(Vec2 worldPos);
    void Hide();

    void OnCreated() override;

private:
    Ref<LineRenderer> _dot;  // two round caps and next to nothing between them: sharp at any zoom
};

}  // namespace quenrel
