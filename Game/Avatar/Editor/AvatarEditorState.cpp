/*
 * Runs a visit to the avatar editor: it loads the scene, wires the view to the avatar service and
 * passes edits on to the service's draft. After a change the view is drawn again from that draft;
 * this class itself keeps only the view, the open category and the busy and dirty flags between
 * taps. The async steps carry the visit's token and check it after waiting, because the player may
 * have left and the view may be gone. Their failures go through Report, which logs them and may
 * show a banner.
 */
#include "Game/Avatar/Editor/AvatarEditorState.h"

#include "Game/Achievement/Profile/ProfileState.h"
#include "Game/Avatar/Editor/AvatarEditorMediator.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Runtime/IMainThreadDispatcher.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

// An empty bannerKey means that the failure is only logged, as with "Enter".
struct AvatarEditorState::Failure {
    std::string doing;  // for the log
    std::string bannerKey = {}, bannerText = {};
};

AvatarEditorState::AvatarEditorState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                                     IAvatarService* avatarService, ILocalizationService* localizationService,
                                     IMainThreadDispatcher* dispatcher, IAppNotificationService* appNotificationService)
    : _stateMachine(stateMachine),
      _sceneLoader(sceneLoader),
      _uiFactory(uiFactory),
      _avatarService(avatarService),
      _localizationService(localizationService),
      _dispatcher(dispatcher),
      _appNotificationService(appNotificationService) {}

// --- coming and going ------------------------------------------------------------------------------------------------

void AvatarEditorState::Enter(AvatarEditorEntryPayload payload) {
    _payload = std::move(payload);
    // The token belongs to this visit and Exit cancels it, so work left over from an earlier visit
    // can tell that its time is over.
    RunSafe(EnterAsync(_visit.Enter()), "[AvatarEditorState]");
}

void AvatarEditorState::Exit() {
    // Comes first, so that a coroutine resumed later finds its token cancelled before it reaches
    // for the view.
    _visit.Exit();
    _avatarService->DraftChanged.UnsubscribeAll(this);
    if (_view) _view->UnsubscribeAll(this);
    _view = nullptr;  // goes with its scene
    _selectedCategoryAlias.clear();
    // Work cut short by leaving skips its own SetBusy(false), and a dirty flag left over would
    // enable Save on the next visit before anything had changed.
    _busy = _dirty = false;
}

Task<> AvatarEditorState::EnterAsync(CancelToken left) {
    try {
        co_await _sceneLoader->LoadAsync(SceneEnum::AvatarEditor);
        // The player may have left during loading; a view made now would belong to no visit.
        if (left.IsCancelled()) co_return;
        _view = _uiFactory->CreateAvatarEditorView();
        if (!_view) {
            LogError("[AvatarEditorState] AvatarEditorMediator was not created.");
            ReturnFromEditor();
            co_return;
        }
        SetUpView();
        co_await InitializeAvatarEditorAsync(left);
    } catch (const Cancelled&) {
    } catch (...) {
        // Goes back only if the player is still here, so that a late failure does not pull them
        // out of another screen.
        if (Report({"Enter"}, left)) ReturnFromEditor();
    }
}

void AvatarEditorState::SetUpView() {
    _view->Construct(_localizationService);
    _view->BackClicked.Subscribe(this, &AvatarEditorState::OnBackClicked);
    _view->SaveClicked.Subscribe(this, &AvatarEditorState::OnSaveClicked);
    _view->RandomClicked.Subscribe(this, &AvatarEditorState::OnRandomClicked);
    _view->CategoryClicked.Subscribe(this, &AvatarEditorState::OnCategoryClicked);
    _view->OptionClicked.Subscribe(this, &AvatarEditorState::OnOptionClicked);
    _view->HairColorClicked.Subscribe(this, &AvatarEditorState::OnHairColorClicked);
    // This event belongs to the service and not to the view, so it does not go with the scene and
    // Exit has to unsubscribe from it.
    _avatarService->DraftChanged.Subscribe(this, &AvatarEditorState::OnAvatarDraftChanged);
    _view->SetTitle(_localizationService->Get(LocKeys::Avatar::EditAvatar, "Edit Avatar"));
}

Task<> AvatarEditorState::InitializeAvatarEditorAsync(CancelToken left) {
    SetBusy(true);
    try {
        co_await _avatarService->InitializeAsync(left);
        if (left.IsCancelled() || !_view) co_return;
        _avatarService->BeginEdit();
        const std::vector<AvatarEditableCategory> categories = _avatarService->GetEditableCategories();
        // The only place where the category row is filled. It comes before Render, which marks one
        // of these buttons as open.
        _view->RenderCategories(categories);
        const auto wanted =
            std::ranges::find(categories, _payload.InitialCategoryAlias, &AvatarEditableCategory::Alias);
        // If the wanted alias is Eyes and the list has it, Eyes opens; with an unknown alias the
        // first category does. An empty list leaves the selection empty.
        if (!categories.empty()) _selectedCategoryAlias = (wanted != categories.end() ? *wanted : categories[0]).Alias;
        Render();
    } catch (const Cancelled&) {
    } catch (...) {
        if (Report({"Initialize", "avatar_editor_load_failed", "Could not load avatar editor."}, left)) {
            ReturnFromEditor();
        }
    }
    if (!left.IsCancelled()) SetBusy(false);
}

