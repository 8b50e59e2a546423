#pragma once

#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/Multiplayer/Match/MultiplayerDrawLoopPayload.h"

namespace quenrel {

class DrawnLine;
class FinishedDrawingService;
class IAnalyticService;
class IAppNotificationService;
class IBrushHudService;
class IDialogService;
class IProfileService;
class MatchEmoji;
class StateMachine;
class Step;

// After a countdown the player and the ghosts draw, each their part; without ghosts the player begins at once. The
// finished part is saved, and goes on to MultiplayerDrawCompleteState with the ghosts, who may still be drawing.
class MultiplayerDrawLoopState : public IPayloadedState<MultiplayerDrawLoopPayload>,
                                 public IDrawingState,
                                 public IGameInvitePollingAllowedState {
public:
    MultiplayerDrawLoopState(StateMachine* stateMachine, IAnalyticService* analyticsService,
                             FinishedDrawingService* finishedDrawingService, IDialogService* dialogService,
                             IProfileService* profileService, IAppNotificationService* appNotificationService,
                             IDrawingFactory* drawingFactory, IBrushHudService* brushHudService)
        : _stateMachine(stateMachine),
          _analyticsService(analyticsService),
          _finishedDrawingService(finishedDrawingService),
          _dialogService(dialogService),
          _profileService(profileService),
          _appNotificationService(appNotificationService),
          _drawingFactory(drawingFactory),
          _brushHudService(brushHudService) {}

    void Enter(MultiplayerDrawLoopPayload payload) override;
    void Exit() override;
    bool IsAnythingDrawn() const override { return _match.IsAnythingDrawn(); }
    bool IsCompleting() const override { return _completionInProgress; }

private:
    using Lines = std::vector<std::shared_ptr<DrawnLine>>;

    const std::string& DrawingId() const;
    void ConfigureHud(CancelToken left);
    void SubscribeGuidedDrawing();
    void ConnectGhosts(CancelToken left);

    void StartDrawProcess();
    void AssignPlayerNames();
    void OnCountdownComplete();
    void StartLocalDrawing();

    void OnReportButtonPressed();
    void OnDrawingReportSubmitted(const std::string& partPath);

    void OnDrawCompleted(const Lines& lines, float accuracy, const std::vector<Step*>& completedSteps);
    Task<> OnDrawCompletedAsync(Lines lines, float accuracy, std::vector<Step*> completedSteps);
    void EnterResult(Lines lines, RemoteDrawingData record);

    StateMachine* _stateMachine;
    IAnalyticService* _analyticsService;
    FinishedDrawingService* _finishedDrawingService;
    IDialogService* _dialogService;
    IProfileService* _profileService;
    IAppNotificationService* _appNotificationService;
    IDrawingFactory* _drawingFactory;
    IBrushHudService* _brushHudService;

    MultiplayerDrawLoopPayload _match;
    Ref<MatchEmoji> _emoji;
    EnterVersion _visit;
    bool _completionInProgress = false;
};

}  // namespace quenrel
