// The whole game without a window: how it starts, whatever fails or comes between.
#include <gtest/gtest.h>

#include <algorithm>

#include "Game/Achievement/Awards/ToastView.h"
#include "Game/Achievement/Profile/ProfileState.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/DadiZaze/Rules/DadiZazeLevelDataService.h"
#include "Game/DrawingLibrary/Catalogue/DrawingDataService.h"
#include "Game/DrawingLibrary/Catalogue/IContentPolicyService.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/DrawingLibrary/Saving/DrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/ImageGenerator.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Infrastructure/Assets/PathProvider.h"
#include "Game/Infrastructure/Banners/NotificationOverlay.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Infrastructure/Localization/LocalizationService.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Services/Adverts/IAdService.h"
#include "Game/Services/Adverts/IConsentManagerService.h"
#include "Game/Services/Outreach/IDeepLinkService.h"
#include "Game/Services/Outreach/IPushNotificationService.h"
#include "Game/Social/Friends/FriendsService.h"
#include "Game/Social/Inbox/FirebasePushTokenService.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

// What the start has done so far, and what shall go wrong.
std::vector<std::string> gDone;
// The one step that throws; after clear() it matches none of them.
std::string gBroken;
// A broken step throws before it is noted, so gDone holds only what went through, in the order of
// the calls.
void Do(const std::string& step) {
    if (step == gBroken) throw std::runtime_error("out of order");
    gDone.push_back(step);
}

// This and the following doubles note the call in place of the real work. Their texts are the
// names under which the start logs a failed step, which GoesOnWithoutWhatFails relies on.
struct Catalogue : DrawingDataService {
    using DrawingDataService::DrawingDataService;
    void Load() override { Do("_drawingDataService.Load"); }
};
struct Texts : LocalizationService {
    using LocalizationService::LocalizationService;
    void Initialize() override { Do("_localizationService.Initialize"); }
};
struct Folders : PathProvider {
    void Initialize() override { Do("_pathProvider.Initialize"); }
};
struct Images : ImageGenerator {
    void Initialize(IPathProvider*) override { Do("_imageGenerator.Initialize"); }
};
struct Sketchbook : DrawingSaveService {
    using DrawingSaveService::DrawingSaveService;
    void Initialize() override { Do("_drawingSaveService.Initialize"); }
};
struct Levels : DadiZazeLevelDataService {
    using DadiZazeLevelDataService::DadiZazeLevelDataService;
    void Load() override { Do("_dadiZazeLevelDataService.Load"); }
};
struct Reminders : IPushNotificationService {
    void Initialize() override { Do("_pushNotificationService.Initialize"); }
};
struct Consent : IConsentManagerService {
    void InitializeCmpLayerIfNeeded() override {}
    // The co_return makes this a coroutine, so an exception from Do goes to the task's promise and
    // doesn't leave the call directly.
    Task<> InitializeCoreAsync(bool) override {
        Do("_consentManagerService.InitializeCoreAsync");
        co_return;
    }
};
struct Inbox : IGameInviteInboxController {
    void Stop() override {}
    void BoostPolling() override {}
    void SetPollingAllowed(bool) override {}
    void Start() override { Do("GameInviteInboxController.Start"); }
};
struct Adverts : IAdsStartupFlowService {
    void TryStart() override { Do("Ads startup flow"); }
};
struct Friends : FriendsService {
    using FriendsService::FriendsService;
    Task<> InitializeAsync(CancelToken) override {
        Do("friends");
        co_return;
    }
};
struct PushToken : FirebasePushTokenService {
    using FirebasePushTokenService::FirebasePushTokenService;
    Task<> InitializeAsync(bool requestPermission, CancelToken) override {
        // Asking for permission is noted under another name, so a start that bothers the player
        // with the question misses "push token" and fails the test.
        Do(requestPermission ? "asked the player" : "push token");
        co_return;
    }
};
// Hands out the same friend's code at every call, with the link type left at its default.
struct OneLink : IDeepLinkService {
    void Refuse() override {}
    std::optional<DeepLinkResult> Consume() override { return DeepLinkResult{.Code = "JQ-ABC123"}; }
};
struct RoomLink : OneLink {
    std::optional<DeepLinkResult> Consume() override {
        return DeepLinkResult{.LinkType = DeepLinkResult::Type::Multiplayer, .Invite = "eu|Tigers"};
    }
};

// In the order in which the start takes them, since gDone is compared with the whole list. The
// first two come before the menu is shown, the other eight behind it.
const std::vector<std::string> kSteps = {
    "_drawingDataService.Load",
    "_localizationService.Initialize",
    "Ads startup flow",
    "_consentManagerService.InitializeCoreAsync",
    "_pathProvider.Initialize",
    "_imageGenerator.Initialize",
    "_drawingSaveService.Initialize",
    "_dadiZazeLevelDataService.Load",
    "_pushNotificationService.Initialize",
    "GameInviteInboxController.Start",
};

