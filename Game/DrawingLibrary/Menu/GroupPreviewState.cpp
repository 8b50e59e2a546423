/*
 * Loads the scene of a drawing group, sets up its screen and adds the tiles in a task of its own.
 * Taps come back as events and lead to a drawing or to the main menu. The player may leave during
 * a wait, so the task looks at its token before it touches the screen again.
 */
#include "Game/DrawingLibrary/Menu/GroupPreviewState.h"

#include "Game/DrawingLibrary/Menu/GroupContentMediator.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/SoloDrawing/Flow/DrawBootstrapState.h"

namespace quenrel {

void GroupPreviewState::Enter(const PreviewGroupConfig* config) {
    // A null config keeps the group of the last visit; only when there is none either does the
    // main menu take over.
    if (config) _groupConfig = config;
    if (!_groupConfig) {
        _stateMachine->Enter<MainMenuState>();
        return;
    }
    RunSafe(ShowGroup(_visit.Enter()), "[GroupPreviewState] Showing group '" + _groupConfig->groupId + "'");
}

void GroupPreviewState::Exit() {
    _visit.Exit();
    if (_groupContentMediator) {  // it stays until the next scene is there, and another finger may be on a tile
        _groupContentMediator->BackClicked.UnsubscribeAll(this);
        _groupContentMediator->ItemClicked.UnsubscribeAll(this);
    }
    _groupContentMediator = nullptr;  // goes with its scene
}

Task<> GroupPreviewState::ShowGroup(CancelToken left) {
    co_await _sceneLoader->LoadAsync(SceneEnum::GroupPreview);
    if (left.IsCancelled()) co_return;
    SetupUI();
    // One tile a frame: they come in one after the other, and no frame waits for all of them.
    for (const PreviewItemConfig& item : _groupConfig->previewItems) {
        // Looked at before every tile, since Exit clears the mediator and Back clears the group
        // while this waits for a frame.
        if (left.IsCancelled()) co_return;
        PreviewItemView* tile =
            _uiFactory->CreatePreview(_groupContentMediator->GroupItemContainer(), _groupConfig->groupId, &item);
        tile->GetNode().SetName("PreviewItem_" + item.drawingId);
        _groupContentMediator->AddItemView(tile);
        co_await NextFrame{};
    }
}

void GroupPreviewState::SetupUI() {
    _groupContentMediator = _uiFactory->CreateGroupContentMenu();
    _groupContentMediator->Construct(Camera::Main(), _localizedTextApplier);
    _groupContentMediator->SetGroupTitle(*_groupConfig);
    _groupContentMediator->ExpectItems(_groupConfig->previewItems.size());
    _groupContentMediator->BackClicked.Subscribe(this, &GroupPreviewState::OnBackClicked);
    _groupContentMediator->ItemClicked.Subscribe(this, &GroupPreviewState::OnItemClicked);
}

// The group is kept, so a later Enter without one comes back to it.
void GroupPreviewState::OnItemClicked(const PreviewItemConfig* item) {
    _stateMachine->Enter<DrawBootstrapState>(DrawStartContext{_groupConfig->groupId, item});
}

void GroupPreviewState::OnBackClicked() {
    // Forgotten before leaving, so that an Enter without a group leads to the main menu instead of
    // back here.
    _groupConfig = nullptr;
    _stateMachine->Enter<MainMenuState>();
}

}  // namespace quenrel
