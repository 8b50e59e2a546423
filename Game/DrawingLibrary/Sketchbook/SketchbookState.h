/*
 * Holds what the sketchbook needs during a visit and between two. The services come in through the
 * constructor; the HUD is there from the end of a successful load until Exit. The scroll position
 * outlives the HUD, so a return from a replay can restore it.
 */
#pragma once

#include <string>

#include "Engine/Base/Ref.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

class IDialogService;
class IDrawingSaveService;
class ILocalizedTextApplier;
class IPathProvider;
class ISceneLoader;
class IUIFactory;
class SketchbookHUD;
class StateMachine;

// The saved drawings, newest first: to watch again, to read about, to remove.
class SketchbookState : public IState, public IGameInvitePollingAllowedState {
public:
    SketchbookState(StateMachine* stateMachine, IUIFactory* uiFactory, IDrawingSaveService* drawingSaveService,
                    IPathProvider* pathProvider, ISceneLoader* sceneLoader, IDialogService* dialogService,
                    ILocalizedTextApplier* localizedTextApplier)
        : _stateMachine(stateMachine),
          _uiFactory(uiFactory),
          _drawingSaveService(drawingSaveService),
          _pathProvider(pathProvider),
          _sceneLoader(sceneLoader),
          _dialogService(dialogService),
          _localizedTextApplier(localizedTextApplier) {}

    void Enter() override;
    void Exit() override;

private:
    // Takes the token by value, so the coroutine has its own copy while the scene loads.
    Task<> EnterAsync(CancelToken left);
    void SetupHud();
    void DisplayDrawings();
    void OnBackButtonClick();
    void OnDrawingSelected(const std::string& drawingId);
    void ShowDrawingDetailsDialog(const std::string& drawingId);

    // The services are borrowed: the state deletes none of them, and they must outlive it.
    StateMachine* _stateMachine;
    IUIFactory* _uiFactory;
    IDrawingSaveService* _drawingSaveService;
    IPathProvider* _pathProvider;
    ISceneLoader* _sceneLoader;
    IDialogService* _dialogService;
    ILocalizedTextApplier* _localizedTextApplier;

    EnterVersion _visit;
    // Null until the scene has loaded and again after Exit, so a late callback has to check it.
    Ref<SketchbookHUD> _hud;
    float _scrollPosition = 1;  // whoever comes back from a replay finds the cards where they were
};

}  // namespace quenrel
