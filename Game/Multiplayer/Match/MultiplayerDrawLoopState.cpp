#include "Game/Multiplayer/Match/MultiplayerDrawLoopState.h"

#include "Game/Achievement/Player/IProfileService.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/DrawingLibrary/Saving/FinishedDrawing.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Multiplayer/Hud/MatchEmoji.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Multiplayer/Match/MultiplayerDrawCompleteState.h"
#include "Game/Services/Outreach/IAnalyticService.h"
#include "Game/Social/Dialogs/ReportOpponentDialog.h"
#include "Game/SoloDrawing/Controls/DrawingControls.h"

namespace quenrel {

namespace {

AppNotification OpponentsNotLoadedBanner() {
    return {
        .DedupKey = "mp:remote_load_failed",
        .Type = AppNotificationType::Warning,
        .TitleKey = LocKeys::Multiplayer::OpponentsNotLoaded,
        .TitleFallback = "Opponents not loaded. You can still draw.",
        .ShowTimeOverride = 2.6f,
    };
}

AppNotification SaveFailedBanner() {
    return {
        .DedupKey = "mp:save_failed",
        .Type = AppNotificationType::Error,
        .Priority = AppNotificationPriority::High,
        .TitleKey = LocKeys::Multiplayer::SaveFailed,
        .TitleFallback = "Failed to save drawing",
    };
}

}  // namespace

void MultiplayerDrawLoopState::Enter(MultiplayerDrawLoopPayload payload) {
    const CancelToken left = _visit.Enter();
    _completionInProgress = false;
    _match = std::move(payload);
    if (!_match.EntryPayload.drawingConfig || !_match.Hud) {
        LogError("[MultiplayerDrawLoopState] Payload is null.");
        return _stateMachine->Enter<MultiplayerListState>();
    }
    ConfigureHud(left);
    if (_match.GuidedDrawing) SubscribeGuidedDrawing();
    ConnectGhosts(left);
    StartDrawProcess();
}

void MultiplayerDrawLoopState::Exit() {
    _visit.Exit();
    _dialogService->HideCurrentDialog();
    if (_match.Hud) {  // it is seen a moment longer
        _match.Hud->OnCountdownComplete.UnsubscribeAll(this);
        _match.Hud->OnReportButtonPressed.UnsubscribeAll(this);
    }
    std::exchange(_match, {}).Abandon(*_drawingFactory);  // what went to the result is not in it
}

const std::string& MultiplayerDrawLoopState::DrawingId() const { return _match.EntryPayload.drawingConfig->drawingId; }

void MultiplayerDrawLoopState::ConfigureHud(CancelToken left) {
    MultiplayerDrawHUD& hud = *_match.Hud;
    auto& controls = hud.GetNode().Add<DrawingControls>();
    controls.Construct(hud, _match, _dialogService, _brushHudService, std::move(left));
    controls.LeaveConfirmed.Subscribe(this, [this] { _stateMachine->Enter<MultiplayerListState>(); });
    hud.OnCountdownComplete.Subscribe(this, &MultiplayerDrawLoopState::OnCountdownComplete);
    hud.OnReportButtonPressed.Subscribe(this, &MultiplayerDrawLoopState::OnReportButtonPressed);
    hud.SetToolsInteractable(false);
}

void MultiplayerDrawLoopState::SubscribeGuidedDrawing() {
    GuidedDrawingSession& session = *_match.GuidedDrawing;
    const std::string id = DrawingId();
    session.UndoPerformed.Subscribe(this, [this, id](int step) { _analyticsService->LogMultiplayerUndo(id, step); });
    session.StepCompleted.Subscribe(this,
                                    [this, id](int step) { _analyticsService->LogMultiplayerStepCompleted(id, step); });
    session.DrawCompleted.Subscribe(this, &MultiplayerDrawLoopState::OnDrawCompleted);
}

// Their progress goes to their rows, and emoji go both ways.
void MultiplayerDrawLoopState::ConnectGhosts(CancelToken left) {
    MultiplayerDrawHUD* hud = _match.Hud.Get();
    MatchEmoji* emoji = &hud->GetNode().Add<MatchEmoji>();
    _emoji = emoji;
    emoji->Construct(*hud, _match.EmojiEffects.Get(), _dialogService, _appNotificationService, std::move(left));
    emoji->Sent.Subscribe(this, [this](int emojiId) {
        for (const auto& ghost : _match.GhostOpponents) ghost->OnLocalPlayerSentEmoji(emojiId);
    });
    for (const auto& ghost : _match.GhostOpponents) {
        ghost->ProgressChanged.Subscribe(
            hud, [hud](GhostOpponent& who, float progress) { hud->UpdateOpponentProgress(who.Index(), progress); });
        ghost->EmojiSent.Subscribe(emoji, [emoji](int, int emojiId) { emoji->ShowReceived(emojiId); });
    }
}

// --- the start ----------------------------------------------------------------------------------------------------

void MultiplayerDrawLoopState::StartDrawProcess() {
    MultiplayerDrawHUD& hud = *_match.Hud;
    if (_match.GhostOpponents.empty()) {
        hud.HideProgressBars();
        hud.ShowLoadingError();
        StartLocalDrawing();
        _appNotificationService->Enqueue(OpponentsNotLoadedBanner());
    } else {
        hud.ShowProgressBars(static_cast<int>(_match.GhostOpponents.size()));
        AssignPlayerNames();
        hud.StartCountdown();
    }
    _analyticsService->LogMultiplayerDrawingStarted(DrawingId());
}

void MultiplayerDrawLoopState::AssignPlayerNames() {
    if (_profileService->Data().DisplayName.empty()) _profileService->RandomizeDisplayName();
    _match.Hud->SetLocalPlayerName(_profileService->Data().DisplayName);
    for (const auto& ghost : _match.GhostOpponents) _match.Hud->SetOpponentName(ghost->Index(), ghost->Name());
}

void MultiplayerDrawLoopState::OnCountdownComplete() {
    StartLocalDrawing();
    _emoji->UpdateEmojiUI();
    for (const auto& ghost : _match.GhostOpponents) ghost->StartReplay();
}

void MultiplayerDrawLoopState::StartLocalDrawing() {
    if (!_match.GuidedDrawing) return;
    _match.Start();
    _match.Hud->SetToolsInteractable(true);
}

// --- reporting a ghost --------------------------------------------------------------------------------------------

void MultiplayerDrawLoopState::OnReportButtonPressed() {
    auto* dialog = dynamic_cast<ReportOpponentDialog*>(_dialogService->ShowDialog(Dialogs::ReportDialog));
    if (!dialog) return LogWarning("ReportDialog has no ReportOpponentDialog component");
    std::vector<std::string> paths, names;
    for (const auto& ghost : _match.GhostOpponents) {
        if (ghost->PartPath().empty()) continue;
        paths.push_back(ghost->PartPath());
        names.push_back(ghost->Name());
    }
    dialog->SetOpponents(paths, names);
    dialog->DrawingReportSubmitted.Subscribe(this, &MultiplayerDrawLoopState::OnDrawingReportSubmitted);
}

void MultiplayerDrawLoopState::OnDrawingReportSubmitted(const std::string& partPath) {
    _analyticsService->SubmitDrawingReport(partPath);
    for (const auto& ghost : _match.GhostOpponents) {
        if (ghost->PartPath() == partPath) ghost->Report();
    }
}

// --- the end ------------------------------------------------------------------------------------------------------

void MultiplayerDrawLoopState::OnDrawCompleted(const Lines& lines, float accuracy,
                                               const std::vector<Step*>& completedSteps) {
    if (std::exchange(_completionInProgress, true)) return;
    RunSafe(OnDrawCompletedAsync(lines, accuracy, completedSteps),
            "[MultiplayerDrawLoopState] Completing the drawing failed");
}

Task<> MultiplayerDrawLoopState::OnDrawCompletedAsync(Lines lines, float accuracy, std::vector<Step*> completedSteps) {
    const CancelToken left = _visit.Token();
    const double duration = _match.SecondsSinceStart();
    _match.LineDrawer->Deactivate();  // a stroke from now on would be in no file; the view can still be moved
    _match.GlideBack(_match.InitialCameraSize);
    _match.Hud->Lock();
    _match.Hud->Close();

    const TouchType touchType = _match.InputRouter->WasStylusUsedForDrawing() ? TouchType::Stylus : TouchType::Finger;
    std::optional<DrawingData> snapshot = co_await _finishedDrawingService->TakeSnapshotAsync(
        std::move(completedSteps), _match.FinalAnimationPlan, _match.Neon, touchType, left);
    left.ThrowIfCancelled();
    if (lines.empty() || !snapshot || snapshot->Lines.empty()) {  // nothing to keep, and nothing to judge
        _appNotificationService->Enqueue(SaveFailedBanner());
        co_return _stateMachine->Enter<MultiplayerListState>();
    }
    // A full disk costs the page in the sketchbook, but neither the result nor the experience.
    co_await _finishedDrawingService->SaveAsync({DrawingId(), snapshot, lines, duration, accuracy}, SaveFailedBanner(),
                                                left);
    left.ThrowIfCancelled();
    EnterResult(std::move(lines), {std::move(*snapshot), static_cast<int>(duration), accuracy,
                                   _profileService->Data().DisplayName, _match.EntryPayload.localPartIndex});
}

void MultiplayerDrawLoopState::EnterResult(Lines lines, RemoteDrawingData record) {
    std::vector<MultiplayerOpponentResult> opponents;
    for (const auto& ghost : _match.GhostOpponents) opponents.push_back(ghost->BuildResult());
    _match.GhostOpponents.clear();  // they fall silent, and their displays draw on
    Easel& easel = _match;
    _stateMachine->Enter<MultiplayerDrawCompleteState>(
        MultiplayerDrawingResult{std::exchange(easel, {}), DrawingId(), _match.EntryPayload.localPartIndex,
                                 std::move(record), std::move(opponents), std::move(lines)});
}

}  // namespace quenrel
