/*
 * Holds the payload of a drawing while the player draws and receives the result when the last step
 * is done. The payload arrives in Enter and stays in the state, which answers from it whether
 * anything is drawn; whether a completion is running is a flag of its own. Completion comes in
 * through OnDrawCompleted by reference and has an asynchronous counterpart that takes copies.
 */
#pragma once

#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/SoloDrawing/Flow/DrawLoopPayload.h"

namespace quenrel {

class DrawnLine;
class FinishedDrawingService;
class IAnalyticService;
class IBrushHudService;
class IDialogService;
class StateMachine;
class Step;

// The player draws. The finished drawing is saved and goes on to DrawCompleteState.
class DrawLoopState : public IPayloadedState<DrawLoopPayload>,
                      public IDrawingState,
                      public IGameInvitePollingAllowedState {
public:
    DrawLoopState(StateMachine* stateMachine, IDialogService* dialogService,
                  FinishedDrawingService* finishedDrawingService, IAnalyticService* analyticsService,
                  IDrawingFactory* drawingFactory, IBrushHudService* brushHudService)
        : _stateMachine(stateMachine),
          _dialogService(dialogService),
          _finishedDrawingService(finishedDrawingService),
          _analyticsService(analyticsService),
          _drawingFactory(drawingFactory),
          _brushHudService(brushHudService) {}

    void Enter(DrawLoopPayload payload) override;
    void Exit() override;
    bool IsAnythingDrawn() const override { return _drawing.IsAnythingDrawn(); }
    bool IsCompleting() const override { return _completionInProgress; }

private:
    using Lines = std::vector<std::shared_ptr<DrawnLine>>;

    void ConfigureHud(CancelToken left);
    void SubscribeGuidedDrawing();

    void OnDrawCompleted(const Lines& lines, float accuracy, const std::vector<Step*>& completedSteps);
    // Lines and steps come by value, as the work may go on after the caller's references are gone.
    // The shared pointers keep the lines alive meanwhile; the Step pointers own nothing.
    Task<> OnDrawCompletedAsync(Lines lines, float accuracy, std::vector<Step*> completedSteps);
    void HangCellsBelowTheirSteps(const std::vector<Step*>& completedSteps);
    void CloseHudAndResetCamera(const Lines& lines);

    // Plain pointers from the constructor: the state owns none of these services, so they must
    // outlive it.
    StateMachine* _stateMachine;
    IDialogService* _dialogService;
    FinishedDrawingService* _finishedDrawingService;
    IAnalyticService* _analyticsService;
    IDrawingFactory* _drawingFactory;
    IBrushHudService* _brushHudService;

    DrawLoopPayload _drawing;
    EnterVersion _visit;  // when it ends the drawing is saved, or it never will be
    bool _completionInProgress = false;
};

}  // namespace quenrel
