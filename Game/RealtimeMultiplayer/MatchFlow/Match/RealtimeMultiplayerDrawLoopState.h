/*
 * Declares the state that owns a match while the player draws. Its payload moves into _match on
 * entry and is either passed on to the results or abandoned on exit. The handlers are driven by
 * events of the room, the HUD and the easel, and all of them work on that one _match. _recovery
 * doubles as the mark for the phase: it is filled while the part can still be resumed and empty
 * once the match is finished or given up.
 */
#pragma once

#include <optional>

#include "Game/Infrastructure/Banners/AppNotification.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/MatchRecovery.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawLoopPayload.h"

namespace quenrel {

class FinishedDrawingService;
class IAnalyticService;
class IAppNotificationService;
class IBrushHudService;
class IDialogService;
class ILocalizedTextApplier;
class RealtimeMatchSaver;
class StateMachine;
class Step;

// The live match: after a countdown everybody draws their part, and sees the others draw theirs. The finished part goes
// on to RealtimeMultiplayerDrawCompleteState. A broken connection leads to the lobby, and its Reconnect back here.
class RealtimeMultiplayerDrawLoopState : public IPayloadedState<RealtimeMultiplayerDrawLoopPayload>,
                                         public IDrawingState {
public:
    // The services are borrowed: the state stores the pointers, never deletes them and does not
    // test them for null, so they must outlive it.
    RealtimeMultiplayerDrawLoopState(StateMachine* stateMachine, IRealtimeMultiplayerService* realtime,
                                     IDrawingFactory* drawingFactory, IAnalyticService* analyticsService,
                                     IDialogService* dialogService, ILocalizedTextApplier* localizedTextApplier,
                                     IAppNotificationService* appNotificationService,
                                     FinishedDrawingService* finishedDrawingService, RealtimeMatchSaver* saver,
                                     IBrushHudService* brushHudService, RealtimeLobbyRecoveryCache* lobbyRecovery,
                                     RealtimeProgressRecoveryCache* progressMemory)
        : _stateMachine(stateMachine),
          _realtime(realtime),
          _drawingFactory(drawingFactory),
          _analyticsService(analyticsService),
          _dialogService(dialogService),
          _localizedTextApplier(localizedTextApplier),
          _appNotificationService(appNotificationService),
          _finishedDrawingService(finishedDrawingService),
          _saver(saver),
          _brushHudService(brushHudService),
          _lobbyRecovery(lobbyRecovery),
          _progressMemory(progressMemory) {}

    void Enter(RealtimeMultiplayerDrawLoopPayload payload) override;
    void Exit() override;
    bool IsAnythingDrawn() const override { return _match.IsAnythingDrawn(); }
    // Derived from _recovery rather than from a flag of its own. ForgetMatch clears it when the
    // part is done or the exit confirmed, and it is empty outside a visit as well.
    bool IsCompleting() const override { return !_recovery; }

private:
    using Lines = std::vector<std::shared_ptr<DrawnLine>>;

    const std::string& DrawingId() const;
    void BindControls(CancelToken left);
    void BindEmoji(CancelToken left);
    void BindOpponents();
    void ShowOpponent(const RealtimeOpponent& opponent);
    void OnOpponentLeft(const RealtimeOpponent& opponent);
    void OnReportButtonPress();

    Task<> BeginAfterRecoverySnapshot(CancelToken left);
    // Requires _recovery and a checked _match, so it is reached only by way of Enter.
    void BeginGameplaySessionCore();

    void OnDisconnected(DisconnectCause cause);
    void OnLeftRoom();
    // Leaves a closure in _progressMemory that can save the picture later. It saves nothing
    // itself.
    void KeepUnfinishedPart();
    void ReturnToLobbyForManualRecovery(AppNotification banner);
    void IgnoreConnection();
    // Final for this match: it drops the recovery data as well as the subscriptions, so a later
    // disconnect cannot lead back here.
    void ForgetMatch();
    void ConfirmExitRealtimeSession();

    void OnMyDrawCompleted(const Lines& lines, float accuracy, const std::vector<Step*>& steps);
    // Holds its own copies of the arguments, as it goes on after its caller has returned.
    Task<> OnMyDrawCompletedAsync(Lines lines, DrawStatsDTO stats, std::vector<Step*> steps);

    StateMachine* _stateMachine;
    IRealtimeMultiplayerService* _realtime;
    IDrawingFactory* _drawingFactory;
    IAnalyticService* _analyticsService;
    IDialogService* _dialogService;
    ILocalizedTextApplier* _localizedTextApplier;
    IAppNotificationService* _appNotificationService;
    FinishedDrawingService* _finishedDrawingService;
    RealtimeMatchSaver* _saver;
    IBrushHudService* _brushHudService;
    RealtimeLobbyRecoveryCache* _lobbyRecovery;
    RealtimeProgressRecoveryCache* _progressMemory;

    // Gives out the token for the current visit. Coroutines and dialog callbacks test it before
    // they use _match.
    EnterVersion _visit;
    // Empty between visits. While a finished part is handed over, its easel and Remotes are moved
    // out ahead of the rest.
    RealtimeMultiplayerDrawLoopPayload _match;
    std::optional<MatchRecovery> _recovery;  // until the part is finished
    // Compared with the number of opponents to tell whether the rows must be rebuilt.
    // BindOpponents resets it, since each match brings its own HUD.
    int _shownOpponents = 0;                 // rows in the HUD
};

}  // namespace quenrel