class StartTests : public RunningGame {
protected:
    // Both are globals and would otherwise carry over from the test before.
    StartTests() {
        gDone.clear();
        gBroken.clear();
    }

    // Given to Launch, which lets it replace services before any is made. Friends and push tokens
    // are not among them, because they go online after these steps and have a test of their own.
    static void Watch(Container& services) {
        services.Single<IDrawingDataService, Catalogue>();
        services.Single<ILocalizationService, Texts>();
        services.Single<IPathProvider, Folders>();
        services.Single<IImageGenerator, Images>();
        services.Single<IDrawingSaveService, Sketchbook>();
        services.Single<IDadiZazeLevelDataService, Levels>();
        services.Single<IPushNotificationService, Reminders>();
        services.Single<IConsentManagerService, Consent>();
        services.Single<IGameInviteInboxController, Inbox>();
        services.Single<IAdsStartupFlowService, Adverts>();
    }
    static bool IsDone(const std::string& step) { return std::ranges::count(gDone, step) > 0; }

    // Lives as long as the test, so its counts cover every launch in it.
    LogCapture log;
};

TEST_F(StartTests, ShowsTheMenuAtOnceAndStartsTheRestBehindIt) {
    Launch(Watch);
    game->loop.Step();  // the start
    game->loop.Step();
    EXPECT_NE(dynamic_cast<MainMenuState*>(game->services.Get<StateMachine>().ActiveState()), nullptr);
    game->loop.Step();
    EXPECT_EQ(World::Current().SceneName(), "MainMenu");
    // Three frames in, the menu's scene is there and only the catalogue and the texts have been
    // loaded.
    EXPECT_EQ(gDone, (std::vector{kSteps[0], kSteps[1]})) << "nothing else may hold up the first screen";

    game->loop.StepFor(2);
    // Compares order as well as number: a step that comes twice or too early fails too.
    EXPECT_EQ(gDone, kSteps);
    EXPECT_NE(World::Current().Find<NotificationOverlay>(), nullptr);
    // By now the overlay exists, and finishing a first drawing has to bring up exactly one toast.
    game->services.Get<IProgressService>().IncrementCompletedDrawings();
    EXPECT_EQ(World::Current().FindAll<ToastView>(false).size(), 1u) << "the first reward is announced";
    EXPECT_EQ(log.Count("[Bootstrap]"), 0);
}

TEST_F(StartTests, NothingFailsWithTheGamesOwnServices) {
    Launch();
    // Long enough to take in going online, which the test with broken friends and push tokens sees
    // finished after 7 seconds.
    game->loop.StepFor(8);
    EXPECT_EQ(log.Count("failed"), 0);
    EXPECT_EQ(game->services.Get<IPathProvider>().PersistentDataPath(), Files::DataFolder());
}

TEST_F(StartTests, SpeaksTheLanguageOfTheDesktop) {
    // A region without texts of its own still gets its language, so de_AT reads German; a language
    // that the game doesn't have, as with ja_JP, falls back to English.
    for (const auto& [desktop, animals] : {std::pair{"de_AT", "Tiere"}, {"ja_JP", "Animals"}}) {
        Sandbox::Speak(desktop);
        Launch();
        game->loop.StepFor(0.5);
        EXPECT_EQ(World::Current().FindNode("GroupView_Animals")->GetBelow<Label>()->GetText(), animals);
    }
}

TEST_F(StartTests, GoesOnlineLastAndSaysNothingWhenThatFails) {
    // Breaks one of the two at a time, to show that the push token is still fetched when friends
    // have failed.
    for (const std::string broken : {"friends", "push token"}) {
        gDone.clear();
        gBroken = broken;
        Launch([](Container& services) {
            services.Single<IFriendsService, Friends>();
            services.Single<IPushTokenService, PushToken>();
        });
        game->loop.StepFor(6.5);
        EXPECT_EQ(IsDone("friends"), broken != "friends");
        // The push token comes after friends: not yet at 6.5 seconds, but by 7.
        EXPECT_FALSE(IsDone("push token"));
        game->loop.StepFor(0.5);
        EXPECT_EQ(IsDone("push token"), broken != "push token");
    }
    // The log spans both rounds, so neither failure may leave its message there.
    EXPECT_EQ(log.Count("out of order"), 0);
}

