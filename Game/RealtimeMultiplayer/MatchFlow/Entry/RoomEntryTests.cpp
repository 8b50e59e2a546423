/*
 * Plays the way into a room from end to end: a real state machine and screen run against a test
 * server, with other players as hosts in its regions. Most tests open the forms, drive them by
 * script lines, and then check either the lobby that was reached or the text on the panel. The
 * game, the server and the hosts share one loop that moves only when a test steps it or plays a
 * script. Open and Host start the game if it isn't running yet, so a test has to change the
 * server's regions before it calls them.
 */
#include <fmt/chrono.h>

#include <list>

#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Data/Preferences.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/MultiplayerCreateOrJoinRoomState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RealtimeMultiplayerLobbyState.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"
#include "Game/Services/Adverts/IAdService.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

constexpr const char* kNoConnection = "Could not determine available regions. Please try again.";
// This is the text after a search by name. An invite to a room that isn't there gives a different
// one, which ARefusalStaysReadable checks.
constexpr const char* kNotFound = "Room not found. Try using the invite link/code.";

// It counts every request, even when it has no advert to show. With hasOne set, the advert stays
// open until the test resolves "closed" or the token is cancelled.
struct ScriptedAdverts : IAdService {
    void Initialize() override {}
    bool IsReady() const override { return true; }
    Task<bool> ShowInterstitialAsync(CancelToken ct, InterstitialSlot) override {
        ++asked;
        return hasOne ? OrCancelled(closed.GetTask(), ct) : FromResult(false);
    }
    int asked = 0;
    bool hasOne = false;
    CompletionSource<bool> closed;
};

class RoomEntry : public RunningGame {
protected:
    RoomEntry() { server.options.regions = {{"eu", ""}, {"us", ""}, {"jp", ""}}; }
    // The game uses adverts, a member of this class, which is destroyed before the base class's
    // members. So the game has to go here, while adverts still exists.
    ~RoomEntry() override {
        hosts.clear();
        game.reset();
    }

    // Also serves as a restart: the hosts and the running game are replaced, while the stored
    // preferences remain, as the consent test needs.
    void Start() {
        hosts.clear();
        Launch([this](Container& services) { services.Use<IAdService>(adverts); });
        Play("wait GroupView_Animals");
    }
    // Enters the state directly, without a way through the menus. The short step lets its first
    // tasks run before the test goes on. It may be called again from the forms or from a lobby.
    void Open(MultiplayerEntryPayload entry = {}, const std::string& drawing = "WaterAndFire") {
        if (!game) Start();
        entry.drawingConfig = Get<IDrawingDataService>().GetMultiplayerDrawingById(drawing);
        Get<StateMachine>().Enter<MultiplayerCreateOrJoinRoomState>(entry);
        game->loop.StepFor(0.1);
    }
    // Another player's room, with the password 4711.
    RoomPlayer& Host(const std::string& room, const std::string& region = "eu") {
        if (!game) Start();
        RoomPlayer& host = hosts.emplace_back(server, "Host of " + room);
        // A room belongs to the region in which it is created, so the host has to get there first.
        const Task<bool> isThere = host.service.SwitchRegionAsync(region);
        game->loop.StepUntil([&] { return isThere.IsDone(); }, 5);
        host.service.CreateRoom(room, 4, "4711", false, "WaterAndFire", true);
        // The invite is the sign that the room exists; tests may use it as soon as this returns.
        EXPECT_TRUE(game->loop.StepUntil([&] { return !host.invite.empty(); }, 5));
        return host;
    }
    void Join(const std::string& room, const std::string& password = "4711") {
        Play(fmt::format("type JoinRoomNameInput \"{}\"\ntype JoinRoomPasswordInput \"{}\"\ntap JoinRoomButton", room,
                         password));
    }
    void Follow(const std::string& invite, const std::string& password = "4711") {
        // The bars that separate the parts of an invite code are escaped for use in a link.
        Play("link quenrel://join?did=WaterAndFire&invite=" + ReplaceAll(invite, "|", "%7C") + "&pwd=" + password);
    }

