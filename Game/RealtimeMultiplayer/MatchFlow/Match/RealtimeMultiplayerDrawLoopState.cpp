/*
 * Runs the player's side of a live match from entry to hand-over. Enter checks the payload, wires
 * the HUD, the easel and the room events to this state, and then starts drawing after a countdown
 * or, on a rejoin, after the recovery snapshot. From there a finished part goes to the results, a
 * lost connection goes to the lobby, and a confirmed exit goes to the list. These ways out share
 * _match and _recovery, and Exit clears whatever of them was not passed on. Work that awaits holds
 * the token of its visit, so that it stops once the state has been left.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawLoopState.h"

#include <cmath>

#include "Engine/Base/Enums.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/DrawingLibrary/Saving/FinishedDrawing.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Multiplayer/Hud/MatchEmoji.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RealtimeMultiplayerLobbyState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMatchSaver.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawCompleteState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawingResult.h"
#include "Game/Services/Outreach/IAnalyticService.h"
#include "Game/Social/Dialogs/ReportOpponentDialog.h"
#include "Game/SoloDrawing/Controls/DrawingControls.h"

namespace quenrel {

namespace {

const std::string kTag = "[RT Loop] ";
// Start of the DedupKey of each "opponent left" banner. Player 3 gets "net:left:3", and Exit
// passes the bare prefix to DropWaiting.
const std::string kOpponentLeft = "net:left:";

// A disconnect and a plain loss of the room share one DedupKey, so the two count as the same news.
AppNotification ConnectionLostBanner(const char* titleKey, const char* titleFallback, TextArgs args, float seconds) {
    return {
        .DedupKey = "net:disconnected",
        .Type = AppNotificationType::ConnectionLost,
        .Priority = AppNotificationPriority::High,
        .TitleKey = titleKey,
        .TitleFallback = titleFallback,
        .Args = std::move(args),
        .ShowTimeOverride = seconds,
    };
}

TouchType TouchTypeOf(PrimarySource source) {
    switch (source) {
        case PrimarySource::Touch:
            return TouchType::Finger;
        case PrimarySource::Pen:
            return TouchType::Stylus;
        case PrimarySource::Mouse:
            return TouchType::Mouse;
        default:
            return TouchType::Unknown;
    }
}

}  // namespace

// The payload is stored before the first check, because the early ways out still need it:
// OnLeftRoom reads WayBack, and Exit abandons whatever did arrive.
void RealtimeMultiplayerDrawLoopState::Enter(RealtimeMultiplayerDrawLoopPayload payload) {
    const CancelToken left = _visit.Enter();
    _match = std::move(payload);
    if (!_match.EntryPayload.DrawingConfig || !_match.Hud || !_match.GuidedDrawing || !_match.Remotes) {
        LogError(kTag + "Payload is null.");
        return _stateMachine->Enter<MainMenuState>();
    }
    // The room may be gone before the subscriptions below exist, and then no event would report
    // it. So the handler is called directly.
    if (!_realtime->CurrentRoom()) return OnLeftRoom();
    _realtime->OnDisconnectedEvent.Subscribe(this, &RealtimeMultiplayerDrawLoopState::OnDisconnected);
    _realtime->OnLeftRoomEvent.Subscribe(this, &RealtimeMultiplayerDrawLoopState::OnLeftRoom);
    // Must exist before play begins, since BeginGameplaySessionCore and BeginAfterRecoverySnapshot
    // both dereference it.
    _recovery.emplace(*_realtime, *_progressMemory, *_match.GuidedDrawing);
    BindControls(left);
    BindEmoji(left);
    BindOpponents();
    // A returning player gets no countdown. The snapshot decides when drawing can go on.
    if (_match.IsRejoin) return RunSafe(BeginAfterRecoverySnapshot(left), kTag + "Coming back failed");
    _match.Hud->OnCountdownComplete.Subscribe(this, &RealtimeMultiplayerDrawLoopState::BeginGameplaySessionCore);
    _match.Hud->StartCountdown();
}

// Also runs after an Enter that gave up halfway, so it may rely neither on a HUD nor on remotes
// being there.
void RealtimeMultiplayerDrawLoopState::Exit() {
    _visit.Exit();
    IgnoreConnection();
    _realtime->OnEmojiReceived.UnsubscribeAll(this);
    // Goes before _match is emptied, because it was built on _match.GuidedDrawing.
    _recovery.reset();
    _dialogService->HideCurrentDialog();
    _appNotificationService->DropWaiting(kOpponentLeft);
    if (_match.Hud) {  // it is seen a moment longer
        // A countdown that ends after the state was left would otherwise start an easel that
        // _match no longer has.
        _match.Hud->OnCountdownComplete.UnsubscribeAll(this);
        _match.Hud->OnReportButtonPressed.UnsubscribeAll(this);
    }
    // The exchange empties _match first and abandons the old value. After a finished part, Remotes
    // is null and the easel is a blank one, so only the HUD is left to close.
    std::exchange(_match, {}).Abandon(*_drawingFactory);  // what went to the results is not in it
}

// Needs a payload that passed the check in Enter, as DrawingConfig may be null before that.
const std::string& RealtimeMultiplayerDrawLoopState::DrawingId() const {
    return _match.EntryPayload.DrawingConfig->drawingId;
}

// An undone line and a line whose removal was animated both send the same message, so that the
// others' copies of the drawing lose it too. The tools stay locked until BeginGameplaySessionCore.
void RealtimeMultiplayerDrawLoopState::BindControls(CancelToken left) {
    MultiplayerDrawHUD& hud = *_match.Hud;
    auto& controls = hud.GetNode().Add<DrawingControls>();
    controls.Construct(hud, _match, _dialogService, _brushHudService, std::move(left));
    controls.LeaveConfirmed.Subscribe(this, &RealtimeMultiplayerDrawLoopState::ConfirmExitRealtimeSession);
    const auto sendRemoveLine = [this] { _realtime->SendRemoveLine(); };
    controls.LineUndone.Subscribe(this, sendRemoveLine);
    _match.GuidedDrawing->OnRemoveLineAnimated.Subscribe(this, sendRemoveLine);
    _match.GuidedDrawing->DrawCompleted.Subscribe(this, &RealtimeMultiplayerDrawLoopState::OnMyDrawCompleted);
    hud.SetToolsInteractable(false);
}

// --- the others ---------------------------------------------------------------------------------------------------

void RealtimeMultiplayerDrawLoopState::BindEmoji(CancelToken left) {
    MatchEmoji& emoji = _match.Hud->GetNode().Add<MatchEmoji>();
    emoji.Construct(*_match.Hud, _match.EmojiEffects.Get(), _dialogService, nullptr, std::move(left));
    emoji.Sent.Subscribe(this, [this](int emojiId) { _realtime->SendEmoji(emojiId); });
    emoji.UpdateEmojiUI();
    // The room can outlive the HUD node, so the handler keeps a Ref and tests it before use. An
    // emoji is shown only if its sender is a known opponent who has not been reported.
    _realtime->OnEmojiReceived.Subscribe(this, [this, emoji = Ref(&emoji)](int player, int emojiId) {
        const auto isHeard = [&](const RealtimeOpponent& who) { return who.Player == player && !who.IsReported; };
        if (emoji && std::ranges::any_of(_match.Remotes->All(), isHeard)) emoji->ShowReceived(emojiId);
    });
}

// Whoever was added while RealtimeOpponents was constructed raised Changed before anyone listened,
// so the present opponents are shown by hand first. The zero forces the first call to build the
// rows.
void RealtimeMultiplayerDrawLoopState::BindOpponents() {
    _shownOpponents = 0;
    for (const RealtimeOpponent& opponent : _match.Remotes->All()) ShowOpponent(opponent);
    _match.Remotes->Changed.Subscribe(this, &RealtimeMultiplayerDrawLoopState::ShowOpponent);
    _match.Remotes->Left.Subscribe(this, &RealtimeMultiplayerDrawLoopState::OnOpponentLeft);
    _match.Hud->OnReportButtonPressed.Subscribe(this, &RealtimeMultiplayerDrawLoopState::OnReportButtonPress);
}

// Handles both a change to one opponent and a change in their number. With three opponents and
// _shownOpponents at 0, the first call stores 3, builds three rows and calls itself for each;
// those calls find 3 equal to 3 and fill in their row.
void RealtimeMultiplayerDrawLoopState::ShowOpponent(const RealtimeOpponent& opponent) {
    MultiplayerDrawHUD& hud = *_match.Hud;
    // The new count is stored before the recursion. If it were stored afterwards, the inner calls
    // would see a difference again and never end.
    if (const int count = static_cast<int>(_match.Remotes->All().size());
        std::exchange(_shownOpponents, count) != count) {
        hud.ShowProgressBars(count);  // which shows them all as connected
        for (const RealtimeOpponent& each : _match.Remotes->All()) ShowOpponent(each);
        return;
    }
    hud.SetOpponentName(opponent.Index, opponent.Name);
    hud.UpdateOpponentProgress(opponent.Index, opponent.Progress);
    // A reported opponent looks the same in the HUD as one who has left.
    opponent.HasLeft || opponent.IsReported ? hud.MarkOpponentDisconnected(opponent.Index)
                                            : hud.MarkOpponentConnected(opponent.Index);
}

void RealtimeMultiplayerDrawLoopState::OnOpponentLeft(const RealtimeOpponent& opponent) {
    _appNotificationService->Enqueue({
        .DedupKey = kOpponentLeft + std::to_string(opponent.Player),
        .Type = AppNotificationType::Warning,
        .Priority = AppNotificationPriority::High,
        .TitleKey = LocKeys::Multiplayer::OpponentLeft,
        .TitleFallback = "Opponent left the match",
        .Args = {{"name", _localizedTextApplier->WrapLtrIfNeeded(opponent.Name)}},
        .ShowTimeOverride = 2.8f,
    });
}

// A report stays with this game: nothing is sent or stored.
void RealtimeMultiplayerDrawLoopState::OnReportButtonPress() {
    auto* dialog = dynamic_cast<ReportOpponentDialog*>(_dialogService->ShowDialog(Dialogs::ReportDialog));
    if (!dialog) return;
    std::vector<std::string> slots, names;
    for (const RealtimeOpponent& opponent : _match.Remotes->All()) {
        // Those who left or were reported before are not offered. The slots can therefore have
        // gaps, such as "0" and "2", which is why the index travels as text beside the name.
        if (opponent.HasLeft || opponent.IsReported) continue;
        slots.push_back(std::to_string(opponent.Index));
        names.push_back(opponent.Name);
    }
    dialog->SetOpponents(slots, names);
    // The slot is the opponent's Index, which equals the position in All(). Entries are appended
    // and never removed, so it still fits if somebody leaves while the dialog is open. The token
    // guards against an answer that comes after Exit, when Remotes is gone.
    dialog->DrawingReportSubmitted.Subscribe(this, [this, left = _visit.Token()](const std::string& slot) {
        if (!left.IsCancelled()) _match.Remotes->Report(_match.Remotes->All().at(std::stoul(slot)).Player);
    });
}

// --- the start ----------------------------------------------------------------------------------------------------

Task<> RealtimeMultiplayerDrawLoopState::BeginAfterRecoverySnapshot(CancelToken left) {
    // The wait can outlast the visit. After it _match and _recovery may be empty, so the token is
    // tested before either is touched.
    _match.Hud->StartLoadingAnimation();
    co_await _recovery->WaitForSnapshotAsync(left);
    if (left.IsCancelled()) co_return;
    BeginGameplaySessionCore();
    _match.Hud->StopStatusAnimation();
}

// The common start for a countdown and for a rejoin. Resume returns the progress to show, so the
// bar of a returning player need not begin at zero. The tools open only after that.
void RealtimeMultiplayerDrawLoopState::BeginGameplaySessionCore() {
    _match.Start();
    _match.Hud->UpdateDrawingProgress(_recovery->Resume());
    _match.Hud->SetToolsInteractable(true);
    _analyticsService->RealTimeGameStarted(DrawingId());
}

// --- leaving before the end ---------------------------------------------------------------------------------------

void RealtimeMultiplayerDrawLoopState::OnDisconnected(DisconnectCause cause) {
    _match.LineDrawer->Deactivate();  // first, so that the stroke under the finger is kept too
    // Must come before the change of state, because Exit empties _match and with it the steps, the
    // remotes and the clock read here.
    KeepUnfinishedPart();
    ReturnToLobbyForManualRecovery(
        ConnectionLostBanner(LocKeys::Multiplayer::ConnectionLostWithCause, "Connection lost ({cause})",
                             {{"cause", _localizedTextApplier->WrapLtrIfNeeded(std::string(EnumName(cause)))}}, 3.5f));
}

// Called by the room event and by Enter when there is no room. Unlike OnDisconnected it keeps no
// unfinished part, as Enter can call it before anything was drawn.
void RealtimeMultiplayerDrawLoopState::OnLeftRoom() {
    ReturnToLobbyForManualRecovery(
        ConnectionLostBanner(LocKeys::Multiplayer::ConnectionLost, "Connection lost", {}, 3));
}

// For the sketchbook, should the player not come back. A return that breaks off early adds nothing to the last time.
void RealtimeMultiplayerDrawLoopState::KeepUnfinishedPart() {
    StepManager& manager = *_match.GuidedDrawing->StepManager();
    std::vector<Step*> steps = manager.GetCompletedSteps();
    // The step in progress is not among the completed ones, but its strokes count as well.
    if (Step* current = manager.CurrentStep()) steps.push_back(current);
    // Returns without touching SaveUnfinished, so what an earlier visit stored remains. It also
    // covers an empty list, which keeps the division below from dividing by zero.
    if (std::ranges::all_of(steps, [](const Step* step) { return step->Lines.empty(); })) return;
    LivePicture picture{DrawingId(), RealtimeMatchSaver::DrawingsOf(*_match.Remotes),
                        static_cast<int>(std::lrint(_match.SecondsSinceStart()))};
    // Adds up the plain mean over the steps. Similarities of 0.9, 0.6 and 0.3 add 0.3, 0.2 and
    // 0.1, which makes 0.6. The unfinished step weighs as much as the others.
    for (const Step* step : steps) picture.Accuracy += step->Similarity / static_cast<float>(steps.size());
    // Gets an empty token instead of that of the visit, because the snapshot has to go on after
    // this state is left. There is no final animation plan for an unfinished part.
    const Task<std::optional<DrawingData>> ownPart = _finishedDrawingService->TakeSnapshotAsync(
        std::move(steps), std::nullopt, _match.Neon, TouchTypeOf(_match.InputRouter->LastDrawingSource()), {});
    // The closure holds the saver, the task and the picture, but not this state, so it can be run
    // long after _match was emptied.
    _progressMemory->SaveUnfinished = [saver = _saver, ownPart, picture = std::move(picture)] {
        return saver->SaveUnfinishedAsync(ownPart, picture);
    };
}

void RealtimeMultiplayerDrawLoopState::ReturnToLobbyForManualRecovery(AppNotification banner) {
    _appNotificationService->Enqueue(std::move(banner));
    // WayBack is copied and stays in _match until Exit clears it.
    _stateMachine->Enter<RealtimeMultiplayerLobbyState>(MultiplayerLobbyPayload(_match.WayBack));
}

// Used before every deliberate end, so that a connection closing afterwards no longer sends the
// player to the lobby.
void RealtimeMultiplayerDrawLoopState::IgnoreConnection() {
    _realtime->OnDisconnectedEvent.UnsubscribeAll(this);
    _realtime->OnLeftRoomEvent.UnsubscribeAll(this);
}

// From here on there is no coming back, and the next room must find nothing of this one.
void RealtimeMultiplayerDrawLoopState::ForgetMatch() {
    IgnoreConnection();
    // From here on IsCompleting returns true.
    _recovery.reset();
    _lobbyRecovery->Clear();
    _progressMemory->GiveUp();
}

void RealtimeMultiplayerDrawLoopState::ConfirmExitRealtimeSession() {
    _match.Stop();
    ForgetMatch();
    // Only after ForgetMatch: with the handlers still subscribed, switching the network off could
    // be taken for a lost connection and lead to the lobby.
    _realtime->SetNetworkingEnabled(false);
    _stateMachine->Enter<MultiplayerListState>();
}

// --- the end ------------------------------------------------------------------------------------------------------

// A finished part goes to the results and into the sketchbook, whatever the connection does meanwhile.
void RealtimeMultiplayerDrawLoopState::OnMyDrawCompleted(const Lines& lines, float accuracy,
                                                         const std::vector<Step*>& steps) {
    // A part is completed once. A second event would send the stats again and start a second
    // hand-over.
    _match.GuidedDrawing->DrawCompleted.UnsubscribeAll(this);
    _match.LineDrawer->Deactivate();  // the view can still be moved
    ForgetMatch();
    // The duration is rounded to whole seconds, so 61.4 becomes 61 and 61.7 becomes 62.
    const DrawStatsDTO stats{
        .accuracy = accuracy,
        .durationSec = static_cast<int>(std::lrint(static_cast<float>(_match.SecondsSinceStart()))),
        .lineCount = static_cast<int>(lines.size()),
        .actorNumber = _realtime->LocalPlayer().Number};
    // The plan goes out before the stats, because a receiver starts the final animation as soon as
    // the stats arrive.
    if (_match.FinalAnimationPlan) _realtime->SendFinalAnimationPlan(&*_match.FinalAnimationPlan);
    _realtime->SendDrawStats(stats);
    _analyticsService->RealTimeGameFinished(DrawingId());
    RunSafe(OnMyDrawCompletedAsync(lines, stats, steps), kTag + "Completing the drawing failed");
}

// Takes the lines and steps by value: the references given to OnMyDrawCompleted need not live
// until the snapshot is done.
Task<> RealtimeMultiplayerDrawLoopState::OnMyDrawCompletedAsync(Lines lines, DrawStatsDTO stats,
                                                                std::vector<Step*> steps) {
    const CancelToken left = _visit.Token();
    _match.Hud->Lock();
    _match.Hud->Close();
    std::optional<DrawingData> snapshot =
        co_await _finishedDrawingService->TakeSnapshotAsync(std::move(steps), _match.FinalAnimationPlan, _match.Neon,
                                                            TouchTypeOf(_match.InputRouter->LastDrawingSource()), left);
    // Once the state has been left, _match is empty and there is nothing to hand over.
    left.ThrowIfCancelled();
    // The remotes live on in the results and keep raising events, so this state has to let go of
    // them itself. On the other ways out they are destroyed with _match.
    _match.Remotes->Changed.UnsubscribeAll(this);
    _match.Remotes->Left.UnsubscribeAll(this);
    // The reference to the base limits the exchange to the easel part. EntryPayload and Hud stay
    // in _match, so DrawingId() below still works and Exit can still reach the HUD.
    Easel& easel = _match;
    _stateMachine->Enter<RealtimeMultiplayerDrawCompleteState>(
        RealtimeMultiplayerDrawingResult{std::exchange(easel, {}), stats.actorNumber, stats, std::move(lines),
                                         std::move(snapshot), std::move(_match.Remotes), DrawingId()});
}

}  // namespace quenrel
