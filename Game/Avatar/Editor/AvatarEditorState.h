#pragma once

#include <functional>
#include <string>

#include "Engine/Async/Task.h"
#include "Engine/Base/Ref.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

class AvatarEditorMediator;
class IAppNotificationService;
class IAvatarService;
class ILocalizationService;
class IMainThreadDispatcher;
class ISceneLoader;
class IUIFactory;
class StateMachine;

struct AvatarEditorEntryPayload {
    std::string InitialCategoryAlias;
    bool ReturnToMainMenu = false;  // Back leads there instead of to the profile
};

// Dressing the avatar. The player changes a draft: Save makes it theirs and stays, Back drops it. What a tap changes is
// up to IAvatarService.
class AvatarEditorState : public IState, public IPayloadedState<AvatarEditorEntryPayload>, public IEditor {
public:
    AvatarEditorState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                      IAvatarService* avatarService, ILocalizationService* localizationService,
                      IMainThreadDispatcher* dispatcher, IAppNotificationService* appNotificationService);

    void Enter() override { Enter({}); }
    void Enter(AvatarEditorEntryPayload payload) override;
    void Exit() override;
    bool IsEdited() const override { return _dirty; }

private:
    struct Failure;

    Task<> EnterAsync(CancelToken left);
    void SetUpView();
    Task<> InitializeAvatarEditorAsync(CancelToken left);
    Task<> SaveDraftAndStayAsync(CancelToken left);
    void ReturnFromEditor();

    void OnBackClicked();
    void OnSaveClicked();
    void OnRandomClicked();
    void OnCategoryClicked(std::string alias);
    void OnOptionClicked(std::string alias, std::string optionId);
    void OnHairColorClicked(int index);
    void OnAvatarDraftChanged();
    void ChangeDraft(const std::function<bool()>& change, const Failure& failure);

    void Render();
    void SetBusy(bool busy);
    bool Report(const Failure& failure, const CancelToken& left);

    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IUIFactory* _uiFactory;
    IAvatarService* _avatarService;
    ILocalizationService* _localizationService;
    IMainThreadDispatcher* _dispatcher;
    IAppNotificationService* _appNotificationService;

    EnterVersion _visit;
    Ref<AvatarEditorMediator> _view;
    AvatarEditorEntryPayload _payload;
    bool _busy = false;   // loading or saving: every tap is ignored
    bool _dirty = false;  // there is something to save
    std::string _selectedCategoryAlias;
};

}  // namespace quenrel
