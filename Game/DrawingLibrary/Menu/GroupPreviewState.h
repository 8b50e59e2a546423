/*
 * Declares a state that can be entered with a group or without, and that remembers the group, the
 * screen and the current visit between calls.
 */
#pragma once

#include "Engine/Async/Task.h"
#include "Engine/Base/Ref.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

class GroupContentMediator;
class ILocalizedTextApplier;
class ISceneLoader;
class IUIFactory;
class StateMachine;
struct PreviewGroupConfig;
struct PreviewItemConfig;

// The drawings of one group. Entered without a group, as after a drawing, it shows the last one again.
class GroupPreviewState : public IState,
                          public IPayloadedState<const PreviewGroupConfig*>,
                          public IGameInvitePollingAllowedState {
public:
    GroupPreviewState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                      ILocalizedTextApplier* localizedTextApplier)
        : _stateMachine(stateMachine),
          _sceneLoader(sceneLoader),
          _uiFactory(uiFactory),
          _localizedTextApplier(localizedTextApplier) {}

    // Null stands for the remembered group, or for the main menu if there is none.
    void Enter() override { Enter(nullptr); }
    void Enter(const PreviewGroupConfig* config) override;
    void Exit() override;

private:
    // Runs on after Enter returns; a cancelled token ends it at its next check.
    Task<> ShowGroup(CancelToken left);
    void SetupUI();
    void OnItemClicked(const PreviewItemConfig* item);
    void OnBackClicked();

    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IUIFactory* _uiFactory;
    ILocalizedTextApplier* _localizedTextApplier;

    EnterVersion _visit;
    const PreviewGroupConfig* _groupConfig = nullptr;  // until Back
    // Empty until SetupUI and again after Exit, so a visit left during loading has nothing to
    // unsubscribe.
    Ref<GroupContentMediator> _groupContentMediator;
};

}  // namespace quenrel
