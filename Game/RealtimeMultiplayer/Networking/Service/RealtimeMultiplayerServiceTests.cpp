/*
 * Checks the multiplayer service from outside, through its calls, its events and what other
 * players see of it. One test launches the whole game to show what the wiring brings along; the
 * others put players on a test server or build a service with nothing behind it. Time moves only
 * when a test steps the loop or a helper does so, which makes it possible to look at the state
 * between a request and its answer.
 */
#include <thread>

#include "Game/Avatar/Layers/AvatarConfig.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeAvatarDto.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using namespace testing;

class RealtimeServiceTest : public TestRoom {};

class RealtimeInTheGame : public RunningGame {
    LogCapture _log;
};

TEST_F(RealtimeInTheGame, ItConnectsOnlyWhenAskedAndBringsAccountAndAvatarAlong) {
    FrameLoop& loop = Launch().loop;
    auto& service = Get<IRealtimeMultiplayerService>();
    service.Initialize("Mia");
    // Gives a connection time to show itself; without these steps the two checks below would pass
    // merely because nothing had run.
    loop.StepFor(10);
    EXPECT_THAT(Network().asked, Each(Not(HasSubstr("/v1/regions"))));
    EXPECT_EQ(Get<RoomClient>().State(), ClientState::Initial);

    service.CreateRoom("Tigers", 2, "", false, "", false);
    ASSERT_TRUE(loop.StepUntil([&] { return service.CurrentRoom() != nullptr; }, 2));
    RoomPlayer tom(server, "Tom");
    tom.service.JoinRoom("Tigers", "");
    ASSERT_TRUE(loop.StepUntil([&] { return tom.client.InRoom(); }, 2));
    // Mia made the room and so is actor 1. Reading her from Tom's side proves that the properties
    // have travelled.
    const Properties& mia = tom.service.CurrentRoom()->Players.at(1).CustomProperties;
    EXPECT_THAT(PropertyText(mia, "rtPid"), StartsWith("uid:"));
    EXPECT_THAT(PropertyText(mia, "av"), HasSubstr("optionId"));
}

TEST_F(RealtimeServiceTest, APlayerWithoutNameOrAccountGetsBothForGood) {
    RoomClient client(nullptr, nullptr);
    RealtimeMultiplayerService service(&client, nullptr, nullptr);
    service.Initialize("");
    // A copy on purpose: LocalPlayer returns a reference, and the checks at the end would compare
    // the player with itself.
    const RealtimePlayer first = service.LocalPlayer();
    service.Initialize("");
    EXPECT_THAT(first.NickName, MatchesRegex("Player_[0-9]{4}"));
    EXPECT_THAT(PropertyText(first.CustomProperties, "rtPid"), MatchesRegex("local:[0-9a-f]{32}"));
    EXPECT_EQ(service.LocalPlayer().NickName, first.NickName);
    EXPECT_EQ(service.LocalPlayer().CustomProperties, first.CustomProperties);
}

TEST_F(RealtimeServiceTest, PlayersAreKnownByNameAndLastingId) {
    Gather({&mia, &tom});
    std::string text;
    EXPECT_TRUE(mia.service.TryGetPlayerRealtimeId(2, text));
    EXPECT_EQ(text, "uid:Tom");
    EXPECT_FALSE(mia.service.TryGetPlayerName(7, text));
    // The text still held uid:Tom, so this shows that the name is written although the answer was
    // false.
    EXPECT_EQ(text, "Player_7");
    tom.client.SetLocalProperties({{"rtPid", 5}});
    Settle();
    EXPECT_FALSE(mia.service.TryGetPlayerRealtimeId(2, text));
}