    IRealtimeMultiplayerService& Realtime() { return Get<IRealtimeMultiplayerService>(); }
    // As "region/room", once the lobby is shown.
    std::string Arrival() {
        game->loop.StepUntil([&] { return IsIn<RealtimeMultiplayerLobbyState>(); }, 15);
        const RealtimeRoom* room = Realtime().CurrentRoom();
        // The panel's text goes into the result, so that a failed comparison prints why nobody
        // arrived.
        if (!room || !IsIn<RealtimeMultiplayerLobbyState>()) return "none: " + Widget<Label>("StatusText").GetText();
        return Realtime().CurrentRegionShort() + "/" + room->Name;
    }
    // The forms are back, and the reason stays for a child to read.
    void ExpectPanelSays(const std::string& text) {
        const std::string says = "expect StatusText contains \"" + text + "\"";
        // The text is checked again after three seconds, which catches a message that is shown and
        // then wiped. The forms have to be usable by then too.
        Play(says + " within 50\nsleep 3\n" + says + "\nexpect BusyPanel hidden\nexpect CreateRoomButton enabled");
    }

    LogCapture log;
    ScriptedAdverts adverts;
    // A list, because tests keep references to hosts while more are added; a vector could move
    // them.
    std::list<RoomPlayer> hosts;
};

TEST_F(RoomEntry, ARoomHasAPlaceForEachPartUnlessFewerAreWanted) {
    const struct {
        const char* drawing;
        // IceCreamTower has three places, so a wish for 4 is cut to 3 and 0 counts as no wish. A
        // wish for 1 is raised to 2.
        int desired, places;
    } cases[] = {{"IceCreamTower", 4, 3}, {"IceCreamTower", 0, 3}, {"IceCreamTower", 2, 2}, {"WaterAndFire", 1, 2}};
    for (const auto& [drawing, desired, places] : cases) {
        Open({.desiredPlayers = desired}, drawing);
        Play("tap CreateRoomButton");
        ASSERT_THAT(Arrival(), testing::MatchesRegex("../Room_[0-9]{4}"));
        EXPECT_EQ(Realtime().CurrentRoom()->MaxPlayers, places) << drawing << " for " << desired;
    }
}

// The search for "Lions" fails in all three regions first, so the second search also shows that
// the panel works after a full scan.
TEST_F(RoomEntry, ARoomInAnotherRegionIsFoundByName) {
    Host("Tigers", "jp");
    Open();
    Join("Lions");
    ExpectPanelSays(kNotFound);
    Join("Tigers");
    EXPECT_EQ(Arrival(), "jp/Tigers");
}

// Creating "Tigers" in "us" works although "jp" has a room of that name: names have to be free
// only within their region.
TEST_F(RoomEntry, AChosenRegionIsTheOnlyOneThatIsTried) {
    Host("Tigers", "jp");
    Open();
    Play("choose RegionDropdown \"us\"");
    Join("Tigers");
    ExpectPanelSays(kNotFound);
    Play("type CreateRoomNameInput \"Tigers\"\ntap CreateRoomButton");
    EXPECT_EQ(Arrival(), "us/Tigers");
}

TEST_F(RoomEntry, ARegionThatTheServerLacksIsAuto) {
    server.options.regions = {{"eu", ""}};
    Host("Tigers");
    const std::pair<std::function<void()>, const char*> requests[] = {
        {[&] { Play("type CreateRoomNameInput \"Lions\"\ntap CreateRoomButton"); }, "eu/Lions"},
        {[&] { Join("Tigers"); }, "eu/Tigers"}};
    for (const auto& [request, room] : requests) {
        // The round before has stored the server's list, which is just "eu". Without this, "us"
        // would not be on offer in the dropdown.
        Preferences::Delete(RealtimeRegionCatalog::CachedRegionsPrefsKey);
        Open();
        Play("choose RegionDropdown \"us\"");
        request();
        EXPECT_EQ(Arrival(), room);
    }
}

TEST_F(RoomEntry, AScanTriesFifteenRegionsAtMost) {
    // Three regions and these 17 make 20, so a scan without a limit would fail 20 times and not
    // 15.
    for (int i = 0; i < 17; ++i) server.options.regions.push_back({fmt::format("r{}", i), ""});
    Open();
    int attempts = 0;
    Realtime().OnJoinRoomFailedEvent.Subscribe(this, [&](int16_t, const std::string&) { ++attempts; });
    Join("Lions");
    ExpectPanelSays(kNotFound);
    EXPECT_EQ(attempts, 15);
}

// "US/1" is reduced to "us", the blank entry is dropped, and "EU" is the same region as "eu".
TEST(RegionOrder, BestAndCurrentComeFirstAndNoneTwice) {
    EXPECT_THAT(RegionFinder::BuildJoinRegionOrder({"eu", "US/1", "", "jp", "EU"}, "kr", "jp"),
                ElementsAre("jp", "kr", "eu", "us"));
}

