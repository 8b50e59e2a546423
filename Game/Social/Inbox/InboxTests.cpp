// When the inbox asks and what it shows. Invitation.robot plays it between real players.
#include "Engine/Base/Time.h"
#include "Game/Avatar/Editor/AvatarEditorState.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Robot/Tracing/Tracer.h"
#include "Game/Social/Friends/FriendsService.h"
#include "Game/Social/Friends/IGameInviteService.h"
#include "Game/Social/Inbox/GameInviteInboxController.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using namespace testing;

struct ScriptedInvites : IGameInviteService {
    bool IsInitialized() const override { return true; }
    std::string MyUid() const override { return "me"; }
    Task<> InitializeAsync(CancelToken) override { co_return; }
    Task<GameInviteOpResult> SendGameInviteAsync(std::string, std::string, std::string, std::string, std::string,
                                                 CancelToken) override {
        co_return {};
    }
    Task<std::vector<GameInviteVM>> FetchPendingGameInvitesAsync(CancelToken) override {
        polls.push_back(Time::UnscaledNow());
        if (fails) throw NetworkError("Nobody is signed in");
        co_return pending;
    }
    Task<GameInviteOpResult> RespondGameInviteAsync(std::string inviteId, bool accepted, CancelToken) override {
        answers.push_back((accepted ? "yes " : "no ") + inviteId);
        co_await RealSeconds{answerSeconds};
        co_return GameInviteOpResult{.IsSuccess = !fails};
    }

    std::vector<GameInviteVM> pending;
    std::vector<double> polls;
    std::vector<std::string> answers;
    float answerSeconds = 0;
    bool fails = false;
};

std::vector<FriendVM> gFriends;
struct ScriptedFriends : FriendsService {
    using FriendsService::FriendsService;
    const std::vector<FriendVM>& Friends() const override { return gFriends; }
    bool IsBlocked(const std::string& uid) const override { return uid == "rude"; }
};

GameInviteVM Invite(const std::string& id, const std::string& from = "tom", int64_t expires = 0) {
    return {.InviteId = id,
            .FromUid = from,
            .InviteCode = "code",
            .Password = " pwd ",
            .DrawingId = "WaterAndFire",
            .RoomName = id,
            .ExpiresAtUnix = expires,
            .ServerTimeUnix = 1000};
}

class InboxTest : public RunningGame {
protected:
    InboxTest() {
        gFriends = {{.Uid = "tom"}};
        Launch([this](Container& services) {
            services.Use<IGameInviteService>(invites);
            services.Single<IFriendsService, ScriptedFriends>();
        });
        Play("wait GroupView_Animals");
    }
    ~InboxTest() override { game.reset(); }

    // The seconds to the first poll, and from each to the next.
    std::vector<long> PollsWithin(double seconds) {
        invites.polls.clear();
        double last = Time::UnscaledNow();
        game->loop.StepFor(seconds);
        std::vector<long> gaps;
        for (const double poll : invites.polls) gaps.push_back(std::lround(poll - std::exchange(last, poll)));
        return gaps;
    }
    void Restart() {
        Get<IGameInviteInboxController>().Stop();
        Get<IGameInviteInboxController>().Start();
    }

    LogCapture log;
    ScriptedInvites invites;
};

TEST_F(InboxTest, ItAsksEveryEightSecondsFasterAfterAPushAndSlowerAfterAFailure) {
    Restart();
    EXPECT_THAT(PollsWithin(11), ElementsAre(2, 8));
    Get<IGameInviteInboxController>().BoostPolling();
    std::vector<long> boosted(15, 3);
    boosted.front() = 7;
    boosted.back() = 8;
    EXPECT_EQ(PollsWithin(55), boosted);
    invites.fails = true;
    EXPECT_THAT(PollsWithin(55), ElementsAre(_, 45));
}

TEST_F(InboxTest, ItKeepsQuietWithoutFriendsWithoutFocusBehindADialogAndOnOtherScreens) {
    gFriends.clear();
    EXPECT_THAT(PollsWithin(9), IsEmpty());
    gFriends = {{.Uid = "tom"}};
    Play("focus lost");
    EXPECT_THAT(PollsWithin(9), IsEmpty());
    Play("focus gained");
    Get<IDialogService>().ShowDialog(Dialogs::ReportDialog);
    EXPECT_THAT(PollsWithin(9), IsEmpty());
    Get<IDialogService>().HideCurrentDialog();
    Get<StateMachine>().Enter<AvatarEditorState>();
    Get<IGameInviteInboxController>().BoostPolling();
    EXPECT_THAT(PollsWithin(9), IsEmpty());
    Get<StateMachine>().Enter<MainMenuState>();
    EXPECT_THAT(PollsWithin(11), ElementsAre(2, 8));
}

TEST_F(InboxTest, EachIsAnsweredOnceAndNeitherABlockedPlayersNorAnExpiredOneIsShown) {
    invites.pending = {Invite("blocked", "rude"), Invite("expired", "tom", 1000), Invite("new", "tom", 1001),
                       Invite("old")};
    Play("tap DeclineButton\nsleep 1\ntap CloseButton\nsleep 20\nexpect IncomingGameInviteDialog hidden");
    EXPECT_THAT(invites.answers, ElementsAre("no new", "no old"));
}

