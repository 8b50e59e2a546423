#pragma once

#include "Engine/Scene/Template.h"
#include "Engine/UI/Graphic.h"

namespace quenrel {

// A number that pops up over a character, rises and is gone. Letters exist only on canvases, so the number stands on a
// sign of its own, which follows this node's place and size in the world.
class DamagePopup : public Component {
public:
    void Show(int amount);

    FIELDS(_sign, _popScale, _popInTime, _moveY, _lifeTime)
    void OnCreated() override;
    void OnLateUpdate() override;
    void OnDestroyed() override;

private:
    TemplateRef _sign;  // a canvas with a label below it
    float _popScale = 1, _popInTime = 0.25f, _moveY = 2, _lifeTime = 1.2f;
    Ref<Node> _canvas;
    Ref<Label> _text;
};

}  // namespace quenrel
