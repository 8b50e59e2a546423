// The room screen with its real templates, and no state behind it.
#include "Engine/Data/Preferences.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/IMultiplayerDrawingPresentationService.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/LobbyPlayerItem.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerRoomMediator.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

TEST(RoomName, HasOneNormalForm) {
    // The limit is 32 characters, and it cuts before underscores at the ends are trimmed. In most
    // + " b" the space becomes the 32nd character, an underscore, and is then trimmed, which
    // leaves 31. A leading underscore counts towards the limit too, so "_" + most + "b" loses its
    // b. Underscores in a row become one, even around a dropped '|'.
    const std::string most(31, 'a');
    const std::pair<std::string, std::string> cases[] = {
        {"  my room!! ", "my_room"}, {"Zimmer-Ä", "Zimmer-"}, {"__a__|_b", "a_b"},      {"غرفة", ""},
        {most + "bc", most + "b"},   {most + " b", most},     {"_" + most + "b", most}, {" ", ""}};
    for (const auto& [typed, name] : cases) EXPECT_EQ(MultiplayerCreateJoinRoomMediator::SanitizeRoomName(typed), name);
}

// Starts the game, opens the room screen and writes what it raises into heard, one line an event,
// so that a single expectation checks content, order and number.
class RoomScreen : public RunningGame {
protected:
    RoomScreen() {
        Launch();
        Play("wait GroupView_art_battle");
        Open();
    }

    // A test may call this again to get a fresh screen; heard and answer keep what they had from
    // the one before.
    void Open() {
        const Task<> loading = Get<ISceneLoader>().LoadAsync(SceneEnum::Room);
        game->loop.StepUntil([&] { return loading.IsDone(); }, 5);
        room = Get<IUIFactory>().CreateMultiplayerRoomMediator();
        room->Construct(Camera::Main(), &Get<ILocalizationService>(), &Get<ILocalizedTextApplier>(),
                        &Get<IAvatarService>());
        room->OnCreateRoom.Subscribe(
            this, [this](const std::string& name, int count, const std::string& password, bool isPublic, bool same) {
                heard.push_back(name + " " + std::to_string(count) + " [" + password + "]" +
                                (isPublic ? " public" : "") + (same ? " same" : ""));
            });
        room->OnJoinRoom.Subscribe(this, [this](const std::string& name, const std::string& password) {
            heard.push_back(name + " [" + password + "]");
        });
        // Kept instead of answered, so that a test can choose the answer and its moment.
        room->OnRequestPublicRoomsConsent.Subscribe(this, [this](std::function<void(bool)> asked) { answer = asked; });
        room->OnRegionSelected.Subscribe(this, [this](const std::string& region) { heard.push_back(region); });
        room->OnShareInvite.Subscribe(this, [this](const std::string& link) { heard.push_back(link); });
        room->OnCancel.Subscribe(this, [this] { heard.push_back("cancel"); });
    }
    void ShowLobby(const std::string& link) { room->ShowLobby("Den", "", false, false, "1234", link, "Tea", nullptr); }
    std::vector<std::string> Rows() {
        // Gives the rows time to come to rest, as each is expected at full scale below.
        game->loop.StepFor(0.5);
        std::vector<std::string> rows;
        for (Node* row : World::Current().FindNode("PlayersContainer")->Children()) {
            const LobbyPlayerItem& item = *row->Get<LobbyPlayerItem>();
            rows.push_back(row->GetBelow<Label>()->GetText() + (item.IsHost() ? " host" : "") +
                           (item.IsLocal() ? " me" : "") + (item.IsReady() ? " ready" : "") +
                           (row->Get<Group>()->alpha < 1 ? " pale" : ""));
            EXPECT_EQ(row->LocalScale().x, 1);
            // A name such as "<b>Ann" has to appear as typed.
            EXPECT_FALSE(row->GetBelow<Label>()->markup);
        }
        return rows;
    }

    MultiplayerRoomMediator* room = nullptr;
    std::vector<std::string> heard;
    std::function<void(bool)> answer;
};

TEST_F(RoomScreen, AChildCreatesOnlyWithAPasswordAndCanCancelWhileItWaits) {
    room->ConfigurePrivateRoomAvailability(false);
    room->ShowCreateJoinUI();
    room->SetMaxPlayers(7);
    // Without the choice of a public room a password is a must: two spaces don't count as one,
    // while the space in " 12" is kept. The event ends in "same" because that toggle is on until
    // the player changes it.
    Play(R"(expect PrivateRoomToggle hidden
            type CreateRoomNameInput " my room!"
            type CreateRoomPasswordInput "  "
            expect CreateRoomButton disabled
            type CreateRoomPasswordInput " 12"
            tap CreateRoomButton
            expect CreateRoomNameInput text "my_room"
            expect BusyText visible
            expect CreateRoomButton disabled
            sleep 0.5
            tap CancelButton)");
    EXPECT_THAT(heard, ElementsAre("my_room 4 [ 12] same", "cancel"));
}

TEST_F(RoomScreen, ARoomIsPublicOnlyAfterConsent) {
    room->ConfigurePrivateRoomAvailability(true);
    room->SetDefaultRoomName("Den");
    // Tapping the toggle only asks. Until the answer is yes the room stays private, and Create
    // needs a password.
    Play("tap PrivateRoomToggle\ntype CreateRoomNameInput \"Nest\"\nexpect CreateRoomButton disabled");
    answer(false);
    Play("expect CreateRoomPasswordInput visible\ntap PrivateRoomToggle");
    answer(true);
    Play("expect CreateRoomPasswordInput hidden\nexpect JoinRoomPasswordInput hidden\ntap CreateRoomButton");
    EXPECT_THAT(heard, ElementsAre("Nest 2 [] public same"));

    room->SetBusy(false);
    // In public mode a name is enough to join. %7C is the URL form of '|', and with it the name no
    // longer is.
    Play(R"(type JoinRoomNameInput "Den"
            expect JoinRoomButton enabled
            type JoinRoomNameInput "Den%7Ceu"
            expect JoinRoomButton disabled)");
    Open();
    answer(true);  // to a screen that is gone
}

