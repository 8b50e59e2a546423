/*
 * Fills the container with the services, screens and state machine of the game. InstallBindings
 * mostly writes down recipes: a row ties the type that others ask for to the class or function
 * that makes it, and the object comes into being at the first request. GoOnline then swaps in the
 * real network and, where needed, a server of the game's own, and BuildEagerServices asks for the
 * services that can't wait. The three have to run in this order, because GoOnline replaces rows
 * that InstallBindings wrote and BuildEagerServices already makes objects from them.
 */
#include "Game/App/BootstrapInstaller.h"

#include "Engine/Data/Shipped.h"
#include "Engine/Scene/Node.h"
#include "Engine/Services/ScriptedDesktop.h"
#include "Engine/Services/StoreReview.h"
#include "Game/Achievement/Awards/AchievementCatalogProvider.h"
#include "Game/Achievement/Awards/AchievementService.h"
#include "Game/Achievement/Awards/AchievementStickerProvider.h"
#include "Game/Achievement/Awards/AchievementToastService.h"
#include "Game/Achievement/Awards/PrefsAchievementStorage.h"
#include "Game/Achievement/FriendsTab/FriendsTab.h"
#include "Game/Achievement/FriendsTab/PublicProfile.h"
#include "Game/Achievement/FriendsTab/SupportId.h"
#include "Game/Achievement/Player/AvatarProvider.h"
#include "Game/Achievement/Player/LocalProfileService.h"
#include "Game/Achievement/Player/NicknameService.h"
#include "Game/Achievement/Profile/ProfileState.h"
#include "Game/Achievement/Progress/DailyDrawStreakService.h"
#include "Game/Achievement/Progress/ProfileStatsService.h"
#include "Game/Achievement/Progress/ProgressService.h"
#include "Game/App/AdsStartupFlowService.h"
#include "Game/App/BootstrapState.h"
#include "Game/App/ConsentManagerService.h"
#include "Game/App/DrawingFactory.h"
#include "Game/App/DrawingGuard.h"
#include "Game/App/GameInvitePollingStateGuard.h"
#include "Game/App/PlayerStorage.h"
#include "Game/App/UIFactory.h"
#include "Game/Avatar/Editor/AvatarEditorState.h"
#include "Game/Avatar/Service/AvatarService.h"
#include "Game/DadiZaze/Battle/DadiZazeFactory.h"
#include "Game/DadiZaze/Battle/FirebaseDadiZazeService.h"
#include "Game/DadiZaze/Hud/DadiZazeUIFactory.h"
#include "Game/DadiZaze/Rules/DadiZazeLevelDataService.h"
#include "Game/DadiZaze/Screens/DadiZazeBootstrapState.h"
#include "Game/DadiZaze/Screens/DadiZazeCompleteState.h"
#include "Game/DadiZaze/Screens/DadiZazeLoopState.h"
#include "Game/DadiZaze/Screens/DadiZazeModeListState.h"
#include "Game/DrawScripts/Brushes/BrushHudService.h"
#include "Game/DrawScripts/Brushes/LineTypeSettingsService.h"
#include "Game/DrawingLibrary/Catalogue/ContentPolicyConfigProvider.h"
#include "Game/DrawingLibrary/Catalogue/ContentPolicyService.h"
#include "Game/DrawingLibrary/Catalogue/DrawingDataService.h"
#include "Game/DrawingLibrary/Catalogue/RegionService.h"
#include "Game/DrawingLibrary/Menu/GroupPreviewState.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/DrawingLibrary/Packs/AndroidAssetPackDeliveryService.h"
#include "Game/DrawingLibrary/Packs/DrawingContentLocator.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/DrawingLibrary/Replay/DrawingReplayState.h"
#include "Game/DrawingLibrary/Saving/DrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/DrawingSnapshotService.h"
#include "Game/DrawingLibrary/Saving/FinishedDrawing.h"
#include "Game/DrawingLibrary/Saving/ImageGenerator.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookState.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlanResolver.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlaybackService.h"
#include "Game/GuidedDrawing/Templates/ContentCatalog.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Infrastructure/Assets/PathProvider.h"
#include "Game/Infrastructure/Assets/SceneLoader.h"
#include "Game/Infrastructure/Banners/AppNotificationService.h"
#include "Game/Infrastructure/Dialogs/DialogService.h"
#include "Game/Infrastructure/Localization/JsonLocalizationTableProvider.h"
#include "Game/Infrastructure/Localization/LocalizationService.h"
#include "Game/Infrastructure/Localization/LocalizedTextApplier.h"
#include "Game/Infrastructure/Runtime/EngineLogService.h"
#include "Game/Infrastructure/Runtime/MainThreadDispatcherImpl.h"
#include "Game/Infrastructure/Runtime/RoutineRunnerImpl.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Multiplayer/Match/GhostLoader.h"
#include "Game/Multiplayer/Match/MultiplayerDrawBootstrapState.h"
#include "Game/Multiplayer/Match/MultiplayerDrawCompleteState.h"
#include "Game/Multiplayer/Match/MultiplayerDrawLoopState.h"
#include "Game/Multiplayer/Results/MatchResultScreen.h"
#include "Game/Multiplayer/Storage/FirebaseMultiplayerService.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/MultiplayerCreateOrJoinRoomState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/KnownRoom.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/LobbyInvitations.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/LobbyScreen.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RealtimeMultiplayerLobbyState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMatchSaver.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerBootstrapState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawCompleteState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawLoopState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerDrawingPresentationService.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMultiplayerService.h"
#include "Game/Services/Adverts/AdvertBreak.h"
#include "Game/Services/Adverts/AppodealAdService.h"
#include "Game/Services/Adverts/DeviceMemoryService.h"
#include "Game/Services/Adverts/FolderAdverts.h"
#include "Game/Services/Analytics/FirebaseAnalyticsService.h"
#include "Game/Services/Analytics/ServerAnalytics.h"
#include "Game/Services/Device/HapticsService.h"
#include "Game/Services/Device/RemoteConfigService.h"
#include "Game/Services/Device/Settings.h"
#include "Game/Services/Outreach/DeepLinkService.h"
#include "Game/Services/Outreach/InAppReviewService.h"
#include "Game/Services/Outreach/InviteLinks.h"
#include "Game/Services/Outreach/OwnServerHint.h"
#include "Game/Services/Outreach/PlatformInAppReviewRequester.h"
#include "Game/Services/Outreach/PushNotificationService.h"
#include "Game/Services/Outreach/ShareService.h"
#include "Game/Social/Cloud/CloudStorage.h"
#include "Game/Social/Cloud/FirebaseFunctionsCallable.h"
#include "Game/Social/Cloud/GameServer.h"
#include "Game/Social/Cloud/OwnServer.h"
#include "Game/Social/Cloud/RealtimePlayerIdentityService.h"
#include "Game/Social/Friends/FirebaseFriendCodeService.h"
#include "Game/Social/Friends/FirebaseFriendsBackend.h"
#include "Game/Social/Friends/FirebaseGameInviteService.h"
#include "Game/Social/Friends/FriendsService.h"
#include "Game/Social/Friends/LocalFriendsStorage.h"
#include "Game/Social/Inbox/FirebasePushTokenService.h"
#include "Game/Social/Inbox/GameInviteInboxController.h"
#include "Game/Social/Inbox/ServerPushMessaging.h"
#include "Game/SoloDrawing/Easel/EaselBuilder.h"
#include "Game/SoloDrawing/Flow/DrawBootstrapState.h"
#include "Game/SoloDrawing/Flow/DrawCompleteState.h"
#include "Game/SoloDrawing/Flow/DrawLoopState.h"

