/*
 * Declares the state in which the game begins. Its routines and tasks run on after the first
 * screen has replaced it and reach fields and services through this object, so it must outlive
 * them; the container keeps it as a single one. Two flags keep a second Enter from doubling the
 * flow and the adverts routine while they are under way.
 */
#pragma once

#include <functional>

#include "Game/Infrastructure/Runtime/IRoutineRunner.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/Services/Outreach/IDeepLinkService.h"

namespace quenrel {

class DrawingGuard;
class IAchievementService;
class IAchievementToastService;
class IAdsStartupFlowService;
class IAppLifecycleState;
class IAppNotificationService;
class IConsentManagerService;
class IDadiZazeLevelDataService;
class IDialogService;
class IDrawingDataService;
class IDrawingSaveService;
class IFriendsService;
class IGameInviteInboxController;
class IImageGenerator;
class ILocalizationService;
class IMainThreadDispatcher;
class IPathProvider;
class IPushNotificationService;
class IPushTokenService;
class IRealtimeMultiplayerService;
class IUIFactory;
class StateMachine;

// The start: the first screen as soon as there can be one, everything else after it, a little in each frame. What fails
// is logged and does not keep the rest from starting. It also stays the door for links that arrive later.
class BootstrapState : public IState {
public:
    // The order of the parameters is free for the container, which fills them in by type. The
    // initializer list follows the order of the fields.
    BootstrapState(StateMachine* stateMachine, IDrawingSaveService* drawingSaveService, IPathProvider* pathProvider,
                   IDrawingDataService* drawingDataService, IPushNotificationService* pushNotificationService,
                   IConsentManagerService* consentManagerService, IAchievementToastService* achievementToastService,
                   IAchievementService* achievementService, IDadiZazeLevelDataService* dadiZazeLevelDataService,
                   IMainThreadDispatcher* mainThreadDispatcher, IRoutineRunner* routineRunner,
                   IImageGenerator* imageGenerator, ILocalizationService* localizationService,
                   IAppNotificationService* appNotificationService, IUIFactory* uiFactory,
                   IDeepLinkService* deepLinkService, IAdsStartupFlowService* adsStartupFlowService,
                   IAppLifecycleState* appLifecycleState, IGameInviteInboxController* gameInviteInboxController,
                   IFriendsService* friendsService, IPushTokenService* pushTokenService, IDialogService* dialogService,
                   IRealtimeMultiplayerService* realtime, DrawingGuard* drawingGuard);

    // Subscribes to links, loads drawings and texts and returns; the first screen comes a frame
    // later from InitFlow.
    void Enter() override;
    void Exit() override {}  // the start goes on behind the first screen

private:
    Routine InitFlow();
    Routine WaitForInitialSceneTransitionToSettle();
    Routine ActiveSeconds(float seconds);  // time without focus doesn't count
    Routine DeferredInit();

    void StartDeferredAdsStartup();
    // Gives up after a timeout, whereas the push token routine below keeps trying.
    Routine DeferredAdsStartupCo();
    Routine DeferredPushTokenInitCo();
    Task<> InitializePushTokenServiceAsync();
    Task<> WarmUpFriendsForInviteInboxAsync();

    void OnDeepLinkReceived(const DeepLinkResult& link);
    // For the start, when there is no drawing to leave first. Links that come later take
    // HandleDeepLink, which goes through DrawingGuard.
    void HandleDeepLinkOrEnterMenu();
    void HandleDeepLink(const DeepLinkResult& link);
    bool LeadsHere(const DeepLinkResult& link) const;  // to the room in which the player is
    void Follow(const DeepLinkResult& link);
    void HandleFriendInvite(const DeepLinkResult& link);
    void EnterMultiplayer(const DeepLinkResult& link);

    // For steps that are done when the call returns; a task needs RunSafe.
    void Safe(const std::function<void()>& action, const std::string& name);

    // Given from outside and not deleted here. The routines still use them long after Enter has
    // returned.
    StateMachine* _stateMachine;
    IDrawingSaveService* _drawingSaveService;
    IPathProvider* _pathProvider;
    IDrawingDataService* _drawingDataService;
    IPushNotificationService* _pushNotificationService;
    IConsentManagerService* _consentManagerService;
    IAchievementToastService* _achievementToastService;
    IAchievementService* _achievementService;
    IDadiZazeLevelDataService* _dadiZazeLevelDataService;
    IMainThreadDispatcher* _mainThreadDispatcher;
    IRoutineRunner* _routineRunner;
    IImageGenerator* _imageGenerator;
    ILocalizationService* _localizationService;
    IAppNotificationService* _appNotificationService;
    IUIFactory* _uiFactory;
    IDeepLinkService* _deepLinkService;
    IAdsStartupFlowService* _adsStartupFlowService;
    IAppLifecycleState* _appLifecycleState;
    IGameInviteInboxController* _gameInviteInboxController;
    IFriendsService* _friendsService;
    IPushTokenService* _pushTokenService;
    IDialogService* _dialogService;
    IRealtimeMultiplayerService* _realtime;
    DrawingGuard* _drawingGuard;

    // Set by Enter and cleared at the end of InitFlow, so it covers the settling and DeferredInit
    // too.
    bool _initFlowRuns = false;
    // Stays set once TryStart has been called, also when that threw; cleared when the timeout
    // passes first.
    bool _adsStartupRequested = false;
};

}  // namespace quenrel
