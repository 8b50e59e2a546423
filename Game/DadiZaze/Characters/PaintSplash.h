#pragma once

#include <vector>

#include "Engine/Base/Fields.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

// Paint that has arrived: a blot bursts, and drops fly off it and fall. Nothing of it is seen before or after.
class PaintSplash : public Component {
public:
    void Play();
    float Duration() const { return _duration; }

    FIELDS(_blot, _drops, _duration, _reach)
    void OnEnabled() override;

private:
    void Throw(Node& drop, float degrees) const;

    Ref<Node> _blot;
    std::vector<Ref<Node>> _drops;
    float _duration = 0.55f;
    float _reach = 2.4f;  // of the quickest drop, in world units
};

}  // namespace quenrel
