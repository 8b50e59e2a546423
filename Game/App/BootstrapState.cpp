/*
 * Runs the start of the game and brings the player to where links lead. Enter loads what the first
 * screen needs and starts InitFlow, which opens the menu or the link's screen after one frame,
 * lets it settle and then initializes the remaining services over several frames. Adverts and push
 * tokens wait in routines of their own, for time that the player spends with the app. Links that
 * come later pass through the main thread's queue to HandleDeepLink.
 */
#include "Game/App/BootstrapState.h"

#include "Engine/Base/Time.h"
#include "Engine/UI/Rectangle.h"
#include "Game/Achievement/Awards/IAchievementService.h"
#include "Game/Achievement/Awards/IAchievementToastService.h"
#include "Game/Achievement/Profile/ProfileState.h"
#include "Game/App/DrawingGuard.h"
#include "Game/DadiZaze/Rules/IDadiZazeLevelDataService.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/IImageGenerator.h"
#include "Game/Infrastructure/Assets/IPathProvider.h"
#include "Game/Infrastructure/Banners/NotificationOverlay.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"
#include "Game/Infrastructure/Runtime/IMainThreadDispatcher.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/Storage/MultiplayerEntryPayload.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/MultiplayerCreateOrJoinRoomState.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Rooms/InviteCode.h"
#include "Game/Services/Adverts/IAdService.h"
#include "Game/Services/Adverts/IConsentManagerService.h"
#include "Game/Services/Device/DevicePerformanceManager.h"
#include "Game/Services/Outreach/IPushNotificationService.h"
#include "Game/Social/Friends/FriendCodeInput.h"
#include "Game/Social/Friends/IFriendsService.h"
#include "Game/Social/Inbox/IGameInviteInboxController.h"
#include "Game/Social/Inbox/IPushTokenService.h"