TEST_F(RoomScreen, JoinIgnoresADoubleTapAndCanBeTappedAgainAfterAnError) {
    Play("type JoinRoomNameInput \" Den \"\nexpect JoinRoomButton disabled\ntype JoinRoomPasswordInput \"1\"");
    // The tap right after the busy state ends isn't heard; a second later the same button raises
    // the same event again.
    Play("tap JoinRoomButton");
    room->SetBusy(false);
    Play("tap JoinRoomButton");
    room->ShowCreateJoinUI();
    EXPECT_EQ(heard.size(), 1u);
    Play("sleep 1\ntap JoinRoomButton");
    EXPECT_THAT(heard, ElementsAre("Den [1]", "Den [1]"));
}

TEST_F(RoomScreen, RemembersTheSameDrawingChoice) {
    // The toggle starts on, so one tap stores 0, and the screen opened next reads that.
    Play("tap ForceSameDrawingToggle");
    EXPECT_EQ(Preferences::GetInt("mp.force_same_drawing", 1), 0);
    Open();
    EXPECT_FALSE(Widget<Toggle>("ForceSameDrawingToggle").IsOn());
}

TEST_F(RoomScreen, OffersEachRegionOnceAndAutoAmongThem) {
    // "EU/2" and "eu" are one, and the empty code is Auto: the list is eu, Auto, us, with us at 2.
    room->SetRegions({"EU/2", "Auto", "eu", "", "us"}, "US");
    EXPECT_EQ(Widget<Dropdown>("RegionDropdown").Selected(), 2);
    Play("choose RegionDropdown \"eu\"\nchoose RegionDropdown \"Auto\"");
    // Without Auto among the codes it is put in front, which leaves eu at 1. heard has only the
    // two choices, as SetRegions raises nothing.
    room->SetRegions({"eu", "us"}, "eu");
    EXPECT_EQ(Widget<Dropdown>("RegionDropdown").Selected(), 1);
    EXPECT_THAT(heard, ElementsAre("eu", "auto"));
}

TEST_F(RoomScreen, AnErrorShakesAndComesToRestBesideItsMark) {
    const auto heightOf = [](const char* node) { return World::Current().FindNode(node)->Position().y; };
    // Messages of different length, each given longer than the shake's 0.3 to come to rest.
    for (const char* error : {"No", "Wrong password", "Room not found. Try using the invite link/code."}) {
        room->ShowError(error);
        game->loop.StepFor(1);
        EXPECT_NEAR(heightOf("StatusText"), heightOf("ErrorMark"), 1e-3f) << error;
    }
}

TEST_F(RoomScreen, ThePanelAskedForLastStays) {
    ShowLobby("link");
    // 0.1 is inside the default fade of 0.25, so the form is called back while it is still fading
    // out, and that fade must not switch it off later.
    game->loop.StepFor(0.1);
    room->ShowCreateJoinUI();
    Play("sleep 1\nexpect CreateRoomButton visible\nexpect LeaveButton hidden\nexpect StatusPlate hidden");
    ShowLobby("");
    Play("sleep 1\nexpect CreateRoomButton hidden\nexpect ShareButton hidden\nexpect RegionDropdown disabled");
    room->SetShareLink("link");
    Play("tap ShareButton");
    EXPECT_THAT(heard, ElementsAre("link"));
}

TEST_F(RoomScreen, RowsFollowThePlayersAndKeepTheirPlaces) {
    // Actor 0 gets no row, an empty name becomes "Player 7", and of the two entries for actor 2
    // the later one counts. The lobby isn't shown yet at this point.
    room->SetPlayers({{7, ""}, {0, "Nobody"}, {2, "Old"}, {2, "<b>Ann", true}}, 7, 2);
    game->loop.Step();
    ShowLobby("link");
    EXPECT_THAT(Rows(), ElementsAre("Player 7 me", "<b>Ann host ready"));
    // Actor 7 keeps the first row though it now comes second in the list; 1 is new and goes
    // behind.
    room->SetPlayers({{1, "Bo", true}, {7, "Cy"}}, 7, 7);
    EXPECT_THAT(Rows(), ElementsAre("Cy host me", "Bo ready"));
    room->SetCachedPlayers({{1, "Bo", true}, {7, "Cy"}}, 7, 7);
    EXPECT_THAT(Rows(), ElementsAre("Cy host me pale", "Bo pale"));
    room->SetPlayers({}, 7, 7);
    EXPECT_THAT(Rows(), ElementsAre());
}

TEST_F(RoomScreen, ADrawingThatThisGameLacksGoesByItsId) {
    auto& presentation = Get<IMultiplayerDrawingPresentationService>();
    EXPECT_EQ(presentation.GetTitle("TeaParty"), "Tea Party");
    EXPECT_TRUE(presentation.GetPreviewSprite("TeaParty"));
    // An unknown id serves as its own title but has no picture; nor has a blank one or one shaped
    // like a path.
    EXPECT_EQ(presentation.GetTitle("Newer"), "Newer");
    for (const char* id : {"Newer", " ", "../../UI/Art/Zuz"}) EXPECT_FALSE(presentation.GetPreviewSprite(id)) << id;
}

}  // namespace
}  // namespace quenrel
