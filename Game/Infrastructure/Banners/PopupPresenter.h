#pragma once

#include <functional>
#include <vector>

#include "Engine/Base/Fields.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

// What banners and toasts share: views that fly in from beyond the edge, stay a while, fly off and are used again.
class PopupPresenter : public Component {
public:
    FIELDS(_poolRoot, _showTime, _flyDistance, _overshoot)

protected:
    virtual Node* CreateView() = 0;  // below the pool's root
    void WarmUp(int views);
    Node* TakeView();  // one that is at home, or a new one
    // From above its place (1) or below it (-1).
    void Fly(Node& view, float from, float showTime, std::function<void()> onGone);

    Ref<Node> _poolRoot;
    float _showTime = 2.5f;  // seconds between the two flights
    float _flyDistance = 220;
    float _overshoot = 30;

private:
    std::vector<Ref<Node>> _pool;
};

}  // namespace quenrel