// The typed names differ from "My_Tigers" in case, spaces and punctuation, and yet have to lead to
// it. The invite code must pass unchanged, since its bars carry meaning.
TEST_F(RoomEntry, JoinWritesANameAsCreateDoesAndAnInviteCodeAsItIs) {
    const std::string invite = Host("My_Tigers").invite;
    for (const std::string& typed : std::array<std::string, 3>{" my  tigers! ", "MY_TIGERS", invite}) {
        Open();
        Join(typed);
        EXPECT_EQ(Arrival(), "eu/My_Tigers") << typed;
    }
}

TEST_F(RoomEntry, ARefusalStaysReadable) {
    const std::string open = Host("Tigers").invite;
    RoomPlayer& playing = Host("Lions", "us");
    // From here on the room counts as started, so a right password is refused too.
    playing.service.SetRoomGo(true);
    const struct {
        std::string typed, password, says;
    } cases[] = {{"Tigers", "0815", "Wrong password"},
                 {"Lions", "4711", "Room already started"},
                 {open, "0815", "Wrong password"},
                 {playing.invite, "4711", "Room already started"},
                 {"eu|Bears|0", "4711", "Room not found. Check the room name"},
                 {"|||", "4711", "Invalid invite code"}};
    // The panel is opened once for all cases, so each refusal also has to leave it fit for the
    // next try.
    Open();
    for (const auto& [typed, password, says] : cases) {
        SCOPED_TRACE(typed);
        Join(typed, password);
        ExpectPanelSays(says);
    }
    Follow(playing.invite);
    ExpectPanelSays("Room already started");
    // A room named "Lions" is already in "us", so creating one there has to fail.
    Play("type CreateRoomNameInput \"Lions\"\nchoose RegionDropdown \"us\"\ntap CreateRoomButton");
    ExpectPanelSays("Create failed");
}

// The failed join used the code of "Lions", and the second one a name. If the first request's code
// were kept, the shared link would lead to the wrong room.
TEST_F(RoomEntry, TheCodeOfAFailedJoinNeverReachesTheNextRoomsLink) {
    const std::string lions = Host("Lions").invite, tigers = Host("Tigers").invite;
    Open();
    Join(lions, "0815");
    ExpectPanelSays("Wrong password");
    Join("Tigers");
    ASSERT_EQ(Arrival(), "eu/Tigers");
    Play("tap ShareButton\nexpect clipboard contains \"" + ReplaceAll(tigers, "|", "%7C") + "\"");
}

TEST_F(RoomEntry, ALinkLeadsFromOneRoomIntoAnother) {
    // "Lions" is in the region of the first room and "Bears" in another, so the move is tried both
    // with and without a change of region.
    RoomPlayer &tigers = Host("Tigers"), &lions = Host("Lions"), &bears = Host("Bears", "us");
    Follow(tigers.invite);
    ASSERT_EQ(Arrival(), "eu/Tigers");
    for (const auto& [host, room] : {std::pair(&lions, "eu/Lions"), {&bears, "us/Bears"}}) {
        Play("sleep 1");
        Follow(host->invite);
        // Gives the state time to leave the old lobby. Otherwise Arrival could find that lobby
        // still shown and report the room that is being left.
        Play("sleep 0.1");
        EXPECT_EQ(Arrival(), room);
    }
    // A count of 1 is the host alone: the player has really left, and doesn't take up a place in a
    // room behind them.
    EXPECT_EQ(tigers.service.CurrentRoom()->PlayerCount(), 1);
    EXPECT_EQ(lions.service.CurrentRoom()->PlayerCount(), 1);
    EXPECT_EQ(adverts.asked, 0);
}

TEST_F(RoomEntry, AFriendsLinkEndsAJoinThatIsUnderWay) {
    RoomPlayer& tigers = Host("Tigers");
    // The link comes once while the client is still connecting and once while it is joining. In
    // both cases the player must not turn up in the room later.
    for (const ClientState comesAt : {ClientState::ConnectingToNameServer, ClientState::Joining}) {
        SCOPED_TRACE(EnumName(comesAt));
        Get<StateMachine>().Enter<MultiplayerCreateOrJoinRoomState>(
            MultiplayerEntryPayload{.inviteCode = tigers.invite, .invitePassword = "4711"});
        ASSERT_TRUE(game->loop.StepUntil([&] { return Get<RoomClient>().State() == comesAt; }, 5));
        Play(fmt::format("link quenrel://join/?friendCode=JQ-AB12CD&at={}\nsleep 5", EnumName(comesAt)));
        EXPECT_EQ(tigers.service.CurrentRoom()->PlayerCount(), 1);
    }
}

