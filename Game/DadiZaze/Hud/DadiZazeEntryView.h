#pragma once

#include "Engine/UI/Widgets.h"

namespace quenrel {

// The battle's tile in the main menu.
class DadiZazeEntryView : public Component {
public:
    Event<> Click;

    FIELDS(_playButton)
    void OnCreated() override {
        if (_playButton) _playButton->Clicked.Subscribe(this, [this] { Click.Raise(); });
    }

private:
    Ref<Button> _playButton;
};

}  // namespace quenrel
