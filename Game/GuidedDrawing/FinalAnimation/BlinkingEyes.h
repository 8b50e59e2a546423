#pragma once

#include "Engine/Scene/Node.h"

namespace quenrel {

// Is on the part of a moving picture that has its eyes.
class BlinkingEyes : public Component {
public:
    void OnCreated() override { _open = GetNode().LocalScale(); }
    void Open() { GetNode().SetLocalScale(_open); }  // until the next frame, for a picture

private:
    Vec3 _open;
};

}  // namespace quenrel
