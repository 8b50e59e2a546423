/*
 * Declares the main menu as a state with Enter and Exit, along with what it remembers between
 * visits. The services come in through the constructor as plain pointers, so they must outlive the
 * state.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Async/Task.h"
#include "Engine/Base/Ref.h"
#include "Game/Achievement/IAchievementService.h"
#include "Game/Achievement/IDailyDrawStreakService.h"
#include "Game/Achievement/IProgressService.h"
#include "Game/DrawingLibrary/IDrawingDataService.h"
#include "Game/Infrastructure/IAchievementToastService.h"
#include "Game/Infrastructure/IAppNotificationService.h"
#include "Game/Infrastructure/IAssetProvider.h"
#include "Game/Infrastructure/ILocalizedTextApplier.h"
#include "Game/Infrastructure/ISceneLoader.h"
#include "Game/Infrastructure/IState.h"
#include "Game/Infrastructure/IUIFactory.h"
#include "Game/Services/IAnalyticService.h"

namespace quenrel {

class MainMenuMediator;
class MainMenuPreviewGridAdapter;
class StateMachine;
// Can stay incomplete here because MakeEntries is only declared; code that defines or calls it
// needs the full type.
struct MainMenuPreviewEntry;

// The hub of the game: from here every road leads out, and most lead back.
class MainMenuState : public IState, public IGameInvitePollingAllowedState {
public:
    MainMenuState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                  IAssetProvider* assetProvider, ILocalizationService* localizationService,
                  ILocalizedTextApplier* localizedTextApplier, IAppNotificationService* notifications,
                  IAchievementToastService* toasts, IDrawingDataService* drawings, IProgressService* progress,
                  IDailyDrawStreakService* streak, IAchievementStickerProvider* stickers, IAnalyticService* analytics);
    ~MainMenuState() override;

    void Enter() override;
    void Exit() override;

private:
    // The version is passed by value, so a run keeps the number it was started with even if
    // _enterVersion moves on meanwhile.
    Task<> ShowMenu(int version);
    void SetupUI();
    void SubscribeToMenu();
    std::vector<MainMenuPreviewEntry> MakeEntries() const;
    void OnGroupClick(const std::string& groupId);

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
    IAnalyticService* _analytics;

    int _enterVersion = 0;
    // A Ref turns empty once its target is destroyed, so test it before use.
    Ref<MainMenuMediator> _mainMenuMediator;
    std::shared_ptr<MainMenuPreviewGridAdapter> _previewGridAdapter;
    // Kept in the state and not in the mediator, so that it can outlast the screen. MainMenuTests
    // scrolls to 0.25, visits a group and expects 0.25 again, within 0.01.
    float _savedScrollPosition = 1;  // the top
};

}  // namespace quenrel
