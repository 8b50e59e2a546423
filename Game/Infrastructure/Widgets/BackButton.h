#pragma once

#include "Engine/Scene/World.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

// Leads to the scene "MainScreen", past the state machine: only for trying out scenes that have one.
class BackButton : public Component {
public:
    void OnStarted() override {
        if (Button* button = GetNode().Get<Button>()) {
            button->Clicked.Subscribe(this, [] { RunSafe(World::Current().LoadScene("MainScreen"), "[BackButton]"); });
        }
    }
};

}  // namespace quenrel
