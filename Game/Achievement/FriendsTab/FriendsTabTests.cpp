/*
 * Plays the friends tab in a whole running game against a test server. Scripts tap and wait as a
 * player would, and the checks read widgets, services and the URLs that were asked for. The
 * fixture launches the game and lets it load the friends, and AskedBy brings in further players
 * who send requests. Some tests cut the connection through Network().state; others launch again
 * and then have to fetch their services anew.
 */
#include <deque>

#include "Engine/Base/Time.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Testing/AwayDisk.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/FriendsTab/FriendsTab.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Achievement/Profile/ProfileState.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/TestPlayer.h"
#include "Server/Storage/Database.h"

namespace quenrel {
namespace {

class FriendsTabTest : public RunningGame {
protected:
    FriendsTabTest() {
        Launch();
        // Marks the birthday prompt as shown, or it would open over the profile. One test sets
        // this back to 0 to get it.
        Preferences::SetInt("profile_age_prompt_shown_v1", 1);
        Play("sleep 3");  // the start has loaded the friends
    }
    // The other players were made with `server`, so they go first, while the fixture is still
    // whole.
    ~FriendsTabTest() override { others.clear(); }

    // The task advances only as the game loop steps. The limit of 600 frames keeps one that never
    // ends from hanging the test.
    template <class T>
    T Await(Task<T> task) {
        for (int frame = 0; frame < 600 && !task.IsDone(); ++frame) game->loop.Step();
        return task.Result();
    }
    // Another player of that name asks to be friends.
    void AskedBy(const std::string& name) {
        TestPlayer& other = others.emplace_back(server);
        const std::string uid = Await(other.auth.EnsureSignedInAsync({}));
        // The name has to be published before the request, because the scripts find the row by it,
        // as in Row[Ada].
        Await(other.callable.CallAsync("friends_updateMyPublicProfile", {{"uid", uid}, {"displayName", name}}, {}));
        const nlohmann::json request = {{"uid", uid}, {"otherUid", Get<IFriendsService>().MyUid()}};
        Await(other.callable.CallAsync("friends_sendRequest", request, {}));
    }
    // How often the function was called since this was last asked.
    size_t Calls(const std::string& function) {
        // Counting also erases, so a call whose result is ignored sets the count back to zero.
        return std::erase_if(Network().asked, [&](const std::string& url) { return url.ends_with(function); });
    }
    void OpenTab() { Play("tap ProfileButton\ntap FriendsTabButton\nsleep 1"); }

