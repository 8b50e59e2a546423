/*
 * Runs the sketchbook from the loading of its scene to the tap that leaves it. Enter starts a
 * coroutine that loads the scene, builds the HUD, subscribes to it and fills it from the save
 * service. The handlers then open a replay, show the details or go back to the menu. Exit may come
 * during the load, so the visit's token is checked after the wait.
 */
#include "Game/DrawingLibrary/Sketchbook/SketchbookState.h"

#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/DrawingLibrary/Replay/DrawingReplayState.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/DrawingLibrary/Sketchbook/DrawingDetailDialog.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookHUD.h"
#include "Game/Infrastructure/Assets/IPathProvider.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

void SketchbookState::Enter() { RunSafe(EnterAsync(_visit.Enter()), "[SavedDrawingsState]"); }

void SketchbookState::Exit() {
    // Comes first, so that a load still under way finds its token cancelled and builds no HUD.
    _visit.Exit();
    // A link may lead away from under the details. An invitation's dialog is not ours to close.
    if (dynamic_cast<DrawingDetailDialog*>(_dialogService->CurrentDialog())) _dialogService->HideCurrentDialog();
    if (_hud) _hud->UnsubscribeAll(this);
    _hud = nullptr;  // goes with its scene
}

Task<> SketchbookState::EnterAsync(CancelToken left) {
    try {
        co_await _sceneLoader->LoadAsync(SceneEnum::Sketchbook);
        if (left.IsCancelled()) co_return;
        SetupHud();
        DisplayDrawings();
    } catch (...) {
        // A failed load would leave the player without a screen, so the menu takes over, unless
        // this visit has already ended. The rethrow hands the error to RunSafe.
        if (!left.IsCancelled()) _stateMachine->Enter<MainMenuState>();
        throw;
    }
}

void SketchbookState::SetupHud() {
    _hud = _uiFactory->CreateSavedDrawingsHUD();
    _hud->Construct(Camera::Main(), _localizedTextApplier);
    _hud->BackButtonClick.Subscribe(this, &SketchbookState::OnBackButtonClick);
    _hud->DrawingSelected.Subscribe(this, &SketchbookState::OnDrawingSelected);
    _hud->DrawingDetailsRequested.Subscribe(this, &SketchbookState::ShowDrawingDetailsDialog);
}

void SketchbookState::DisplayDrawings() {
    // The game starts its store a little after the menu is up. A quick player is here before that.
    _pathProvider->Initialize();
    _drawingSaveService->Initialize();
    _hud->SetDrawings(_drawingSaveService->GetSavedDrawings());
    // The stored place serves one return from a replay. The exchange sets it back to 1, so a later
    // visit from the menu starts at the top.
    _hud->SetScrollPosition(std::exchange(_scrollPosition, 1.0f));
}

void SketchbookState::OnBackButtonClick() { _stateMachine->Enter<MainMenuState>(); }

void SketchbookState::OnDrawingSelected(const std::string& drawingId) {
    std::optional<FullDrawingData> drawing = _drawingSaveService->LoadDrawing(drawingId);
    if (!drawing) return;  // the store has logged why; the card stays, so that it can be removed
    // Read before the change of state, since Exit lets go of _hud.
    _scrollPosition = _hud->GetScrollPosition();
    _stateMachine->Enter<DrawingReplayState>(std::move(*drawing));
}

void SketchbookState::ShowDrawingDetailsDialog(const std::string& drawingId) {
    const std::optional<DrawingMetadata> metadata = _drawingSaveService->TryGetDrawingMetadata(drawingId);
    if (!metadata) return _hud->RemovePreview(drawingId);
    auto* dialog = dynamic_cast<DrawingDetailDialog*>(_dialogService->ShowDialog(Dialogs::DrawingDetailDialog));
    if (!dialog) return LogError("[SavedDrawingsState] The opened dialog is not a DrawingDetailDialog.");
    // The id is captured by copy, since the reference need not last until the button is tapped.
    dialog->Init(*metadata, [this, drawingId] {
        if (!_hud) return;
        _drawingSaveService->DeleteDrawing(drawingId);
        _hud->RemovePreview(drawingId);
    });
}

}  // namespace quenrel