TEST(RealtimeAvatar, TravelsTidyOrNotAtAll) {
    // Version 0 goes out as 1, spaces around the words are cut, and a layer with a blank alias is
    // dropped.
    EXPECT_EQ(RealtimeAvatarText({0, {{" Hair ", "Bob ", ""}, {" ", "x", "y"}}}),
              R"({"schemaVersion":1,"layers":[{"alias":"Hair","optionId":"Bob","colorId":""}]})");
    EXPECT_EQ(RealtimeAvatarText({2, {{"", "x", "y"}}}), "");
    // The text without an option has 74 characters, which leaves 1726 for it: exactly 1800 still
    // travels, and one more gives an empty text.
    const size_t room = 1800 - RealtimeAvatarText({1, {{"Hair", "", ""}}}).size();
    EXPECT_NE(RealtimeAvatarText({1, {{"Hair", std::string(room, 'x'), ""}}}), "");
    EXPECT_EQ(RealtimeAvatarText({1, {{"Hair", std::string(room + 1, 'x'), ""}}}), "");
}

TEST_F(RealtimeServiceTest, SwitchingOffLeavesDisconnectsAndRefusesRequests) {
    Gather({&mia, &tom});
    tom.service.SetNetworkingEnabled(false);
    EXPECT_THAT(News(tom), ElementsAre("left", "disconnected: ByClient"));
    EXPECT_EQ(mia.service.CurrentRoom()->PlayerCount(), 1);
    tom.service.JoinRoom(kRoom, kPassword);
    tom.service.CreateRoom("Lions", 2, "", false, "", false);
    // Only the creation reports a failure; the refused join adds no news.
    EXPECT_THAT(News(tom), ElementsAre("create failed: Failed to join lobby before room creation"));
    EXPECT_TRUE(tom.client.IsDisconnected());
}

TEST_F(RealtimeServiceTest, OtherThreadsAreServedInTheNextFrameUnlessNetworkingIsSwitchedOff) {
    Task<int> answer;
    const auto ask = [&] { answer = mia.service.RunAsync<int>([] { return Scheduler::IsMainThread() ? 1 : -1; }); };
    std::thread(ask).join();
    EXPECT_FALSE(answer.IsDone());
    loop.Step();
    EXPECT_EQ(answer.Result(), 1);

    Gather({&mia});
    // Asking and switching off happen with no frame between them, so the question is still waiting
    // when networking goes and must be cancelled, not answered.
    std::thread([&] {
        ask();
        mia.service.SetNetworkingEnabled(false);
    }).join();
    EXPECT_THAT(News(mia), ElementsAre("left", "disconnected: ByClient"));
    EXPECT_TRUE(answer.IsCancelled());
}

TEST_F(RealtimeServiceTest, TheBlockListLasts) {
    // Stored before Ben exists, so that he starts with it. Blanks and empty entries are skipped,
    // which leaves nick:Tom alone.
    Preferences::SetText("rt.blocked.users", "; nick:Tom ;; ;");
    RoomPlayer before(server, "Ben");
    std::vector<std::string> changes;
    before.service.OnBlockListChanged.Subscribe(
        this, [&](const std::string& id, bool isBlocked) { changes.push_back((isBlocked ? "+" : "-") + id); });
    const RealtimePlayer named{2, "Tom", {}}, withUid{3, "Tom", {{"uid", "abc"}}}, nameless{4, "", {}};
    for (const RealtimePlayer* player : {&named, &withUid, &nameless}) before.service.BlockPlayer(player);
    before.service.BlockPlayer(nullptr);
    before.service.UnblockPlayer(&named);
    before.service.UnblockByUserId("nobody");
    // The uid wins over the name, and the actor number serves when both are missing. Blocking a
    // blocked player, blocking null and unblocking a stranger raise no event.
    EXPECT_THAT(changes, ElementsAre("+abc", "+actor:4", "-nick:Tom"));

    const RoomPlayer after(server, "Ben");
    EXPECT_FALSE(after.service.IsBlocked(&named));
    EXPECT_TRUE(after.service.IsBlocked(&withUid) && after.service.IsBlocked(&nameless));
}

}  // namespace
}  // namespace quenrel
