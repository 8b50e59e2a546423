#pragma once

#include "Engine/Platform/System.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

// For the scenes in which one draws: a child may look at a picture for a long while.
class KeepScreenOn : public Component {
public:
    void OnEnabled() override { ScreenSaver::KeepOff(); }
    void OnDisabled() override { ScreenSaver::Allow(); }
};

}  // namespace quenrel
