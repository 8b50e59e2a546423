/*
 * Lets a node in the world do the moving and a label on a separate canvas do the showing. Show
 * tweens the node's scale and height and the label's alpha; OnLateUpdate carries the node's place
 * and scale over to the label. When the sequence ends the node is destroyed, and OnDestroyed takes
 * the canvas with it.
 */
#include "Game/DadiZaze/Characters/DamagePopup.h"

#include "Engine/UI/Motion.h"

namespace quenrel {

void DamagePopup::OnCreated() {
    if (!_sign) return;
    _canvas = _sign->Instantiate();
    _text = _canvas->GetBelow<Label>();
}

// The canvas is no child of this node and would otherwise stay behind.
void DamagePopup::OnDestroyed() {
    if (_canvas) _canvas->Destroy();
}

void DamagePopup::Show(int amount) {
    if (!_text) return;
    Node& node = GetNode();
    _text->SetText("-" + std::to_string(amount));
    _text->SetColor(_text->GetColor().WithAlpha(0));
    KillTweens(&node);
    node.SetLocalScale({});
    MakeSequence()
        .Append(ScaleTo(node, _popScale, _popInTime).Ease(Easing::OutBack))
        .Join(FadeTo(*_text, 1, _popInTime))
        .Append(MoveTo(node, node.LocalPosition() + Vec3{0, _moveY, 0}, _lifeTime).Ease(Easing::OutQuad))
        .Join(FadeTo(*_text, 0, _lifeTime).Ease(Easing::InCubic))  // readable for most of its way
        .BoundTo(node)
        .OnComplete([&node] { node.Destroy(); });
}

void DamagePopup::OnLateUpdate() {
    const Camera* camera = Camera::Main();
    if (!_text || !camera) return;
    const Vec2 pixel = camera->WorldToScreen(GetNode().Position());
    _text->GetNode().SetPosition({pixel.x, pixel.y, 0});
    _text->GetNode().SetLocalScale(GetNode().LocalScale());
}

}  // namespace quenrel
