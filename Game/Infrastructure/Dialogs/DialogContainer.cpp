/*
 * Keeps the dialog layer across scene loads and fades its veil out before destroying the node. A
 * missing veil is logged, and closing then still works.
 */
#include "Game/Infrastructure/Dialogs/DialogContainer.h"

#include "Engine/Base/Log.h"
#include "Engine/Tween/Tween.h"

namespace quenrel {

void DialogContainer::OnCreated() {
    if (!_background) LogError("[DialogContainer] The veil behind the dialogs is missing");
    GetNode().SurviveSceneLoads();
}

void DialogContainer::PlayCloseAnimation() {
    if (_background) _background->catchesPointer = false;  // a stroke begun now would be lost whole
    // Starts from the present alpha, so a veil that isn't fully opaque doesn't jump.
    const float alpha = _background ? _background->alpha : 0;
    const auto fade = [this](float value) {
        if (_background) _background->alpha = value;
    };
    Animate(_animationDuration, fade, alpha, 0).Ease(Easing::InOutQuad).BoundTo(GetNode()).OnComplete([this] {
        LogInfo("Dialog closed and destroyed.");
        GetNode().Destroy();
    });
}

}  // namespace quenrel
