// The list of pictures for several players, in the real game.
#include "Game/DrawingLibrary/Catalogue/DrawingDataService.h"
#include "Game/DrawingLibrary/Catalogue/IContentPolicyService.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Multiplayer/List/MultiplayerItemView.h"
#include "Game/Multiplayer/List/MultiplayerListMediator.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct OwnDrawings : DrawingDataService {
    OwnDrawings(Container& services, std::vector<MultiplayerDrawingConfig> drawings)
        : DrawingDataService(&services.Get<IAssetProvider>(), &services.Get<IContentPolicyService>()),
          drawings(std::move(drawings)) {}
    std::vector<const MultiplayerDrawingConfig*> GetAllMultiplayerDrawings() const override {
        std::vector<const MultiplayerDrawingConfig*> all;
        for (const MultiplayerDrawingConfig& drawing : drawings) all.push_back(&drawing);
        return all;
    }
    std::vector<MultiplayerDrawingConfig> drawings;
};

MultiplayerDrawingConfig Drawing(const std::string& id, int parts) {
    return {.drawingId = id, .title = id, .totalParts = parts};
}

class MultiplayerList : public RunningGame {
protected:
    void Open(const std::vector<MultiplayerDrawingConfig>& drawings = {}) {
        Launch([drawings](Container& services) {
            services.Single<IDrawingDataService>(
                [drawings](Container& made) { return std::make_unique<OwnDrawings>(made, drawings); });
        });
        Play("tap GroupView_art_battle\nwait FriendsButton");
    }
    void OpenPublicRooms() {
        Open();
        Get<MultiplayerListState>().AllowPublicRooms();
        Play("tap PublicRoomsButton");
    }
    // In the order of their one row.
    std::vector<std::string> Tiles() {
        game->loop.StepFor(0.5);
        auto tiles = World::Current().FindAll<MultiplayerItemView>(false);
        std::ranges::sort(tiles, {}, [](const auto* tile) { return tile->GetNode().LocalPosition().x; });
        std::vector<std::string> ids;
        for (const auto* tile : tiles) ids.push_back(tile->GetNode().Name().substr(sizeof "MultiplayerItem"));
        return ids;
    }
    static bool IsChosen(const std::string& tab) { return Widget<Card>(tab).chosen; }
    static auto Rows() { return World::Current().FindAll<PublicRoomItemView>(false); }
};

TEST_F(MultiplayerList, FriendsSeeThePicturesWithAPartForEachOfThem) {
    Open({Drawing("Six", 6), Drawing("Two", 2), Drawing("Three", 3), Drawing("Pair", 2)});
    EXPECT_THAT(Tiles(), ElementsAre("Six", "Two", "Three", "Pair"));
    Play("tap FriendsButton");
    EXPECT_THAT(Tiles(), ElementsAre("Two", "Pair"));
    Play("tap Players4Button");
    EXPECT_THAT(Tiles(), IsEmpty());
    Play("tap Players3Button\ntap RandomButton\ntap FriendsButton");
    EXPECT_THAT(Tiles(), ElementsAre("Three"));

    Play("tap BackButton\ntap GroupView_art_battle\nwait FriendsButton");
    EXPECT_THAT(Tiles(), testing::SizeIs(4)) << "every visit begins anew";
    Play("tap FriendsButton");
    EXPECT_THAT(Tiles(), ElementsAre("Two", "Pair"));
}

TEST_F(MultiplayerList, NoMoreFriendsCanBeChosenThanAnyPictureHasParts) {
    Open({Drawing("Two", 2), Drawing("Three", 3)});
    Play("tap FriendsButton\ntap Players4Button");
    EXPECT_THAT(Tiles(), ElementsAre("Three"));
    EXPECT_TRUE(IsChosen("Players3Button"));
    EXPECT_FALSE(IsChosen("Players4Button"));
}

TEST_F(MultiplayerList, ATileKeepsNothingOfThePictureItShowedBefore) {
    MultiplayerDrawingConfig glowing = Drawing("Glowing", 2);
    glowing.neon = true;
    glowing.authorName = " <i>Zuz ";
    Open({glowing, Drawing("Plain", 3)});
    Play("tap FriendsButton\ntap InfoButton\nexpect MessageText contains \"Zuz\"");
    EXPECT_THAT(Widget<Label>("MessageText").GetText(), testing::Not(testing::HasSubstr("<i>")));
    const auto tile = [] { return &World::Current().FindAll<MultiplayerItemView>(false).at(0)->GetNode(); };
    const Node* first = tile();
    EXPECT_EQ(first->GetBelow<Card>()->paint, kBlack);

    Play("tap CloseButton\ntap Players3Button\nwait MultiplayerItem_Plain\nexpect InfoButton hidden");
    ASSERT_EQ(tile(), first);
    for (const Card* card : tile()->GetAllBelow<Card>()) EXPECT_NE(card->paint, kBlack);
}

TEST_F(MultiplayerList, RegionsAreListedOnceAndOnlyThePlayersChoiceIsReported) {
    OpenPublicRooms();
    auto& screen = *World::Current().Find<MultiplayerListMediator>();
    std::vector<std::string> chosen;
    screen.RegionSelected.Subscribe(this, [&](const std::string& code) { chosen.push_back(code); });
    screen.SetRegions({"us/west", "EU", " eu ", "", "tr"}, "EU/x");
    EXPECT_EQ(Widget<Dropdown>("RegionDropdown").Selected(), 1);
    Widget<Dropdown>("RegionDropdown").Select(2);
    EXPECT_THAT(chosen, ElementsAre("tr"));
}

TEST_F(MultiplayerList, PublicRoomsComeAndGoWhileTheirTabIsOpen) {
    OpenPublicRooms();
    Play("expect EmptyStateText contains \"No public rooms\" within 5");
    RoomPlayer mia(server, "<b>Mia"), tom(server, "Tom"), zoe(server, "Zoe");
    mia.service.CreateRoom("<i>Tigers", 2, "", true, "WaterAndFire", true);
    zoe.service.CreateRoom("Private", 2, "", false, "WaterAndFire", true);
    Get<IRealtimeMultiplayerService>().JoinRoom("Nowhere", "");  // into the lobby: only there are rooms heard of
    Play("expect Players text \"1 / 2\" within 10\nexpect Host text \"Host: <b>Mia\"\nexpect EmptyState hidden");
    ASSERT_EQ(Rows().size(), 1u);
    Play("expect RegionDropdown contains \"eu\"");
    EXPECT_FALSE(Widget<Label>("Host").markup || Widget<Label>("Title").markup);

    tom.service.JoinRoom("<i>Tigers", "");
    Play("expect Players text \"2 / 2\" within 10\nexpect Background disabled");
    mia.service.SetRoomGo(true);
    Play("expect EmptyState visible within 5");
    EXPECT_THAT(Rows(), IsEmpty());

    ASSERT_FALSE(Get<RoomClient>().IsDisconnected());
    Play("tap RandomButton\nexpect EmptyState hidden\nsleep 1");
    EXPECT_TRUE(Get<RoomClient>().IsDisconnected());
}

}  // namespace
}  // namespace quenrel
