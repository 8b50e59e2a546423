#pragma once

#include "Engine/Async/Routine.h"
#include "Engine/Async/Waits.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

// For buttons that decide on what has just come on the screen: a double click would decide on the next one, unseen.
inline Routine RestAWhile(std::vector<Ref<Button>> buttons) {
    const auto setInteractable = [&](bool interactable) {
        for (const Ref<Button>& button : buttons) {
            if (button) button->SetInteractable(interactable);
        }
    };
    setInteractable(false);
    co_await Seconds{1};
    setInteractable(true);
}

}  // namespace quenrel
