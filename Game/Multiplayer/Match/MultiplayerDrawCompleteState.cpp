/*
 * Presents the outcome of a drawn match, settles who has won and leads back to the list. Entering
 * opens the screen and sorts the opponents into finished and pending; a finished one has its
 * accuracy adjusted and shown, and once none is pending the player is placed, the achievements are
 * counted and a review may be requested. The upload of the player's drawing runs alongside and
 * does not hold this up. `_result`, `_hud` and the pending indexes are shared by the callbacks,
 * and Exit resets them for the next visit.
 */
#include "Game/Multiplayer/Match/MultiplayerDrawCompleteState.h"

#include "Engine/Async/Workers.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Multiplayer/Match/MatchJudging.h"
#include "Game/Multiplayer/Results/MatchResultScreen.h"
#include "Game/Multiplayer/Storage/IFirebaseMultiplayerService.h"
#include "Game/Multiplayer/Storage/RemoteDrawingWriter.h"
#include "Game/Services/Device/IRemoteConfigService.h"
#include "Game/Services/Outreach/IAnalyticService.h"
#include "Game/Services/Outreach/IInAppReviewService.h"

namespace quenrel {

namespace {

constexpr double kAdTimeLimit = 45;
constexpr float kPrecisionWinAccuracy = 0.95f;

void Warn(const std::string& what, const std::exception& error) {
    LogWarning("[MultiplayerDrawCompleteState] " + what + ": " + error.what());
}

// From their records, since most are still to be drawn.
std::vector<Bounds> StrokesOf(const std::vector<MultiplayerOpponentResult>& ghosts) {
    std::vector<Bounds> strokes;
    for (const MultiplayerOpponentResult& ghost : ghosts) {
        // A ghost without a record adds no bounds.
        if (ghost.HasData()) AddBoundsOf(ghost.Data->Lines, strokes);
    }
    return strokes;
}

}  // namespace

MultiplayerDrawCompleteState::MultiplayerDrawCompleteState(StateMachine* stateMachine, MatchResultScreen* screen,
                                                           IAnalyticService* analyticsService,
                                                           IInAppReviewService* inAppReviewService,
                                                           IRemoteConfigService* remoteConfigService,
                                                           IFirebaseMultiplayerService* firebaseMultiplayerService,
                                                           IProgressService* progressService)
    : _stateMachine(stateMachine),
      _screen(screen),
      _analyticsService(analyticsService),
      _inAppReviewService(inAppReviewService),
      _remoteConfigService(remoteConfigService),
      _firebaseMultiplayerService(firebaseMultiplayerService),
      _progressService(progressService) {}

void MultiplayerDrawCompleteState::Enter(MultiplayerDrawingResult drawingResult) {
    _visit.Enter();
    _result = std::move(drawingResult);
    const RemoteDrawingData& mine = _result.LocalDrawingData;
    // The opponents' strokes are passed along at opening, so the screen knows their extent before
    // the replays have finished.
    _hud = _screen->Open(
        _result, {_result.Lines, mine.Accuracy, mine.DrawingDurationSeconds, static_cast<int>(mine.Lines.size())},
        StrokesOf(_result.Opponents));
    if (_hud) {
        _hud->MenuButtonClick.Subscribe(this, &MultiplayerDrawCompleteState::OnMenuButtonClick);
    } else {
        LogError("[MultiplayerDrawCompleteState] Failed to create MultiplayerDrawCompleteHUD");
    }
    // Comes after the opening of the HUD, because opponents that have finished already put their
    // figures on it at once.
    BeginAwaitingOpponentResults();
    RunSafe(UploadPlayerDrawingSafe(), "[MultiplayerDrawCompleteState]");
    _analyticsService->LogMultiplayerDrawingCompleted(_result.DrawingId, mine.DrawingDurationSeconds, mine.Accuracy);
    // Kept for last: leaving leads to Exit, which empties `_result`, and `mine` refers into it.
    if (!_hud) GoMenuNow();  // there is no button to leave by
}

void MultiplayerDrawCompleteState::Exit() {
    _visit.Exit();
    // Cleared so that the menu button works again on the next visit.
    _leavingToMenu = false;
    _screen->Close();
    _result.Stop();
    // Has to run before `_result` is emptied, since it finds the subscriptions through the
    // opponents stored there.
    StopAwaitingOpponentResults();
    if (_hud) _hud->MenuButtonClick.UnsubscribeAll(this);
    _hud = nullptr;  // goes with the scene, like strokes and ghosts
    _result = {};
}

// It goes on when the player leaves, so it takes along all that it needs.
Task<> MultiplayerDrawCompleteState::UploadPlayerDrawingSafe() {
    const std::string drawingId = _result.DrawingId;
    const int partIndex = _result.PartIndex;
    if (drawingId.empty()) co_return;
    try {
        // The record is copied into the task, so the writing does not depend on `_result`, which
        // Exit may empty meanwhile.
        std::string json =
            co_await Background([record = _result.LocalDrawingData] { return WriteRemoteDrawing(record); });
        co_await _firebaseMultiplayerService->UploadPlayerDrawing(drawingId, partIndex, std::move(json));
    } catch (const Cancelled&) {
    } catch (const std::exception& error) {
        // A failed upload costs a warning and nothing else; the result on screen stands.
        Warn("UploadPlayerDrawing failed", error);
    }
}

// --- who has won --------------------------------------------------------------------------------------------------

void MultiplayerDrawCompleteState::BeginAwaitingOpponentResults() {
    for (const MultiplayerOpponentResult& opponent : _result.Opponents) {
        if (opponent.IsReplayCompleted()) {
            ApplyOpponentAdjustedData(opponent);
        } else {
            _pendingOpponentIndexes.insert(opponent.Index);
            opponent.SubscribeReplayCompleted(this, &MultiplayerDrawCompleteState::OnReplayCompleted);
        }
    }
    // With no opponents, or with all of them finished before the player, no callback will come to
    // do this later.
    if (_pendingOpponentIndexes.empty()) FinalizeResultPresentation();
}

void MultiplayerDrawCompleteState::StopAwaitingOpponentResults() {
    for (const MultiplayerOpponentResult& opponent : _result.Opponents) {
        opponent.UnsubscribeReplayCompleted(this, &MultiplayerDrawCompleteState::OnReplayCompleted);
    }
    // Once the set is empty, a completion that still arrives is ignored by OnReplayCompleted.
    _pendingOpponentIndexes.clear();
}

void MultiplayerDrawCompleteState::OnReplayCompleted(int index, std::shared_ptr<RemoteDrawingData> data) {
    // A repeated or late report finds its index gone and stops here. Otherwise the match could be
    // finalized twice and the achievements counted twice.
    if (_pendingOpponentIndexes.erase(index) == 0) return;
    // The search is bound to succeed: an index gets into the pending set only from this same list
    // of opponents.
    MultiplayerOpponentResult& opponent =
        *std::ranges::find(_result.Opponents, index, &MultiplayerOpponentResult::Index);
    // The record must be set before the adjustment, which does nothing for an opponent without
    // data.
    opponent.SetData(std::move(data));
    ApplyOpponentAdjustedData(opponent);
    if (_pendingOpponentIndexes.empty()) FinalizeResultPresentation();
}

void MultiplayerDrawCompleteState::ApplyOpponentAdjustedData(const MultiplayerOpponentResult& opponent) {
    if (!opponent.HasData()) return;
    RemoteDrawingData& record = *opponent.Data;
    // So a count of 1 still means the first drawing, and from 2 on the narrower margin applies.
    const bool isFirstDrawing = _progressService->GetCompletedDrawingsCount() < 2;  // this one is counted already
    // The adjusted value overwrites the recorded one, so the HUD and the final placing use the
    // same figure. In a later drawing, 0.8 against 0.81 with a seed divisible by 3 leaves the
    // ghost at 0.799. Adjusting again would change nothing, as the ghost is no longer ahead.
    record.Accuracy = FromAccMilli(AdjustReplayAccMilliIfCloseLoss(
        ToAccMilli(_result.LocalDrawingData.Accuracy), ToAccMilli(record.Accuracy),
        BuildDeterministicSeed(_result.DrawingId, opponent.Index, _result.PartIndex), isFirstDrawing));
    // Tested only after the adjustment, since the placing needs the new accuracy even without a
    // HUD.
    if (!_hud) return;
    _hud->SetOpponentStats(opponent.Index, opponent.ResolvedName(), record.Accuracy, record.DrawingDurationSeconds);
}

void MultiplayerDrawCompleteState::FinalizeResultPresentation() {
    std::vector<int> ghosts;
    for (const MultiplayerOpponentResult& opponent : _result.Opponents) {
        // Opponents without a record are left out of the placing, so they neither raise nor lower
        // the player's place.
        if (opponent.HasData()) ghosts.push_back(ToAccMilli(opponent.Data->Accuracy));
    }
    const Standing standing = StandingAmong(ToAccMilli(_result.LocalDrawingData.Accuracy), ghosts);
    // Against ghosts at 900, 800 and 100, a player at 800 is second without a result, so the place
    // is shown instead. With no ghost records, neither is shown.
    if (_hud && standing.Result) {
        _hud->ShowResult(*standing.Result);
    } else if (_hud && !ghosts.empty()) {
        _hud->ShowPlace(standing.Place);
    }
    // A shared first place counts as well: 800 against a lone ghost at 800 is a draw on screen and
    // place 1 here.
    const bool isWinner = standing.Place == 1;
    UpdateBattleAchievements(isWinner);
    TryRequestReviewIfNeeded(isWinner);
}

void MultiplayerDrawCompleteState::UpdateBattleAchievements(bool isWinner) {
    _progressService->IncrementArtBattlePlayed();
    if (!isWinner) return;
    _progressService->IncrementArtBattleWin();
    // Three opponents and the player make four. The opponents are counted here whether or not they
    // have a record.
    if (_result.Opponents.size() >= 3) _progressService->IncrementArtBattle4PWin();
    // Compares the accuracy before rounding, so 0.9499 falls short although it would round to 950
    // thousandths.
    if (_result.LocalDrawingData.Accuracy >= kPrecisionWinAccuracy) _progressService->IncrementPrecision95Win();
}

void MultiplayerDrawCompleteState::TryRequestReviewIfNeeded(bool isWinner) {
    try {
        // Called for losers too, with the outcome passed along. An exception ends as a warning, so
        // a failed request cannot disturb the result.
        _inAppReviewService->TryRequestReview({.Trigger = ReviewTrigger::MultiplayerVictory,
                                               .CompletedDrawings = _progressService->GetCompletedDrawingsCount(),
                                               .Accuracy = _result.LocalDrawingData.Accuracy,
                                               .IsWinner = isWinner,
                                               .HasPendingAd = false,
                                               .HasBlockingExternalUi = false});
    } catch (const std::exception& error) {
        Warn("TryRequestReviewIfNeeded failed", error);
    }
}

// --- leaving ------------------------------------------------------------------------------------------------------

// Who leaves before the last ghost has finished has neither won nor lost.
void MultiplayerDrawCompleteState::OnMenuButtonClick() {
    // A second click while the advert is being prepared or shown must not start the leaving again.
    if (std::exchange(_leavingToMenu, true)) return;
    // From here on, no replay that finishes during the advert can settle the match or count it
    // towards the achievements.
    StopAwaitingOpponentResults();
    for (const MultiplayerOpponentResult& opponent : _result.Opponents) opponent.PauseReplayForAd();
    // No null check is needed, because this handler is subscribed only when the HUD exists and is
    // removed before the pointer is cleared.
    _hud->SetMenuInteractable(false);
    _hud->ShowBlockingOverlay(true);

    const int threshold = _remoteConfigService->GetInt("InterstitialAdDrawingsThreshold", 3);
    // With a threshold of 3, counts of 0 to 2 go straight to the list, and the advert comes from 3
    // on.
    if (_progressService->GetCompletedDrawingsCount() < threshold) return GoMenuNow();
    RunSafe(ShowMenuAdAndGoMenuAsync(_visit.Token()), "[MultiplayerDrawCompleteState] ShowMenuAdAndGoMenuAsync failed");
}

Task<> MultiplayerDrawCompleteState::ShowMenuAdAndGoMenuAsync(CancelToken left) {
    co_await _screen->ShowLeaveAdAsync(left, kAdTimeLimit);
    // If the state was left in some other way during the advert, this keeps the old coroutine from
    // switching to the list afterwards.
    left.ThrowIfCancelled();
    GoMenuNow();
}

void MultiplayerDrawCompleteState::GoMenuNow() {
    // Enter also comes here when the HUD could not be created, hence the test.
    if (_hud) _hud->ShowBlockingOverlay(false);
    _stateMachine->Enter<MultiplayerListState>();
}

}  // namespace quenrel
