// The moderator's screen: a queue of uploads, each replayed beside its facts and warnings. A decision changes the
// item's status and is told; nothing is stored or sent. Nothing is approved that wasn't seen as children will see it.
#pragma once

#include "Game/Tools/Downloads/FirebaseDownloader.h"
#include "Game/Tools/Replay/MatchReplay.h"
#include "Game/Tools/Replay/ReplayScreen.h"

namespace quenrel {

class ModerationTester : public ReplayScreen {
public:
    Ref<FirebaseDownloader> downloader;
    Ref<MatchReplay> matchReplay;  // without one, an approval is taken at once
    Ref<Button> loadButton, approveButton, rejectButton, skipButton, replayButton, previousButton, nextButton;
    bool autoLoadCachedOnStart = true, autoPlayAfterItemsLoaded = true;
    FIELDS_OF_BASE(ReplayScreen, downloader, matchReplay, loadButton, approveButton, rejectButton, skipButton,
                   replayButton, previousButton, nextButton, autoLoadCachedOnStart, autoPlayAfterItemsLoaded)

    Event<const ModerationDrawingItem&> OnCurrentItemChanged;
    Event<const ModerationDrawingItem&, ModerationStatus> OnDecisionSubmitted;

    void OnCreated() override;
    void OnStarted() override;

    const ModerationItems& Items() const { return _items; }
    int ItemsCount() const { return static_cast<int>(_items.size()); }
    int CurrentIndex() const { return _currentIndex; }
    bool HasCurrent() const { return _currentIndex < ItemsCount(); }
    const ModerationDrawingItem* CurrentItem() const { return HasCurrent() ? &_items[_currentIndex] : nullptr; }

    void LoadFromFirebase();  // what comes replaces the queue
    void SetItems(ModerationItems items, bool playFirst);
    void AddItems(ModerationItems items, bool playIfEmpty);
    void ClearQueue();

    void ShowCurrent();  // puts it in review again, whatever was decided
    void ReplayCurrent() { ShowCurrent(); }
    void NextDrawing();
    void PreviousDrawing();

    // The buttons for these rest until a drawing has been shown for a second.
    void ApproveCurrent();  // the first time, it is only shown as in a match
    void RejectCurrent() { SubmitDecisionAndAdvance(ModerationStatus::Rejected); }
    void SkipCurrent() { SubmitDecisionAndAdvance(ModerationStatus::Skipped); }

private:
    void SubmitDecisionAndAdvance(ModerationStatus status);
    void AdvanceAfterDecision();
    void ShowAsInMatch();
    void ShowNothing();
    void UpdateCurrentInfoOnly();
    std::string BuildStatusText(const ModerationDrawingItem& item) const;
    void UpdateStatusText(const std::string& text);
    void RefreshUiState();

    ModerationItems _items;
    int _currentIndex = 0;
    RoutineHandle _look;  // that the moderator takes before deciding
};

}  // namespace quenrel
