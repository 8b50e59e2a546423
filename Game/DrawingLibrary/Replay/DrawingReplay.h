/*
 * Declares the replay's button panel: Construct links the buttons to the public events, and a
 * listener leaves them all at once through UnsubscribeAll.
 */
#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Widgets/SafeAreaFilter.h"

namespace quenrel {

// The four buttons around a replay.
class DrawingReplay : public Component {
public:
    // Handlers are removed by the owner they were subscribed with.
    Event<> BackButtonClick, ShareButtonClick, SkipButtonClick, ReplayButtonClick;

    void Construct();
    void UnsubscribeAll(const void* owner);

    FIELDS(_safeAreaFilter, _backButton, _shareButton, _skipButton, _replayButton)

private:
    Ref<SafeAreaFilter> _safeAreaFilter;
    Ref<Button> _backButton, _shareButton, _skipButton, _replayButton;
};

}  // namespace quenrel