TEST_F(RoomEntry, WheneverTheServerFailsThePanelComesBackAndWorks) {
    const std::function<void()> requests[] = {[&] { Play("tap CreateRoomButton"); }, [&] { Join("Tigers"); },
                                              [&] { Join("us|Tigers|0"); }};
    // Two kinds of failure, three requests and two moments make twelve runs, each with a newly
    // started game.
    for (const bool isStopped : {true, false}) {
        for (const auto& request : requests) {
            for (const ClientState failsAt : {ClientState::ConnectingToNameServer, ClientState::Joining}) {
                SCOPED_TRACE(
                    fmt::format("stopped {}, request {}, {}", isStopped, &request - requests, EnumName(failsAt)));
                Start();
                Open();
                // The lambda needs a name that outlives the task: a coroutine reads its captures
                // from the lambda object, and they would dangle if that were a temporary.
                const auto fail = [&]() -> Task<> {
                    while (Get<RoomClient>().State() != failsAt) co_await NextFrame{};
                    // A stopped server can be noticed as a lost connection, whereas a silent
                    // network gives no sign, so that time limits have to end the wait.
                    isStopped ? server.Stop() : void(Network().state = NetworkState::Silent);
                };
                const Task<> failed = fail();
                request();
                ASSERT_TRUE(game->loop.StepUntil([&] { return failed.IsDone(); }, 5));
                // The busy panel is checked twice, since a step that was still running could bring
                // it back after the failure.
                Play("expect BusyPanel hidden within 45\nsleep 2\nexpect BusyPanel hidden\nexpect ErrorMark visible");
                server.Start();
                Network().state = NetworkState::On;
                // The random number makes it unlikely that a room from an earlier run already has
                // the name.
                Play("type CreateRoomNameInput \"Again" + std::to_string(Random::Range(0, 1000000)) +
                     "\"\ntap CreateRoomButton");
                ASSERT_THAT(Arrival(), testing::HasSubstr("/Again"));
            }
        }
    }
}

TEST_F(RoomEntry, AnInviteJoinThatIsNeverAnsweredHasATimeLimit) {
    Open();
    // No event will answer the request, so the panel can come back only through the time limits.
    Realtime().SetNetworkingEnabled(false);  // it drops requests without a word
    Join("eu|Tigers|0");
    ExpectPanelSays(kNoConnection);
}

TEST_F(RoomEntry, AScanEndsWithoutAWordWhenThePlayerTurnsAway) {
    const RoomPlayer& host = Host("Tigers", "jp");
    Open();
    Join("Tigers");
    // Losing focus ends the scan without a message, unlike a failure. The host's count then shows
    // that no join was finished in the background.
    Play("focus lost\nsleep 5\nfocus gained\nexpect BusyPanel hidden\nexpect StatusText hidden");
    EXPECT_EQ(host.service.CurrentRoom()->PlayerCount(), 1);
    Join("Tigers");
    EXPECT_EQ(Arrival(), "jp/Tigers");
}

TEST_F(RoomEntry, CancelEndsAScanAndLeadsBackToTheList) {
    RoomPlayer& host = Host("Tigers", "jp");
    Open();
    Join("Tigers");
    // The busy text names the region being tried, so the tap falls in the middle of the scan. The
    // ten seconds after it would expose a join that went on regardless.
    Play("expect BusyText contains \"(US)\" within 5\ntap CancelButton\nsleep 10");
    EXPECT_TRUE(IsIn<MultiplayerListState>());
    EXPECT_TRUE(Get<RoomClient>().IsDisconnected());
    EXPECT_EQ(host.service.CurrentRoom()->PlayerCount(), 1);
}