TEST_F(InboxTest, JoinLeadsIntoTheRoomOnlyWhenTheServerHasAgreed) {
    RoomPlayer tom(server, "Tom");
    tom.service.CreateRoom("Tigers", 2, " pwd ", false, "WaterAndFire", true);
    ASSERT_TRUE(game->loop.StepUntil([&] { return !tom.invite.empty(); }, 5));
    invites.pending = {Invite("first"), Invite("second")};
    invites.pending[1].InviteCode = tom.invite;
    Play("wait AcceptButton");
    invites.fails = true;
    Play("tap AcceptButton\nexpect NotificationView text \"Invite error\"\nexpect IncomingGameInviteDialog hidden");
    EXPECT_EQ(World::Current().SceneName(), "MainMenu");
    invites.fails = false;
    Play("wait AcceptButton 12\ntap AcceptButton\nexpect DrawingTitleText text \"Water and Fire\" within 3");
    EXPECT_THAT(invites.answers, ElementsAre("yes first", "yes second"));
    EXPECT_TRUE(game->loop.StepUntil([&] { return tom.service.CurrentRoom()->PlayerCount() == 2; }, 5));
}

TEST_F(InboxTest, JoinAsksBeforeItEndsADrawing) {
    Play("tap GroupView_Animals\ntap PreviewItem_Hedgehog\nwait NextButton\nsleep 1\nstroke 800,500 1100,600");
    invites.pending = {Invite("first"), Invite("second")};
    Play("wait AcceptButton 12\ntap AcceptButton\ntap StayButton\nsleep 1\nexpect NextButton enabled");
    EXPECT_THAT(invites.answers, IsEmpty());
    Play("expect RoomNameText text \"Room: second\" within 12\ntap AcceptButton\ntap StayButton");
    Play("sleep 12\nexpect IncomingGameInviteDialog hidden");
    Play("tap MenuButton\ntap LeaveButton\nexpect RoomNameText text \"Room: first\" within 5");
    Play("tap AcceptButton\nwait CreateRoomButton 5");
    EXPECT_THAT(invites.answers, ElementsAre("yes first"));
}

TEST_F(InboxTest, NoInvitationInterruptsTheSaveOfAFinishedDrawing) {
    const auto next = [] { World::Current().Find<GuidedDrawingSession>()->TryMoveToNextStep(); };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"comes meanwhile",
         [&] {
             Restart();
             game->loop.StepFor(1.9);
             next();
         }},
        {"is on the screen",
         [&] {
             Play("wait AcceptButton 12");
             next();
             Play("tap AcceptButton");
         }},
        {"was accepted just before",
         [&] {
             invites.answerSeconds = 0.5;
             Play("wait AcceptButton 12\ntap AcceptButton\ntap LeaveButton\nsleep 0.3");
             next();
         }},
    };
    size_t drawings = 0;
    for (const auto& [name, saveBegins] : cases) {
        SCOPED_TRACE(name);
        Play("tap GroupView_Animals\ntap PreviewItem_Hedgehog\nwait NextButton\nsleep 1");
        const auto& steps = *World::Current().Find<GuidedDrawingSession>()->StepManager();
        Robot robot(game->loop);
        for (Trace(robot); !steps.IsLastStep(); Trace(robot)) next();
        invites.pending = {Invite(name)};
        saveBegins();
        Play("wait ShareButton\nsleep 1\nexpect IncomingGameInviteDialog hidden");
        EXPECT_EQ(Get<IDrawingSaveService>().GetSavedDrawings().size(), ++drawings);
        invites.pending.clear();
        Get<StateMachine>().Enter<MainMenuState>();
    }
    EXPECT_THAT(invites.answers, ElementsAre("yes was accepted just before")) << "the others come again";
}

TEST_F(InboxTest, OnAScreenThatMustNotBeLeftJoinOnlyClosesAndTheInvitationComesAgain) {
    invites.pending = {Invite("late")};
    Play("wait AcceptButton");
    Get<StateMachine>().Enter<AvatarEditorState>();
    Play("tap AcceptButton\nexpect IncomingGameInviteDialog hidden");
    EXPECT_THAT(invites.answers, IsEmpty());
    Get<StateMachine>().Enter<MainMenuState>();
    Play("wait AcceptButton 5");
}

TEST_F(InboxTest, ANoNeedsNoServerToCloseTheDialog) {
    invites.pending = {Invite("slow"), Invite("other")};
    invites.answerSeconds = 10;
    Play("tap DeclineButton\nsleep 0.5\nexpect IncomingGameInviteDialog hidden");
    EXPECT_THAT(PollsWithin(9), IsEmpty()) << "the answer may still go to a newer invitation";
    Play("expect RoomNameText text \"Room: other\" within 9");
}

TEST_F(InboxTest, ALateAnswerClosesOnlyItsOwnDialog) {
    invites.pending = {Invite("slow")};
    invites.answerSeconds = 0.2f;
    Play("wait AcceptButton");
    invites.fails = true;
    Play("tap AcceptButton");
    const DialogView* other = Get<IDialogService>().ShowDialog(Dialogs::ReportDialog);
    Play("sleep 2");
    EXPECT_EQ(Get<IDialogService>().CurrentDialog(), other);
}

}  // namespace
}  // namespace quenrel
