/*
 * Runs the main menu from the loading of its scene to the moment the player leaves. Enter starts
 * ShowMenu, which waits for the scene, builds the menu in SetupUI and adds the avatar when it is
 * ready. Taps come from buttons through the mediator and from tiles through the adapter, and end
 * in a change of state, a web page or a notice. Exit lets go of the menu and keeps its scroll
 * position for the next visit. As it may come during a wait, the token is checked before the menu
 * is touched again.
 */
#include "Game/DrawingLibrary/Menu/MainMenuState.h"

#include "Engine/Platform/System.h"
#include "Game/Achievement/Awards/IAchievementService.h"
#include "Game/Achievement/Awards/IAchievementToastService.h"
#include "Game/Achievement/Awards/ToastPresenter.h"
#include "Game/Achievement/Profile/ProfileState.h"
#include "Game/Achievement/Progress/IDailyDrawStreakService.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/DadiZaze/Screens/DadiZazeModeListState.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/DrawingLibrary/Menu/GroupPreviewState.h"
#include "Game/DrawingLibrary/Menu/MainMenuMediator.h"
#include "Game/DrawingLibrary/Menu/MainMenuPreviewGridAdapter.h"
#include "Game/DrawingLibrary/Menu/SocialPagesConfig.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookState.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Services/Outreach/IAnalyticService.h"

namespace quenrel {

MainMenuState::MainMenuState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                             IAssetProvider* assetProvider, ILocalizationService* localizationService,
                             ILocalizedTextApplier* localizedTextApplier, IAppNotificationService* notifications,
                             IAchievementToastService* toasts, IDrawingDataService* drawings,
                             IProgressService* progress, IDailyDrawStreakService* streak,
                             IAchievementStickerProvider* stickers, IAvatarService* avatar, IAnalyticService* analytics)
    : _stateMachine(stateMachine),
      _sceneLoader(sceneLoader),
      _uiFactory(uiFactory),
      _assetProvider(assetProvider),
      _localizationService(localizationService),
      _localizedTextApplier(localizedTextApplier),
      _notifications(notifications),
      _toasts(toasts),
      _drawings(drawings),
      _progress(progress),
      _streak(streak),
      _stickers(stickers),
      _avatar(avatar),
      _analytics(analytics) {}

// Defined here, where the mediator and the adapter are complete types; the header only declares
// them.
MainMenuState::~MainMenuState() = default;

void MainMenuState::Enter() { RunSafe(ShowMenu(_visit.Enter()), "[MainMenuState] Showing the menu"); }

// May run before SetupUI, while the scene still loads; then there is no mediator or adapter, and
// the saved scroll position stays as it was.
void MainMenuState::Exit() {
    _visit.Exit();
    _progress->OnExperienceChanged.UnsubscribeAll(this);
    _streak->OnStreakUpdated.UnsubscribeAll(this);
    if (_mainMenuMediator) {
        _mainMenuMediator->UnsubscribeAll(this);
        // Read while the tiles are still there, as an emptied grid could report another position.
        _savedScrollPosition = _mainMenuMediator->GetScrollPosition();
        _mainMenuMediator->ClearPreviewItems();
        _mainMenuMediator = nullptr;  // goes with its scene
    }
    // Comes after ClearPreviewItems, because the grid was given this adapter as a plain pointer.
    if (_previewGridAdapter) _previewGridAdapter->Dispose();
    _previewGridAdapter = nullptr;
}

Task<> MainMenuState::ShowMenu(CancelToken left) {
    co_await _sceneLoader->LoadAsync(SceneEnum::MainMenu);
    if (left.IsCancelled()) co_return;
    SetupUI();
    co_await RefreshAvatarPreviewAsync(left);
}

Task<> MainMenuState::RefreshAvatarPreviewAsync(CancelToken left) {
    co_await _avatar->InitializeAsync({});
    // InitializeAsync gets no token of this visit, so it may finish after Exit has cleared the
    // mediator used below.
    if (left.IsCancelled()) co_return;
    const std::vector<AvatarLayerSprite> sprites = _avatar->GetCurrentLayerSprites();
    if (!sprites.empty()) _mainMenuMediator->SetLayeredAvatar(sprites);
}