namespace quenrel {

namespace {

// The fold over the comma writes one row per type in the list, from left to right, with each state
// under its own class. As a row makes a single object, a state keeps its fields from one visit to
// the next; BootstrapState counts on that for its flags.
template <class... TStates>
void BindStates(Container& services) {
    (services.Single<TStates, TStates>(), ...);
}

}  // namespace

// The order of the plain rows doesn't matter, since nothing is made while they are written. What
// matters is that a constructor's parameters have rows of their own: AdsStartupFlowService takes
// IConsentManagerService, IAdService and IProgressService, so the container has to find these
// three before it can make one. Whoever adds a parameter to such a constructor adds a row here if
// the type has none yet.
void BootstrapInstaller::InstallBindings(Container& s) {
    // The ground
    s.Single<ILogService, EngineLogService>();
    // Settings are loaded at the first request and then shared. The functions below that read a
    // server, a consent or a review page from them see the same object, so a value must be set
    // before the service that takes it is made.
    s.Single<Settings>([](Container&) { return std::make_unique<Settings>(Settings::Load()); });
    s.Single<ISceneLoader, SceneLoader>();
    s.Single<IContentCatalog, ContentCatalog>();
    s.Single<IAssetProvider, AssetProvider>();
    s.Single<IJsonConvertor, JsonConvertor>();
    s.Single<IPathProvider, PathProvider>();
    s.Single<PlayerStorage, PlayerStorage>();
    // Unlike the rows above, this makes its object at once: the node is created here, and the
    // component on it already exists when Use hands it to the container. One object stands behind
    // three types, so the part that queues work for the main thread and the part that tells
    // whether the player is with the app are the same. Separate Single rows would make separate
    // objects, none of them on this node.
    auto& dispatcher = Node::Create("MainThreadDispatcher").Add<MainThreadDispatcherImpl>();
    s.Use<MainThreadDispatcherImpl>(dispatcher);
    s.Use<IMainThreadDispatcher>(dispatcher);
    s.Use<IAppLifecycleState>(dispatcher);
    // Also made at once, on a node of its own. BootstrapState hands its routines to this runner,
    // so they go on after the state has been left.
    s.Use<IRoutineRunner>(Node::Create("RoutineRunner").Add<RoutineRunnerImpl>());

    // Achievements, progress and profile
    s.Single<IAchievementCatalogProvider, AchievementCatalogProvider>();
    s.Single<IAchievementStorage, PrefsAchievementStorage>();
    s.Single<IAchievementStickerProvider, AchievementStickerProvider>();
    s.Single<IAchievementService, AchievementService>();
    s.Single<IAchievementToastService, AchievementToastService>();
    s.Single<IProgressService, ProgressService>();
    s.Single<IDailyDrawStreakService, DailyDrawStreakService>();
    s.Single<IProfileService, LocalProfileService>();
    s.Single<IAvatarProvider, AvatarProvider>();
    s.Single<INicknameService, NicknameService>();
    s.Single<IProfileStatsService, ProfileStatsService>();
    // Where both types are the same there is no interface in between, and others ask for the class
    // itself.
    s.Single<PublicProfile, PublicProfile>();
    s.Single<SupportId, SupportId>();
    s.Single<FriendBanners, FriendBanners>();
    s.Single<FriendsTab, FriendsTab>();

    // Avatar
    s.Single<IAvatarLocalStorage, PrefsAvatarLocalStorage>();
    s.Single<IAvatarRuntimeCatalogProvider, AvatarRuntimeCatalogProvider>();
    s.Single<IAvatarSpriteLoader, AvatarSpriteLoader>();
    s.Single<IAvatarRemoteSyncService, CloudAvatarRemoteSyncService>();
    s.Single<IAvatarService, AvatarService>();

    // Drawing
    s.Single<IDrawingFactory, DrawingFactory>();
    s.Single<EaselBuilder, EaselBuilder>();
    s.Single<IImageGenerator, ImageGenerator>();
    s.Single<ILineTypeSettingsService, LineTypeSettingsService>();
    s.Single<IBrushHudService, BrushHudService>();
    s.Single<IFinalDrawingAnimationPlanResolver, FinalDrawingAnimationPlanResolver>();
    s.Single<IFinalDrawingAnimationPlaybackService, FinalDrawingAnimationPlaybackService>();

    // The library
    s.Single<IDrawingContentLocator, DrawingContentLocator>();
    s.Single<IAssetPackStore, InstalledAssetPacks>();
    s.Single<IAssetPackDeliveryService, AndroidAssetPackDeliveryService>();
    s.Single<IRegionService, RegionService>();
    s.Single<IContentPolicyConfigProvider, ContentPolicyConfigProvider>();
    s.Single<IContentPolicyService, ContentPolicyService>();
    s.Single<IDrawingSaveService, DrawingSaveService>();
    s.Single<IDrawingSnapshotService, DrawingSnapshotService>();
    s.Single<FinishedDrawingService, FinishedDrawingService>();
    s.Single<RealtimeMatchSaver, RealtimeMatchSaver>();
    // BootstrapState loads the drawings before it looks at a link, since the link may name one of
    // them for a match.
    s.Single<IDrawingDataService, DrawingDataService>();

    // The way to the server, which leads nowhere until GoOnline or a test says otherwise
    s.Single<INetwork>([](Container&) { return NoNetwork(); });
    // A server named in the settings stays in force in GoOnline as well. An empty name is handed
    // on as it is here, and GoOnline puts another row in its place.
    s.Single<IServerAddress>(
        [](Container& c) { return std::make_unique<FixedServerAddress>(c.Get<Settings>().server); });
    s.Single<ServerConnection, ServerConnection>();
    // The third type makes the same object available as IAuthService too, so the users of the
    // class and those of the interface share one sign-in.
    s.Single<FirebaseAnonymousAuthService, FirebaseAnonymousAuthService, IAuthService>();
    s.Single<IGameServer, GameServer>();
    s.Single<IFirebaseCallable, FirebaseFunctionsCallable>();
    // Built by a function because it needs a folder besides the server. The options not named here
    // keep their defaults.
    s.Single<CloudStorage>([](Container& c) {
        return std::make_unique<CloudStorage>(&c.Get<IGameServer>(),
                                              StorageOptions{.recordings = ShippedFolder("Recordings")});
    });

    // Friends
    s.Single<IFriendCodeService, FirebaseFriendCodeService>();
    s.Single<IFriendsBackend, FirebaseFriendsBackend>();
    s.Single<IFriendsStorage, LocalFriendsStorage>();
    s.Single<IFriendsService, FriendsService>();
    s.Single<IGameInviteService, FirebaseGameInviteService>();
    s.Single<IGameInviteInboxController, GameInviteInboxController>();
    s.Single<IPushMessaging, ServerPushMessaging>();
    // The retry loop in BootstrapState asks this object whether it is initialized and ends when it
    // says yes, so that knowledge lives in here and not in the loop.
    s.Single<IPushTokenService, FirebasePushTokenService>();
    s.Single<IRealtimePlayerIdentityService, RealtimePlayerIdentityService>();
    s.Single<GameInvitePollingStateGuard, GameInvitePollingStateGuard>();

    // Games with others
    s.Single<GhostLoader, GhostLoader>();
    s.Single<IFirebaseMultiplayerService, FirebaseMultiplayerService>();
    s.Single<RoomClient, RoomClient>();
    s.Single<IRealtimeMultiplayerService, RealtimeMultiplayerService>();
    s.Single<KnownRoom, KnownRoom>();
    s.Single<LobbyScreen, LobbyScreen>();
    s.Single<LobbyInvitations, LobbyInvitations>();
    s.Single<RealtimeLobbyRecoveryCache, RealtimeLobbyRecoveryCache>();
    s.Single<RealtimeProgressRecoveryCache, RealtimeProgressRecoveryCache>();
    s.Single<IMultiplayerDrawingPresentationService, MultiplayerDrawingPresentationService>();
    s.Single<IDadiZazeTemplateService, ResourcesTemplateService>();
    s.Single<IDadiZazeUIFactory, DadiZazeUIFactory>();
    s.Single<IDadiZazeFactory, DadiZazeFactory>();
    s.Single<IDadiZazeFirebaseService, FirebaseDadiZazeService>();
    s.Single<IDadiZazeLevelDataService, DadiZazeLevelDataService>();

    // What the device and others do for us. The first four are scripted until OnTheDesktop says otherwise.
    s.Single<IShareSheet, ScriptedShareSheet>();
    s.Single<ILocalNotifications, ScriptedNotifications>();
    s.Single<IMemory, ScriptedMemory>();
    s.Single<IVibrator, ScriptedVibrator>();
    s.Single<IAnalyticsSink, ServerAnalytics>();
    s.Single<IAdMediation, FolderAdverts>();
    // The setting is read when this object is made, which happens once. A later change of it
    // doesn't run this function again.
    s.Single<IConsentPlatform>(
        [](Container& c) { return std::make_unique<GivenConsent>(c.Get<Settings>().personalizedAdverts); });
    s.Single<IStoreReview>([](Container& c) { return std::make_unique<WebPageReview>(c.Get<Settings>().reviewPage); });

    s.Single<IShareService, ShareService>();
    s.Single<IRemoteConfigService, RemoteConfigService>();
    // BootstrapState takes the first link from here with Consume and hears of later ones through
    // Received, so whoever feeds links in must use this same object.
    s.Single<IDeepLinkService, DeepLinkService>();
    s.Single<InviteLinks, InviteLinks>();
    s.Single<FriendInviteLinkBuilder, FriendInviteLinkBuilder>();
    s.Single<OwnServerHint, OwnServerHint>();
    s.Single<IAnalyticService, FirebaseAnalyticsService>();
    s.Single<IDeviceMemoryService, DeviceMemoryService>();
    s.Single<IAdService, AppodealAdService>();
    s.Single<AdvertBreak, AdvertBreak>();
    s.Single<MatchResultScreen, MatchResultScreen>();
    s.Single<IPlatformInAppReviewRequester, PlatformInAppReviewRequester>();
    s.Single<IInAppReviewService, InAppReviewService>();
    s.Single<IPushNotificationService, PushNotificationService>();
    s.Single<IConsentManagerService, ConsentManagerService>();
    // One object for the whole run matters here, because the flag that keeps TryStart from
    // starting the adverts twice is a field of it.
    s.Single<IAdsStartupFlowService, AdsStartupFlowService>();
    s.Single<IHapticsService, HapticsService>();

    // Texts and screens
    s.Single<ILocalizationTableProvider, JsonLocalizationTableProvider>();
    s.Single<ILocalizationService, LocalizationService>();
    s.Single<ILocalizedTextApplier, LocalizedTextApplier>();
    s.Single<IUIFactory, UIFactory>();
    s.Single<IDialogService, DialogService>();
    s.Single<DrawingGuard, DrawingGuard>();
    s.Single<IAppNotificationService, AppNotificationService>();
    // A new state needs its class in this list, or StateMachine can't get it from the container
    // when somebody enters it by its type.
    BindStates<BootstrapState, MainMenuState, ProfileState, AvatarEditorState, SketchbookState, DrawingReplayState,
               DrawBootstrapState, DrawLoopState, DrawCompleteState, GroupPreviewState, MultiplayerListState,
               MultiplayerDrawBootstrapState, MultiplayerDrawLoopState, MultiplayerDrawCompleteState,
               MultiplayerCreateOrJoinRoomState, RealtimeMultiplayerLobbyState, RealtimeMultiplayerBootstrapState,
               RealtimeMultiplayerDrawLoopState, RealtimeMultiplayerDrawCompleteState, DadiZazeModeListState,
               DadiZazeBootstrapState, DadiZazeLoopState, DadiZazeCompleteState>(s);
    // The machine is given the whole container instead of the states. BootstrapState takes the
    // machine in its constructor, so a machine that needed its states up front would close a
    // circle.
    s.Single<StateMachine>([](Container& services) { return std::make_unique<StateMachine>(services); });
}

// Has to run before somebody asks for INetwork or IServerAddress, because a service that is
// already built holds on to what it was given.
void BootstrapInstaller::GoOnline(Container& s) {
    s.Single<INetwork>([](Container&) { return OpenNetwork(); });
    // This asks for the settings and thereby loads them, so InstallBindings must have written
    // their row. With a server named there, the fixed address stays and the game starts no server
    // of its own.
    if (!s.Get<Settings>().server.empty()) return;
    // Takes the place of the fixed address. The server program is expected next to the game: with
    // the game at /games/bin/game it is /games/bin/quenrel-server. The second path is a folder of
    // its own inside the data folder, apart from the game's other files there.
    s.Single<IServerAddress>([](Container&) {
        return std::make_unique<OwnServer>(ChildProcess::OwnProgram().parent_path() / "quenrel-server",
                                           Files::DataFolder() / "server");
    });
}

// The results aren't used; making the objects is the effect. Services that one of these needs in
// its constructor are made along with it, so the list can cost more than its ten rows.
void BootstrapInstaller::BuildEagerServices(Container& s) {
    // Comes first, so that the log exists before the constructors of the others run.
    s.Get<ILogService>();
    s.Get<IServerAddress>();  // the game's own server starts now, to be there when it is wanted
    s.Get<IAchievementService>();
    s.Get<IAchievementToastService>();
    s.Get<IDailyDrawStreakService>();  // counts every drawing, also those that a link led to
    s.Get<IRegionService>();
    s.Get<IContentPolicyService>();
    s.Get<GameInvitePollingStateGuard>();
    s.Get<PlayerStorage>();
    s.Get<IRealtimeMultiplayerService>();
}

}  // namespace quenrel