TEST_F(StartTests, GoesOnWithoutWhatFails) {
    for (const std::string& broken : kSteps) {
        SCOPED_TRACE(broken);
        gDone.clear();
        gBroken = broken;
        // A capture for this round alone; the one of the fixture would add up the failures of all
        // rounds.
        LogCapture failures;
        Launch(Watch);
        game->loop.StepFor(2.2);
        EXPECT_EQ(failures.Count("[Bootstrap] " + broken + " failed: out of order"), 1);
        // Together with the line above: the broken step is logged once, and no other step fails
        // because of it.
        EXPECT_EQ(failures.Count("[Bootstrap]"), 1);
        // Nine of the ten steps went through, all but the broken one.
        EXPECT_EQ(gDone.size(), kSteps.size() - 1);
        EXPECT_EQ(World::Current().SceneName(), "MainMenu");
    }
}

TEST_F(StartTests, EveryServiceAndScreenFindsWhatItNeeds) {
    Launch();
    // Makes everything that the container knows, so a service with something missing shows up here
    // and not first when a player opens its screen.
    game->services.MakeAll();
}

TEST_F(StartTests, WaitsWhileThePlayerIsElsewhere) {
    Launch(Watch);
    game->loop.StepFor(0.5);
    game->loop.SetFocus(false);
    game->loop.StepFor(10);
    // Ten seconds without focus add nothing to the two steps done before.
    EXPECT_EQ(gDone.size(), 2u);

    // Time away does not count: the menu gets the rest of its time to settle, the adverts' delay begins anew.
    game->loop.SetFocus(true);
    // With focus the game has had 0.5 seconds so far. At 1.2 there are still only two steps, at
    // 1.4 the adverts have begun, and at 1.9 everything is done.
    game->loop.StepFor(0.7);
    EXPECT_EQ(gDone.size(), 2u);
    game->loop.StepFor(0.2);
    EXPECT_TRUE(IsDone("Ads startup flow"));
    game->loop.StepFor(0.5);
    EXPECT_EQ(gDone, kSteps);
}

TEST_F(StartTests, GivesUpOnAdvertsAfterALongAbsence) {
    Launch(Watch);
    game->loop.Step();
    game->loop.SetFocus(false);
    // The 10 seconds of the test before only put the adverts off; after 46 they are dropped, while
    // the other nine steps still follow.
    game->loop.StepFor(46);
    game->loop.SetFocus(true);
    game->loop.StepFor(5);
    EXPECT_FALSE(IsDone("Ads startup flow"));
    EXPECT_EQ(gDone.size(), kSteps.size() - 1);
}

// A screen that PlayerStorage doesn't know, and so one for which it has to open the player's
// folder.
struct Album : IState {
    void Enter() override { gDone.push_back("album"); }
    void Exit() override {}
};

TEST_F(StartTests, OpensThePlayersFolderForWhoComesSooner) {
    Launch([](Container& services) {
        Watch(services);
        services.Single<Album, Album>();
    });
    game->loop.StepFor(0.1);
    // Forgets what the start has done, so that only the effects of entering the album remain.
    gDone.clear();
    game->services.Get<StateMachine>().Enter<Album>();
    // The folder is opened while the state changes, before the album's own Enter, so the screen
    // already finds the drawings.
    EXPECT_EQ(gDone, (std::vector<std::string>{"_pathProvider.Initialize", "_imageGenerator.Initialize",
                                               "_drawingSaveService.Initialize", "album"}));
}

TEST_F(StartTests, BeginsWithTheRoomScreenForARoomsLink) {
    Launch([](Container& services) { services.Single<IDeepLinkService, RoomLink>(); });
    game->loop.StepFor(0.1);
    EXPECT_EQ(World::Current().SceneName(), "Room");
}

TEST_F(StartTests, BeginsWithTheProfileForAFriendsLink) {
    Launch([](Container& services) { services.Single<IDeepLinkService, OneLink>(); });
    game->loop.StepFor(0.1);
    EXPECT_EQ(World::Current().SceneName(), "Profile");
}

TEST_F(StartTests, FollowsALinkInTheNextFrameFromAnyScreenAndDialog) {
    Launch([](Container& services) { services.Single<Album, Album>(); });
    auto& states = game->services.Get<StateMachine>();
    // Lets the start come to its end first, so that it can't change the screen in the middle of
    // the test.
    game->loop.StepFor(3);
    states.Enter<Album>();
    auto& dialogs = game->services.Get<IDialogService>();
    dialogs.ShowDialog(Dialogs::ExitDrawingDialog);
    game->services.Get<IDeepLinkService>().Received.Raise({.Code = "JQ-ABC123"});
    // Raising the link changes nothing yet; the switch waits for the next frame, where it also
    // closes the open dialog.
    EXPECT_EQ(states.ActiveStateType(), typeid(Album));
    game->loop.Step();
    EXPECT_EQ(states.ActiveStateType(), typeid(ProfileState));
    EXPECT_EQ(dialogs.CurrentDialog(), nullptr);
}

}  // namespace
}  // namespace quenrel