// Covers the gap between entering the room and showing the lobby. On a silent network the server
// can't confirm the leaving, yet the client has to forget the room and give the forms back.
TEST_F(RoomEntry, CancelInTheMomentOfArrivalLeavesTheRoomAndKeepsThePanel) {
    for (const NetworkState network : {NetworkState::On, NetworkState::Silent}) {
        // The first host stays, so the rooms are named by the number of hosts: Den0, then Den1.
        const std::string room = fmt::format("Den{}", hosts.size());
        RoomPlayer& host = Host(room);
        Open();
        const auto cancel = [&]() -> Task<> {
            while (!Realtime().CurrentRoom()) co_await NextFrame{};
            Network().state = network;
            // The click is raised directly, in the same frame in which the room is seen; a
            // scripted tap might come after the lobby has opened.
            Widget<Button>("CancelButton").Clicked.Raise();
        };
        const Task<> cancelled = cancel();
        Join(room);
        ASSERT_TRUE(game->loop.StepUntil([&] { return cancelled.IsDone(); }, 5));
        Play("expect BusyPanel hidden within 30\nsleep 15\nexpect CreateRoomButton enabled");
        EXPECT_TRUE(IsIn<MultiplayerCreateOrJoinRoomState>());
        EXPECT_FALSE(Realtime().CurrentRoom());
        // With the network silent the server may not hear of the leaving, so the host's count is
        // checked only when it is on.
        if (network == NetworkState::On) EXPECT_EQ(host.service.CurrentRoom()->PlayerCount(), 1);
    }
}

TEST_F(RoomEntry, OnlyAnAdultMayOpenARoomToStrangersAndIsAskedOnce) {
    Start();
    const auto becomes = [&](int age) {
        const int year = std::stoi(fmt::format("{:%Y}", fmt::localtime(WallClock::UnixSeconds())));
        // A birthday on 1 January has already come in any year, so the difference of the years is
        // the exact age.
        Get<IProfileService>().SetAgeFromBirthDate(year - age, 1, 1);
        Open();
    };
    becomes(17);
    Play("wait CreateRoomButton\nexpect PrivateRoomToggle hidden");

    becomes(18);
    const std::string ask = "tap PrivateRoomToggle\nwait OkButton\n";
    const std::string isPrivate = "sleep 1\nexpect CreateRoomPasswordInput visible\nexpect PrivateRoomToggle enabled";
    Play(ask + "tap Close\n" + isPrivate);
    Play(ask);
    // Stands for another dialog taking this one's place: neither button is tapped, and the room
    // has to stay private.
    Get<IDialogService>().HideCurrentDialog();
    Play(isPrivate);
    Play(ask + "tap OkButton\nexpect CreateRoomPasswordInput hidden");

    // After the restart the toggle works without a dialog, which shows that the consent was
    // stored.
    Start();
    Open();
    Play("tap PrivateRoomToggle\nexpect CreateRoomPasswordInput hidden\ntap CreateRoomButton");
    ASSERT_THAT(Arrival(), testing::HasSubstr("/Room_"));
    EXPECT_TRUE(IsPropertyTrue(Realtime().CurrentRoom()->CustomProperties, RoomKeys::Public));
    EXPECT_EQ(PropertyText(Realtime().CurrentRoom()->CustomProperties, RoomKeys::Password), "");
}

// The first three visits must not ask: one is told not to, one ends within the second, and one
// loses focus. The count is kept across visits, so the last one alone accounts for the 1.
TEST_F(RoomEntry, AnAdvertIsAskedForOnceAfterASecondOnTheScreen) {
    Open({.suppressEnterInterstitialOnce = true});
    Play("sleep 2");
    Open();
    Play("tap CancelButton\nsleep 2");
    Open();
    Play("focus lost\nsleep 2\nfocus gained\nsleep 2");
    EXPECT_EQ(adverts.asked, 0);
    Open();
    Play("type JoinRoomNameInput \"Tigers\"\ntype JoinRoomPasswordInput \"1\"\nsleep 5\nexpect JoinRoomButton enabled");
    EXPECT_EQ(adverts.asked, 1);
}

TEST_F(RoomEntry, ADisconnectIsShownUnlessAnAdvertIs) {
    // The advert stays open until "closed" is resolved below, so the first disconnect falls within
    // it and the second after it.
    adverts.hasOne = true;
    Open();
    Play("sleep 2");
    Realtime().OnDisconnectedEvent.Raise(DisconnectCause::ServerTimeout);
    Play("expect StatusText hidden");
    adverts.closed.TrySetResult(true);
    Play("sleep 1");
    Realtime().OnDisconnectedEvent.Raise(DisconnectCause::ServerTimeout);
    ExpectPanelSays("Disconnected: ServerTimeout");
    Realtime().OnDisconnectedEvent.Raise(DisconnectCause::InvalidAuthentication);
    ExpectPanelSays("Auth error");
}

}  // namespace
}  // namespace quenrel
