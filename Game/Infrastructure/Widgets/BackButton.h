#pragma once

#include "Engine/Scene/World.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

// Leads to the scene "MainScreen", past the state machine. The game has no such scene: its screens have plain buttons,
// and this one is only for trying out scenes beside it.
class BackButton : public Component {
public:
    void OnStarted() override {
        if (Button* button = GetNode().Get<Button>()) {
            button->Clicked.Subscribe(this, [] { RunSafe(World::Current().LoadScene("MainScreen"), "[BackButton]"); });
        }
    }
};

}  // namespace quenrel
