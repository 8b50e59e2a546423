// The dot under the pointer, as wide as the brush and in its colour.
#pragma once

#include "Engine/Base/Fields.h"
#include "Engine/Graphics/Renderer.h"

namespace quenrel {

class DotCursorController : public Component {
public:
    FIELDS(_dot)

    void Show(float size, Color color);
    void Move(Vec2 worldPos);
    void Hide();

private:
    Ref<SpriteRenderer> _dot;
};

}  // namespace quenrel