namespace quenrel {

namespace {

// In seconds. It has to be longer than the longest delay below, or devices of that level could not
// start their adverts in time.
constexpr float kAdsStartupTimeout = 45;
constexpr float kBetweenPushTokenTries = 60;  // the server may come later

// A slow device gets more time for its first screen.
float GetAdsStartupDelay() {
    switch (DevicePerformanceManager::ActiveLevel()) {
        case PerformanceLevel::Low:
            return 2.5f;
        case PerformanceLevel::Medium:
            return 1.5f;
        case PerformanceLevel::High:
            return 0.8f;
        case PerformanceLevel::Ultra:
            return 0.5f;
    }
    return 1.0f;
}

// Whether there can be such a friend or such a room. Only the server knows whether there is.
bool CanBeRead(const DeepLinkResult& link) {
    // A link of another type is taken for a friend's. Its code must already be in normal form: if
    // normalizing would change it, the link is refused and not repaired.
    if (link.LinkType == DeepLinkResult::Type::Multiplayer) return TryParseInvite(link.Invite).has_value();
    return link.Code.size() == kFriendCodeLength && NormalizeFriendCodeInput(link.Code) == link.Code;
}

}  // namespace

BootstrapState::BootstrapState(
    StateMachine* stateMachine, IDrawingSaveService* drawingSaveService, IPathProvider* pathProvider,
    IDrawingDataService* drawingDataService, IPushNotificationService* pushNotificationService,
    IConsentManagerService* consentManagerService, IAchievementToastService* achievementToastService,
    IAchievementService* achievementService, IDadiZazeLevelDataService* dadiZazeLevelDataService,
    IMainThreadDispatcher* mainThreadDispatcher, IRoutineRunner* routineRunner, IImageGenerator* imageGenerator,
    ILocalizationService* localizationService, IAppNotificationService* appNotificationService, IUIFactory* uiFactory,
    IDeepLinkService* deepLinkService, IAdsStartupFlowService* adsStartupFlowService,
    IAppLifecycleState* appLifecycleState, IGameInviteInboxController* gameInviteInboxController,
    IFriendsService* friendsService, IPushTokenService* pushTokenService, IDialogService* dialogService,
    IRealtimeMultiplayerService* realtime, DrawingGuard* drawingGuard)
    : _stateMachine(stateMachine),
      _drawingSaveService(drawingSaveService),
      _pathProvider(pathProvider),
      _drawingDataService(drawingDataService),
      _pushNotificationService(pushNotificationService),
      _consentManagerService(consentManagerService),
      _achievementToastService(achievementToastService),
      _achievementService(achievementService),
      _dadiZazeLevelDataService(dadiZazeLevelDataService),
      _mainThreadDispatcher(mainThreadDispatcher),
      _routineRunner(routineRunner),
      _imageGenerator(imageGenerator),
      _localizationService(localizationService),
      _appNotificationService(appNotificationService),
      _uiFactory(uiFactory),
      _deepLinkService(deepLinkService),
      _adsStartupFlowService(adsStartupFlowService),
      _appLifecycleState(appLifecycleState),
      _gameInviteInboxController(gameInviteInboxController),
      _friendsService(friendsService),
      _pushTokenService(pushTokenService),
      _dialogService(dialogService),
      _realtime(realtime),
      _drawingGuard(drawingGuard) {}

void BootstrapState::Enter() {
    _deepLinkService->Received.Subscribe(this, &BootstrapState::OnDeepLinkReceived);
    // Loaded before InitFlow starts, because a link may name a drawing, which EnterMultiplayer
    // then looks up.
    Safe([this] { _drawingDataService->Load(); }, "_drawingDataService.Load");
    Safe([this] { _localizationService->Initialize(); }, "_localizationService.Initialize");
    // Has to follow Initialize, as the direction depends on the language in use, and has to come
    // before the first screen is opened.
    Rectangle::SetMirrored(_localizationService->IsRightToLeftText());
    // Entered again while the flow runs, the state loads drawings and texts anew but starts no
    // second flow.
    if (_initFlowRuns) return;
    _initFlowRuns = true;
    _routineRunner->StartRoutine(InitFlow());
}

// The frame at the start lets Enter return before another state is entered from here. The adverts
// routine starts first and runs alongside, so its delay already counts while the first screen is
// opening. DeferredInit comes last: the first screen can't count on the save service, the paths or
// the image generator having been initialized by this flow.
Routine BootstrapState::InitFlow() {
    co_await NextFrame{};
    StartDeferredAdsStartup();
    HandleDeepLinkOrEnterMenu();
    co_await WaitForInitialSceneTransitionToSettle();
    co_await DeferredInit();
    _initFlowRuns = false;
}

Routine BootstrapState::WaitForInitialSceneTransitionToSettle() {
    for (int i = 0; i < 3; ++i) co_await NextFrame{};
    co_await ActiveSeconds(1.5f);
}

// Adds up frames with the player in front and keeps the sum over a break: for 5 seconds, 3 in
// front, 60 away and 2 in front will do. With 0 seconds it just waits for the player to be there.
Routine BootstrapState::ActiveSeconds(float seconds) {
    for (float active = 0; active < seconds;) {
        co_await NextFrame{};
        if (_appLifecycleState->IsPlayerWithUs()) active += Time::UnscaledDelta();
    }
    while (!_appLifecycleState->IsPlayerWithUs()) co_await NextFrame{};
}

// One thing a frame.
Routine BootstrapState::DeferredInit() {
    co_await NextFrame{};
    Safe([this] { _uiFactory->CreateNotificationOverlay()->Construct(_appNotificationService, _uiFactory); },
         "NotificationOverlay");
    co_await NextFrame{};
    // Safe catches what is thrown before there is a task; the task itself goes to RunSafe with a
    // message of its own. The steps below don't wait for it.
    Safe(
        [this] {
            RunSafe(_consentManagerService->InitializeCoreAsync(false),
                    "[Bootstrap] _consentManagerService.InitializeCoreAsync failed");
        },
        "_consentManagerService.InitializeCoreAsync");
    co_await NextFrame{};
    Safe([this] { _pathProvider->Initialize(); }, "_pathProvider.Initialize");
    Safe([this] { _imageGenerator->Initialize(_pathProvider); }, "_imageGenerator.Initialize");
    co_await NextFrame{};
    Safe([this] { _drawingSaveService->Initialize(); }, "_drawingSaveService.Initialize");
    co_await NextFrame{};
    Safe([this] { _dadiZazeLevelDataService->Load(); }, "_dadiZazeLevelDataService.Load");
    co_await NextFrame{};
    Safe([this] { _pushNotificationService->Initialize(); }, "_pushNotificationService.Initialize");
    co_await NextFrame{};
    // Started as a routine of its own and not awaited, because it goes on trying for as long as
    // the service isn't initialized and would hold up the steps below.
    _routineRunner->StartRoutine(DeferredPushTokenInitCo());
    _achievementService->OnUnlocked.Subscribe(_achievementToastService, &IAchievementToastService::Enqueue);
    co_await NextFrame{};
    // Not awaited, so the inbox starts a frame later whether the friends are there or not.
    RunSafe(WarmUpFriendsForInviteInboxAsync(), "[Bootstrap] WarmUpFriendsForInviteInboxAsync failed");
    co_await NextFrame{};
    Safe([this] { _gameInviteInboxController->Start(); }, "GameInviteInboxController.Start");
}

// --- adverts, push messages and friends ------------------------------------------------------------------------------

void BootstrapState::StartDeferredAdsStartup() {
    if (_adsStartupRequested) return;
    _adsStartupRequested = true;
    _routineRunner->StartRoutine(DeferredAdsStartupCo());
}

// Starts the adverts once the app has been in front without a break for the delay. The timeout counts every frame.
Routine BootstrapState::DeferredAdsStartupCo() {
    co_await NextFrame{};
    float active = 0;
    for (float elapsed = 0; elapsed < kAdsStartupTimeout; elapsed += Time::UnscaledDelta()) {
        co_await NextFrame{};
        // A break sets the count back to 0, unlike in ActiveSeconds. With a delay of 0.8 seconds,
        // 0.6 in front, a break and 0.6 more aren't enough.
        active = _appLifecycleState->IsPlayerWithUs() ? active + Time::UnscaledDelta() : 0;
        if (active < GetAdsStartupDelay()) continue;
        try {
            _adsStartupFlowService->TryStart();
        } catch (...) {
            LogException("[Bootstrap] Ads startup flow failed");
        }
        co_return;
    }
    // Time ran out. Clearing the flag lets a later run of InitFlow ask again.
    _adsStartupRequested = false;
}

Routine BootstrapState::DeferredPushTokenInitCo() {
    for (int i = 0; i < 3; ++i) co_await NextFrame{};
    co_await ActiveSeconds(5);
    // A try isn't awaited. Its outcome is seen in the next round, after 60 more seconds with the
    // player in front, and the loop ends once the service calls itself initialized.
    while (!_pushTokenService->IsInitialized()) {
        RunSafe(InitializePushTokenServiceAsync(), "[Bootstrap] InitializePushTokenServiceAsync failed");
        co_await ActiveSeconds(kBetweenPushTokenTries);
    }
}

// Both work only with a connection, and do without one quietly.
Task<> BootstrapState::InitializePushTokenServiceAsync() {
    if (!_appLifecycleState->IsPlayerWithUs()) co_return;
    try {
        co_await _pushTokenService->InitializeAsync(false, {});
    } catch (...) {
    }
}

Task<> BootstrapState::WarmUpFriendsForInviteInboxAsync() {
    // If the player is away at this moment the step is skipped, and this flow doesn't repeat it.
    if (!_appLifecycleState->IsPlayerWithUs()) co_return;
    try {
        if (!_friendsService->IsInitialized()) co_await _friendsService->InitializeAsync({});
    } catch (...) {
    }
}

// --- links -----------------------------------------------------------------------------------------------------------

void BootstrapState::OnDeepLinkReceived(const DeepLinkResult& link) {
    // The link is copied into the queue, since the reference may be gone when the main thread gets
    // to it.
    _mainThreadDispatcher->Enqueue([this, link] { HandleDeepLink(link); });
}

void BootstrapState::HandleDeepLinkOrEnterMenu() {
    // No link and an unreadable one both end in the menu, the second after Refuse, so the player
    // isn't left without a screen.
    const std::optional<DeepLinkResult> link = _deepLinkService->Consume();
    if (link && CanBeRead(*link)) return Follow(*link);
    if (link) _deepLinkService->Refuse();
    _stateMachine->Enter<MainMenuState>();
}

void BootstrapState::HandleDeepLink(const DeepLinkResult& link) {
    if (!CanBeRead(link)) return _deepLinkService->Refuse();
    if (LeadsHere(link)) return;  // whoever clicks it again wants the game's window back
    // The guard gets the rest of the way as a function with its own copy of the link, because
    // leaving a drawing may take longer than this call.
    RunSafe(_drawingGuard->LeaveFor([this, link] { Follow(link); }), "[Bootstrap] Following a link failed");
}

bool BootstrapState::LeadsHere(const DeepLinkResult& link) const {
    const std::optional<InviteCode> invite = TryParseInvite(link.Invite);
    const RealtimeRoom* room = _realtime->CurrentRoom();
    // Both must match: a room of the same name in another region is another room. Without a
    // readable invitation or a current room the answer is no.
    return invite && room && invite->region == _realtime->CurrentRegionShort() &&
           IsSameRoomName(invite->room, room->Name);
}

void BootstrapState::Follow(const DeepLinkResult& link) {
    _dialogService->HideCurrentDialog();  // or it would stay over the screen that the link leads to
    if (link.LinkType == DeepLinkResult::Type::Friend) {
        HandleFriendInvite(link);
    } else {
        EnterMultiplayer(link);
    }
}

void BootstrapState::HandleFriendInvite(const DeepLinkResult& link) {
    _stateMachine->Enter<ProfileState>(ProfileEntryPayload{link.Code});
    // It may have come in a room or on the way into one, where the others would wait for the player for ever.
    _realtime->SetNetworkingEnabled(false);
}

void BootstrapState::EnterMultiplayer(const DeepLinkResult& link) {
    MultiplayerEntryPayload payload;
    payload.inviteCode = link.Invite;
    payload.invitePassword = link.Password;
    // A drawing that fails to load costs the link its drawing, not its room: drawingConfig then
    // stays as the payload was made, and the player still gets to the room screen.
    try {
        if (!link.DrawingId.empty()) {
            payload.drawingConfig = _drawingDataService->GetMultiplayerDrawingById(link.DrawingId);
        }
    } catch (...) {
        LogException("[Bootstrap][DeepLink] drawing load failed");
    }
    _stateMachine->Enter<MultiplayerCreateOrJoinRoomState>(std::move(payload));
}

// ---------------------------------------------------------------------------------------------------------------------

void BootstrapState::Safe(const std::function<void()>& action, const std::string& name) {
    // Catches exceptions of whatever type, so that callers can go on with the next step. It covers
    // the call itself and not work that goes on after the call returns.
    try {
        action();
    } catch (...) {
        LogException("[Bootstrap] " + name + " failed");
    }
}

}  // namespace quenrel
