/*
 * Passes the clicks of the replay's buttons on as events of its own, so that listeners needn't
 * know the buttons. A button that isn't set is skipped, and its event is then not raised from
 * here.
 */
#include "Game/DrawingLibrary/Replay/DrawingReplay.h"

namespace quenrel {

void DrawingReplay::Construct() {
    if (_backButton) _backButton->Clicked.Subscribe(this, [this] { BackButtonClick.Raise(); });
    if (_shareButton) _shareButton->Clicked.Subscribe(this, [this] { ShareButtonClick.Raise(); });
    if (_skipButton) _skipButton->Clicked.Subscribe(this, [this] { SkipButtonClick.Raise(); });
    if (_replayButton) _replayButton->Clicked.Subscribe(this, [this] { ReplayButtonClick.Raise(); });
    if (_safeAreaFilter) _safeAreaFilter->ForceRefresh();
}

void DrawingReplay::UnsubscribeAll(const void* owner) {
    // Drops the owner's handlers from the four events; the links from the buttons stay.
    for (Event<>* click : {&BackButtonClick, &ShareButtonClick, &SkipButtonClick, &ReplayButtonClick}) {
        click->UnsubscribeAll(owner);
    }
}

}  // namespace quenrel