void MainMenuState::SetupUI() {
    _mainMenuMediator = _uiFactory->CreateMainMenu();
    // Goes before the setters below, which use the pointers it stores.
    _mainMenuMediator->Construct(Camera::Main(), _localizationService, _localizedTextApplier);
    SubscribeToMenu();
    _mainMenuMediator->SetExperience(_progress->GetExperience());
    _mainMenuMediator->SetStreak(_streak->IsStreakActive(), _streak->CurrentDayCount());

    // Has to be held by a shared_ptr: LoadSpriteAsync calls shared_from_this, which throws for an
    // object without one.
    _previewGridAdapter = std::make_shared<MainMenuPreviewGridAdapter>(
        _uiFactory, _assetProvider, _localizationService,
        MainMenuPreviewGridAdapter::Taps{[this](const std::string& groupId) { OnGroupClick(groupId); },
                                         [this] { OnDadiZazeClick(); }, [this] { OnMultiplayerClick(); }});
    _mainMenuMediator->InitializeVirtualizedGrid(_previewGridAdapter.get());
    _mainMenuMediator->SetPreviewEntries(MakeEntries());
    // Set when the entries are in, so that it applies to the filled grid. On the first visit it is
    // 1, the top.
    _mainMenuMediator->SetScrollPosition(_savedScrollPosition);

    if (ToastPresenter* toasts = _uiFactory->CreateToastLayer(Camera::Main(), nullptr)) {
        toasts->Construct(_toasts, _uiFactory, _stickers, 1);
    }
}

void MainMenuState::SubscribeToMenu() {
    MainMenuMediator& menu = *_mainMenuMediator;
    menu.SavedClicked.Subscribe(this, [this] { _stateMachine->Enter<SketchbookState>(); });
    menu.AchievementsClicked.Subscribe(this, [this] { _stateMachine->Enter<ProfileState>(ProfileEntryPayload()); });
    menu.DadiZazeClicked.Subscribe(this, &MainMenuState::OnDadiZazeClick);
    menu.MultiplayerClicked.Subscribe(this, &MainMenuState::OnMultiplayerClick);
    menu.GroupClicked.Subscribe(this, &MainMenuState::OnGroupClick);

    const auto configured = _assetProvider->LoadAsset<SocialPagesConfig>("Configs/SocialPagesConfig");
    const SocialPagesConfig pages = configured ? *configured : SocialPagesConfig{};
    menu.ShowSocialButtons(pages);
    // Each handler keeps its own copy of the address, since pages ends with this method.
    const auto opens = [](const std::string& address) { return [address] { OpenWebAddress(address); }; };
    menu.FacebookClicked.Subscribe(this, opens(pages.facebook));
    menu.InstagramClicked.Subscribe(this, opens(pages.instagram));
    menu.TiktokClicked.Subscribe(this, opens(pages.tiktok));
    menu.YoutubeClicked.Subscribe(this, opens(pages.youtube));

    // This handler and the next sit on services, not on the menu, and use _mainMenuMediator
    // without a check. Exit therefore has to take them off before it clears the pointer.
    _progress->OnExperienceChanged.Subscribe(this, [this](int xp) { _mainMenuMediator->SetExperience(xp); });
    _streak->OnStreakUpdated.Subscribe(this, [this](int days) { _mainMenuMediator->SetStreak(days > 0, days); });
}

// The two special entries come first, then the groups in the order the service gives them: three
// groups make five entries. An entry keeps a pointer to its group, which has to live as long as
// the tiles do.
std::vector<MainMenuPreviewEntry> MainMenuState::MakeEntries() const {
    std::vector entries = {MainMenuPreviewEntry::ArtBattle(1), MainMenuPreviewEntry::DadiZaze(1)};
    for (const PreviewGroupConfig* group : _drawings->GetAllGroups()) {
        entries.push_back(MainMenuPreviewEntry::GroupEntry(*group, 1));
    }
    return entries;
}

void MainMenuState::OnDadiZazeClick() { _stateMachine->Enter<DadiZazeModeListState>(); }

void MainMenuState::OnMultiplayerClick() { _stateMachine->Enter<MultiplayerListState>(); }

void MainMenuState::OnGroupClick(const std::string& groupId) {
    const PreviewGroupConfig* group = _drawings->GetGroupById(groupId);
    if (!group) return;
    // The flag marks groups that cannot be opened yet: they get the notice below, the others their
    // screen.
    if (!group->isDeveloped) {
        // The id is used before the state changes, as leaving the menu can destroy the tile it
        // came from; the group itself comes from the drawing service.
        _analytics->ClickToUnlockGroup(groupId);
        _stateMachine->Enter<GroupPreviewState>(group);
        return;
    }
    _analytics->ClickToLockGroup(groupId);
    // The id makes the key differ from group to group, as "group:dev:cats" and "group:dev:cars".
    _notifications->Enqueue({
        .DedupKey = "group:dev:" + group->groupId,
        .Type = AppNotificationType::Info,
        .Priority = AppNotificationPriority::Normal,
        .TitleKey = LocKeys::MainMenu::DrawingsInDevelopment,
        .TitleFallback = "Drawings are in development and will be available soon.",
        .ShowTimeOverride = 2.5f,
    });
}

}  // namespace quenrel
