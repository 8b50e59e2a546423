/*
 * Declares the state behind the main menu, which outlives the menu it shows: mediator and adapter
 * come and go with each visit, while the service pointers and the scroll position stay. Enter
 * starts a visit without waiting for the menu to be complete, and Exit ends it. The private
 * methods are the steps in between and the handlers of taps.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Async/Task.h"
#include "Engine/Base/Ref.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

// Names are enough here, as the class holds pointers to these types and no objects of them.
class IAchievementStickerProvider;
class IAchievementToastService;
class IAnalyticService;
class IAppNotificationService;
class IAssetProvider;
class IAvatarService;
class IDailyDrawStreakService;
class IDrawingDataService;
class ILocalizationService;
class ILocalizedTextApplier;
class IProgressService;
class ISceneLoader;
class IUIFactory;
class MainMenuMediator;
class MainMenuPreviewGridAdapter;
class StateMachine;
struct MainMenuPreviewEntry;

// The hub of the game: from here every road leads out, and most lead back.
class MainMenuState : public IState, public IGameInvitePollingAllowedState {
public:
    MainMenuState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                  IAssetProvider* assetProvider, ILocalizationService* localizationService,
                  ILocalizedTextApplier* localizedTextApplier, IAppNotificationService* notifications,
                  IAchievementToastService* toasts, IDrawingDataService* drawings, IProgressService* progress,
                  IDailyDrawStreakService* streak, IAchievementStickerProvider* stickers, IAvatarService* avatar,
                  IAnalyticService* analytics);
    ~MainMenuState() override;

    void Enter() override;
    void Exit() override;

private:
    Task<> ShowMenu(CancelToken left);
    void SetupUI();
    Task<> RefreshAvatarPreviewAsync(CancelToken left);
    void SubscribeToMenu();
    std::vector<MainMenuPreviewEntry> MakeEntries() const;
    void OnDadiZazeClick();
    void OnMultiplayerClick();
    void OnGroupClick(const std::string& groupId);

    // This pointer and the other service pointers below are not owned; what they point to has to
    // outlive the state.
    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IUIFactory* _uiFactory;
    IAssetProvider* _assetProvider;
    ILocalizationService* _localizationService;
    ILocalizedTextApplier* _localizedTextApplier;
    IAppNotificationService* _notifications;
    IAchievementToastService* _toasts;
    IDrawingDataService* _drawings;
    IProgressService* _progress;
    IDailyDrawStreakService* _streak;
    IAchievementStickerProvider* _stickers;
    IAvatarService* _avatar;
    IAnalyticService* _analytics;

    // Gives each visit its token, which tells a waiting task that the player has left.
    EnterVersion _visit;
    // Set by SetupUI and cleared by Exit; tasks check their token before using it.
    Ref<MainMenuMediator> _mainMenuMediator;
    // Shared with picture loads still under way, which can outlast the visit.
    std::shared_ptr<MainMenuPreviewGridAdapter> _previewGridAdapter;
    float _savedScrollPosition = 1;  // the top
};

}  // namespace quenrel