    // A deque, because adding a player at its end leaves references to the earlier ones valid.
    std::deque<TestPlayer> others;
    const std::string kSnapshot = "friends_fetchSnapshot", kPublish = "friends_updateMyPublicProfile";
};

TEST_F(FriendsTabTest, PollsEveryTenSecondsWhileItIsOpenHoweverOftenItWasOpened) {
    OpenTab();
    // The second tap in each round opens a tab that is open already, which must not start another
    // loop.
    for (int i = 0; i < 3; ++i) Play("tap AchievementsTabButton\ntap FriendsTabButton\ntap FriendsTabButton");
    Play("sleep 1");
    Calls(kSnapshot);
    // At one poll in ten seconds, 20 seconds give 2. A loop left over from the rounds above would
    // add to that.
    Play("sleep 20");
    EXPECT_EQ(Calls(kSnapshot), 2u);
    // The 11 seconds on the other tab and the 11 after closing would each show a loop that runs
    // on. The 1 call expected is the load on reopening.
    Play("tap AchievementsTabButton\nsleep 11\ntap FriendsTabButton\nsleep 1\ntap CloseButton\nsleep 11");
    EXPECT_EQ(Calls(kSnapshot), 1u);
}

TEST_F(FriendsTabTest, ItSpeaksOfNoErrorWhileItLoadsForTheFirstTime) {
    // Launches again without the fixture's pause, so that the tab opens before the friends are
    // there; the ASSERT_FALSE below makes sure of it.
    Launch();
    Play("tap ProfileButton\ntap FriendsTabButton");
    ASSERT_FALSE(Get<IFriendsService>().IsInitialized());
    // Looks at each frame, since a message shown for a moment would slip past a single check at
    // the end.
    for (int frame = 0; frame < 200; ++frame) {
        game->loop.Step();
        ASSERT_THAT(Widget<Label>("StateText").GetText(), testing::Not(testing::HasSubstr("Network error"))) << frame;
    }
}

TEST_F(FriendsTabTest, RowsOutliveRefreshesAndTabsAndKeepTheirOrder) {
    for (const char* name : {"Zoe", "<b>Ada", "Lin"}) AskedBy(name);
    OpenTab();
    // A Ref to the third row itself: it still holds after the change of tabs only if the row was
    // kept and not built anew.
    const Ref<Node> first = World::Current().FindNode("IncomingListRoot")->Children()[2];
    Play("tap AchievementsTabButton\ntap FriendsTabButton\nsleep 1");
    EXPECT_TRUE(first);
    for (const std::string name : {"Zoe", "<b>Ada", "Lin"}) {
        // The half second lets the change finish. An Accept tapped while isBusy is set would be
        // ignored.
        Play("tap Row[" + name + "]/AcceptButton\nwait Row[" + name + "]/MoreButton\nsleep 0.5");
    }
    std::vector<std::string> names;
    for (const Label* title : World::Current().FindNode("FriendsListRoot")->GetAllBelow<Label>()) {
        names.push_back(title->GetText());
        // The name "<b>Ada" has to appear letter by letter, not as bold text.
        EXPECT_FALSE(title->markup);
    }
    // They were accepted as Zoe, Ada, Lin, so the order shown doesn't come from the order of
    // accepting.
    EXPECT_THAT(names, testing::ElementsAre("<b>Ada", "Lin", "Zoe"));
    Play("tap Row[Lin]/MoreButton\ntap RemoveButton\nexpect FriendsTitleText text \"Friends - 2\"");
    // Each accepted friend asks for an upload, but only one call may go out.
    EXPECT_EQ(Calls("avatar_saveCurrent"), 1u);
}

TEST_F(FriendsTabTest, FriendsNeverSeeTheStrangerThatAnAwayDiskMakesOfThePlayer) {
    const LogCapture quiet;
    AskedBy("Ada");
    OpenTab();
    Play("tap Row[Ada]/AcceptButton\nsleep 1");
    const std::string name = Get<IProfileService>().Data().DisplayName;
    // The running game ends before the disk goes away, so the next one starts with nothing but
    // what it can read.
    game.reset();
    {
        const AwayDisk disk(Files::DataFolder());
        Launch();
    }
    // Makes sure that the launch really made another player; the checks below would prove nothing
    // otherwise.
    EXPECT_NE(Get<IProfileService>().Data().DisplayName, name);
    Preferences::SetInt("profile_age_prompt_shown_v1", 1);
    Play("sleep 3");
    OpenTab();
    Play("expect FriendsTitleText text \"Friends - 1\"");
    // A friend is listed, so the load did ask for the avatar to be uploaded. Neither it nor the
    // new name may reach the server.
    EXPECT_EQ(Calls(kPublish) + Calls("avatar_saveCurrent"), 0u);
    Launch();
    // With the disk back, the old name is there again, so the stranger has not been saved over it.
    EXPECT_EQ(Get<IProfileService>().Data().DisplayName, name);
}

TEST_F(FriendsTabTest, OneChangeAtATimeAlsoWhenOneOfAnEarlierVisitEnds) {
    const LogCapture quiet;
    for (const char* name : {"Ada", "Lin", "Zoe"}) AskedBy(name);
    OpenTab();
    Network().state = NetworkState::Silent;
    // Ada's change hangs in the first visit, and Lin's starts in the second, which has flags of
    // its own. When Ada's gives up, it must not free the second visit: Zoe's tap is still ignored
    // while Lin's row is loading. Lin's row is released in the end by its own change.
    Play(R"(tap Row[Ada]/AcceptButton
        expect Row[Ada]/DeclineButton disabled
        tap CloseButton
        sleep 5
        tap ProfileButton
        tap FriendsTabButton
        tap Row[Lin]/AcceptButton
        sleep 5
        tap Row[Zoe]/AcceptButton
        expect Row[Lin]/LoadingRoot visible
        expect Row[Zoe]/LoadingRoot hidden
        expect Row[Lin]/AcceptButton enabled within 20)");
}

TEST_F(FriendsTabTest, ADoubleTapUnblocksOnePlayer) {
    for (const char* name : {"Ada", "Lin"}) {
        AskedBy(name);
        Await(Get<IFriendsService>().BlockAsync(Await(others.back().auth.EnsureSignedInAsync({})), {}));
    }
    OpenTab();
    // The second tap comes after 0.2 seconds, within the 0.4 that RunFriendsOp holds isBusy after
    // an unblocking. So one of the two players stays blocked.
    Play("tap BlockedUsersButton\ntap UnblockButton\nsleep 0.2\ntap UnblockButton\nsleep 1");
    EXPECT_EQ(Get<IFriendsService>().BlockedUids().size(), 1u);
}

TEST_F(FriendsTabTest, WhoHasBlockedAllThatFitIsToldToUnblockOne) {
    AskedBy("Ada");
    const auto players = server::OpenSqlite(server.options.data / "players.db");
    const int64_t me = *players->Number("SELECT id FROM players WHERE uid = $1", {Get<IFriendsService>().MyUid()});
    // Written straight into the database, which spares 200 sign-ins; `other` runs from 0 to 199.
    for (int64_t other = 0; other < 200; ++other) {
        players->Run("INSERT INTO links (player, other, kind, since) VALUES ($1, $2, 3, 0)", {me, other});
    }
    OpenTab();
    // Ada has to be a friend first, as blocking is reached through a friend's MoreButton. The last
    // line checks that a refusal releases the row.
    Play(R"(tap Row[Ada]/AcceptButton
        tap Row[Ada]/MoreButton
        tap BlockButton
        expect NotificationView text "Too many blocked players. Unblock one first." within 2
        expect Row[Ada]/MoreButton enabled)");
}

TEST_F(FriendsTabTest, TheNameIsPublishedWhenItIsNewOrAWeekOld) {
    OpenTab();
    EXPECT_EQ(Calls(kPublish), 1u);
    // The days add up: after 3 the name is still fresh, after 3 + 5 = 8 it is more than a week old
    // and goes out again.
    for (const auto& [days, calls] : {std::pair(3, 0u), {5, 1u}}) {
        WallClock::Pretend(WallClock::UtcNow() + days * kTicksPerDay);
        Play("tap FriendsTabButton\nsleep 1");
        EXPECT_EQ(Calls(kPublish) > 0, calls > 0) << days;
    }
    // A name rolled without a network can't be published at once, so the next opening of the tab
    // with the network back has to do it.
    Network().state = NetworkState::Off;
    Play("tap RandomNameButton\nsleep 1");
    Network().state = NetworkState::On;
    Play("tap FriendsTabButton\nsleep 1");
    EXPECT_EQ(Calls(kPublish), 1u) << "the one that failed";
}

TEST_F(FriendsTabTest, AnotherServerGetsNameAndAvatarAndGivesAnotherSupportId) {
    OpenTab();
    // Uploads to the first server, so that the false at the end can only come from the change of
    // server.
    ASSERT_TRUE(Await(Get<IAvatarService>().TryUploadCurrentAvatarAsync({})));
    const std::string before = Widget<Label>("IdText").GetText();

    TestServer another;
    Launch([&](Container& services) {
        services.Single<INetwork>([&](Container&) { return std::make_unique<TestNetwork>(another); });
        services.Single<IServerAddress>(
            [](Container&) { return std::make_unique<FixedServerAddress>("http://b.test"); });
    });
    // While the new server doesn't answer, the known id stays on show; it changes once an answer
    // comes.
    Network().state = NetworkState::Silent;
    Play("tap ProfileButton\nwait IdCopyButton\nexpect IdText text \"" + before + "\"");
    Network().state = NetworkState::On;
    Play("tap FriendsTabButton\nsleep 1");
    EXPECT_NE(Widget<Label>("IdText").GetText(), before);
    EXPECT_EQ(Calls(kPublish), 1u);
    // The player has no friends on the new server, so the load uploads no avatar there.
    EXPECT_FALSE(Get<IAvatarService>().CurrentAvatarUploadedToServer());
    // The game's network uses `another`, a local that is gone at the end of this test, so the game
    // has to end first.
    game.reset();
}

TEST_F(FriendsTabTest, ALinkWithAnUnknownCodeAsksNothingAndOneWithoutAServerAsksWithoutAName) {
    const LogCapture quiet;
    // The server is there and doesn't know the code, so a banner takes the place of the question.
    // Without a network, below, nobody can say that the code is wrong, and the question comes with
    // "Player" for a name.
    Get<StateMachine>().Enter<ProfileState>(ProfileEntryPayload{"JQ-000000"});
    Play("expect NotificationView text \"Friend code not found\" within 2\nexpect Message hidden");
    Network().state = NetworkState::Off;
    Get<StateMachine>().Enter<ProfileState>(ProfileEntryPayload{"JQ-000000"});
    Play(R"(expect Message text "Player wants to add you as a friend" within 2
        tap AcceptButton
        expect NotificationView text "Something went wrong. Try again later." within 6)");
}

TEST_F(FriendsTabTest, ANewPlayerWhoCameByAFriendsLinkEntersTheBirthdayInPeace) {
    Preferences::SetInt("profile_age_prompt_shown_v1", 0);
    Network().state = NetworkState::Off;
    const LogCapture quiet;
    Get<StateMachine>().Enter<ProfileState>(ProfileEntryPayload{"JQ-000000"});
    // The invitation is ready long before the 5 seconds are over but must wait for the birthday
    // prompt. The tap on AcceptButton finds its dialog only after the prompt is cancelled.
    Play(R"(wait MonthSlider
        sleep 5
        expect FriendInviteConfirmDialog hidden
        tap CancelButton
        tap AcceptButton)");
}

TEST_F(FriendsTabTest, ACustomNameIsTakenOnlyWhenItIsGoodAndTheServerHasIt) {
    const LogCapture quiet;
    OpenTab();
    const auto nameAfter = [&](const std::string& typed) {
        Await(Get<FriendsTab>().RunSetCustomDisplayName(typed));
        return Widget<Label>("NameText").GetText();
    };
    // Normalizing drops the outer spaces and makes one of the two in the middle.
    EXPECT_EQ(nameAfter(" Little  Fox "), "Little Fox");
    EXPECT_EQ(nameAfter("x"), "Little Fox");
    Network().state = NetworkState::Off;
    // The profile takes a name only after the server has, so without a network the old one stays.
    EXPECT_EQ(nameAfter("Big Fox"), "Little Fox");
}

}  // namespace
}  // namespace quenrel
