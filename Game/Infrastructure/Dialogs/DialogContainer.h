#pragma once

#include "Engine/Scene/Node.h"
#include "Engine/UI/Canvas.h"

namespace quenrel {

// The layer that dialogs stand on, over a veil. It stays while a state changes scenes under an open dialog.
class DialogContainer : public Component {
public:
    Node* Container() const { return _container.Get(); }
    void PlayCloseAnimation();  // then the layer is gone, with everything on it

    void OnCreated() override;

    FIELDS(_background, _container, _animationDuration)

private:
    Ref<Group> _background;
    Ref<Node> _container;
    float _animationDuration = 0.5f;
};

}  // namespace quenrel
