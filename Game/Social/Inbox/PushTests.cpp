#include "Engine/Base/Time.h"
#include "Game/Social/Inbox/FirebasePushTokenService.h"
#include "Game/Social/Inbox/ServerPushMessaging.h"
#include "Game/Testing/NewPlayer.h"
#include "Game/Testing/TestFriend.h"

namespace quenrel {
namespace {

struct CountingInbox : IGameInviteInboxController {
    void Start() override {}
    void Stop() override {}
    void SetPollingAllowed(bool) override {}
    void BoostPolling() override { ++boosts; }
    int boosts = 0;
};

class PushTest : public NewPlayer {
protected:
    ~PushTest() override { WallClock::Pretend(0); }
    size_t Registrations() { return mia.calls.sent["friends_registerPushToken"].size(); }
    void Invite() {
        ASSERT_TRUE(Await(tom.invites.SendGameInviteAsync(mia.auth.UserId(), "room", "", "", "", {})).IsSuccess);
        loop.StepFor(2);
    }

    LogCapture log;
    TestServer server;
    TestFriend mia{server}, tom{server};
    CountingInbox inbox;
    ServerPushMessaging messaging{&mia.server, &mia.auth};
    FirebasePushTokenService push{&mia.auth, &mia.calls, &messaging, &inbox};
};

TEST_F(PushTest, AnInvitationHurriesTheInboxAlsoAfterTheNetworkWasGone) {
    for (TestFriend* player : {&mia, &tom}) Await(player->friends.InitializeAsync({}));
    Await(mia.backend.SendFriendRequestAsync(mia.auth.UserId(), tom.auth.UserId(), {}));
    Await(tom.friends.AcceptIncomingAsync(mia.auth.UserId(), {}));
    Await(push.InitializeAsync(false, {}));
    Invite();
    EXPECT_EQ(inbox.boosts, 1);

    mia.network.state = NetworkState::Off;
    loop.StepFor(40);
    mia.network.state = NetworkState::On;
    loop.StepFor(60);
    Invite();
    EXPECT_EQ(inbox.boosts, 2);

    messaging.MessageReceived.Raise({{"type", "Game_Invite"}});
    Await(push.UnregisterCurrentTokenAsync({}));
    Invite();
    EXPECT_EQ(inbox.boosts, 2);
}

TEST_F(PushTest, ATokenIsRegisteredWhenItIsNewAWeekOldOrForced) {
    Await(push.InitializeAsync(false, {}));
    EXPECT_EQ(Registrations(), 1u);
    for (const auto& [days, registrations] : {std::pair(6, 1u), {1, 2u}, {0, 2u}}) {
        WallClock::Pretend(WallClock::UtcNow() + days * kTicksPerDay);
        Await(push.InitializeAsync(false, {}));
        EXPECT_EQ(Registrations(), registrations) << days;
    }
    Await(push.RegisterCurrentTokenAsync(true, {}));
    EXPECT_EQ(Registrations(), 3u);
    messaging.TokenReceived.Raise(std::string(32, 'a'));
    loop.StepFor(1);
    EXPECT_EQ(Registrations(), 4u);
}

TEST_F(PushTest, AFailedRegistrationIsQuietAndNotRemembered) {
    mia.calls.Refuse("friends_registerPushToken", "Unavailable");
    Await(push.InitializeAsync(false, {}));
    mia.calls.answers.clear();
    Await(push.InitializeAsync(false, {}));
    EXPECT_EQ(Registrations(), 2u);
    EXPECT_EQ(log.Count("refused"), 0);
}

}  // namespace
}  // namespace quenrel
