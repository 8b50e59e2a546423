#pragma once

#include "Engine/Base/Color.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/SoloDrawing/Flow/DrawLoopPayload.h"

namespace quenrel {

class DrawnLine;
class IAnalyticService;
class IAppNotificationService;
class IBrushHudService;
class IDialogService;
class IDrawingFactory;
class IDrawingSaveService;
class IDrawingSnapshotService;
class StateMachine;
class Step;
enum class LineDrawnType;

// The player draws. What the screen's tools say goes to the guided session, and what that says comes back to them; the
// finished drawing is saved and goes on to DrawCompleteState.
class DrawLoopState : public IPayloadedState<DrawLoopPayload>, public IGameInvitePollingAllowedState {
public:
    DrawLoopState(StateMachine* stateMachine, IDialogService* dialogService, IDrawingSaveService* drawingSaveService,
                  IDrawingSnapshotService* drawingSnapshotService, IAnalyticService* analyticsService,
                  IDrawingFactory* drawingFactory, IBrushHudService* brushHudService,
                  IAppNotificationService* appNotificationService)
        : _stateMachine(stateMachine),
          _dialogService(dialogService),
          _drawingSaveService(drawingSaveService),
          _drawingSnapshotService(drawingSnapshotService),
          _analyticsService(analyticsService),
          _drawingFactory(drawingFactory),
          _brushHudService(brushHudService),
          _appNotificationService(appNotificationService) {}

    void Enter(DrawLoopPayload payload) override;
    void Exit() override;

private:
    using Lines = std::vector<std::shared_ptr<DrawnLine>>;

    void ConfigureHud();
    void SubscribeHudInput();
    void BindGuidedDrawingToHud();
    bool IsBrushDropdownAllowed() const;

    void OnMenuButtonClick();
    void OnColorPickerRequested(Color color);
    void OnBrushSelected(LineDrawnType type);
    void OnEyedropperDragged(Vec2 screenPosition);
    void OnEyedropperApplied(Vec2 screenPosition);
    void UseColor(Color color);

    void OnDrawCompleted(const Lines& lines, float accuracy, const std::vector<Step*>& completedSteps);
    Task<> OnDrawCompletedAsync(Lines lines, float accuracy, std::vector<Step*> completedSteps);
    void HangCellsBelowTheirSteps(const std::vector<Step*>& completedSteps);
    void CloseHudAndResetCamera(const Lines& lines);
    Task<> SaveDrawingIfNeededAsync(Lines lines, float accuracy, std::vector<Step*> completedSteps, double duration,
                                    CancelToken ct);
    void CleanupOwnedObjects();

    StateMachine* _stateMachine;
    IDialogService* _dialogService;
    IDrawingSaveService* _drawingSaveService;
    IDrawingSnapshotService* _drawingSnapshotService;
    IAnalyticService* _analyticsService;
    IDrawingFactory* _drawingFactory;
    IBrushHudService* _brushHudService;
    IAppNotificationService* _appNotificationService;

    DrawLoopPayload _drawing;
    EnterVersion _visit;  // when it ends the drawing is saved, or it never will be
    bool _completionInProgress = false;
    std::optional<Color> _eyedropperPreviewColor;  // the last one under it in this drag
};

}  // namespace quenrel
