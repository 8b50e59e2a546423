// A stroke with an effect is built and painted anew frame by frame, so a page can't have any number of them: what is
// drawn when enough ink moves already rests. That depends on the strokes and their order alone, and a drawing moves the
// same way wherever it is shown.
#pragma once

#include "Engine/Scene/Component.h"

namespace quenrel {

// Is on every stroke that moves.
class MovingInk : public Component {
public:
    static bool IsEnough();

    void OnCreated() override;
    void OnDestroyed() override;

private:
    float _length = 0;
};

}  // namespace quenrel