void AvatarEditorState::OnBackClicked() {
    // While busy, Back does nothing, so this button cannot break off a load or a save.
    if (_busy) return;
    try {
        _avatarService->DiscardEdit();
    } catch (...) {
        // The way out stays open; the next visit begins with a new draft anyway.
    }
    ReturnFromEditor();
}

void AvatarEditorState::ReturnFromEditor() {
    if (_payload.ReturnToMainMenu) {
        _stateMachine->Enter<MainMenuState>();
    } else {
        _stateMachine->Enter<ProfileState>();
    }
}

// --- editing ---------------------------------------------------------------------------------------------------------

void AvatarEditorState::OnSaveClicked() {
    if (!_busy) RunSafe(SaveDraftAndStayAsync(_visit.Token()), "[AvatarEditorState]");
}

Task<> AvatarEditorState::SaveDraftAndStayAsync(CancelToken left) {
    SetBusy(true);
    try {
        co_await _avatarService->SaveDraftAsync(left);
        if (left.IsCancelled()) co_return;
        // Reached only when the save succeeded. After a failure the flag stays set, and
        // SetBusy(false) below lets the player try again.
        _dirty = false;
        Render();
        _appNotificationService->Enqueue({
            .DedupKey = "avatar_saved",
            .Type = AppNotificationType::Info,
            .Priority = AppNotificationPriority::Normal,
            .TitleKey = LocKeys::Friends::AvatarUpdateSuccess,
            .TitleFallback = "Avatar saved.",
        });
    } catch (const Cancelled&) {
    } catch (...) {
        Report({"Save", "avatar_save_failed", "Could not save avatar."}, left);
    }
    if (!left.IsCancelled()) SetBusy(false);
}

void AvatarEditorState::OnCategoryClicked(std::string alias) {
    if (_busy) return;
    _selectedCategoryAlias = std::move(alias);
    Render();
}

void AvatarEditorState::OnRandomClicked() {
    // Always reports a change, so a random draw enables Save even if it gives the same look.
    const auto randomize = [&] {
        _avatarService->RandomizeDraft();
        return true;
    };
    ChangeDraft(randomize, {"Randomize", "avatar_random_failed", "Could not randomize avatar."});
}

void AvatarEditorState::OnOptionClicked(std::string alias, std::string optionId) {
    ChangeDraft([&] { return _avatarService->SetDraftOption(alias, optionId); },
                {"Set option", "avatar_option_failed", "Could not update avatar."});
}

void AvatarEditorState::OnHairColorClicked(int index) {
    // The index goes to the open category, so the same swatches serve hair and clothes.
    ChangeDraft([&] { return _avatarService->SetDraftColorVariantForCategory(_selectedCategoryAlias, index); },
                {"Set avatar color", "avatar_color_failed", "Could not update avatar color."});
}

// `change` says whether the draft is another one now.
void AvatarEditorState::ChangeDraft(const std::function<bool()>& change, const Failure& failure) {
    if (_busy) return;
    try {
        if (!change()) return;
        // Set before Render, so that an error while drawing does not lose the fact that there is
        // something to save.
        _dirty = true;
        _view->SetSaveInteractable(true);
        Render();
    } catch (...) {
        Report(failure, _visit.Token());
    }
}

void AvatarEditorState::OnAvatarDraftChanged() {
    // The queued call may run after Exit, which is why Render tests the view first.
    _dispatcher->Enqueue([this] { Render(); });
}

// --- showing ---------------------------------------------------------------------------------------------------------

void AvatarEditorState::Render() {
    if (!_view) return;
    const std::string& open = _selectedCategoryAlias;
    // Must come before RenderOptions: a change of category resets the worn flag, and only then
    // does RenderOptions scroll to the worn option.
    _view->SetSelectedCategory(open);
    _view->RenderOptions(open, _avatarService->GetOptions(open), _avatarService->GetDraftSelectedOptionId(open));
    _view->RenderHairColors(_avatarService->GetColorOptionsForCategory(open),
                            _avatarService->GetDraftColorVariantIndexForCategory(open));
    _view->SetLayeredPreview(_avatarService->GetDraftLayerSprites());
}

void AvatarEditorState::SetBusy(bool busy) {
    _busy = busy;
    if (!_view) return;
    _view->SetBusy(busy);
    // After loading, Save stays off, as _dirty is still false.
    _view->SetSaveInteractable(!busy && _dirty);
}

// For the exception being handled. False when the player has left: then it only goes into the log.
bool AvatarEditorState::Report(const Failure& failure, const CancelToken& left) {
    LogException("[AvatarEditorState] " + failure.doing + " failed");
    if (left.IsCancelled()) return false;
    // A failure without a banner still gives true, so the caller goes back all the same.
    if (failure.bannerKey.empty()) return true;
    _appNotificationService->Enqueue({
        .DedupKey = failure.bannerKey,
        .Type = AppNotificationType::Error,
        .Priority = AppNotificationPriority::High,
        .TitleKey = LocKeys::Friends::Error,
        .TitleFallback = failure.bannerText,
    });
    return true;
}

}  // namespace quenrel
