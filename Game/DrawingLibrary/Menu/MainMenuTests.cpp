// The way from the menu into a group and back, in the real game->
#include "Engine/Platform/Robot.h"
#include "Engine/Testing/ScriptedAssetPacks.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/Awards/IAchievementService.h"
#include "Game/Achievement/Awards/IAchievementToastService.h"
#include "Game/Achievement/Progress/IDailyDrawStreakService.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/DrawingLibrary/Menu/GroupContentMediator.h"
#include "Game/DrawingLibrary/Menu/GroupPreviewState.h"
#include "Game/DrawingLibrary/Menu/MainMenuMediator.h"
#include "Game/DrawingLibrary/Menu/MainMenuPreviewGridAdapter.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/DrawingLibrary/Records/FullDrawingData.h"
#include "Game/DrawingLibrary/Records/JsonTrimmer.h"
#include "Game/DrawingLibrary/Tiles/PreviewGroupView.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Infrastructure/Banners/NotificationView.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/SoloDrawing/Flow/DrawBootstrapState.h"
#include "Game/SoloDrawing/Flow/DrawLoopState.h"
#include "Game/Testing/RunningGame.h"

#include <gmock/gmock.h>

namespace quenrel {
namespace {

using testing::ElementsAre;

// All that ships with the game, but for the catalogue.
class OwnCatalogue : public AssetProvider {
public:
    OwnCatalogue(IContentCatalog* content, PreviewGroupsConfig catalogue)
        : AssetProvider(content), _catalogue(std::make_shared<PreviewGroupsConfig>(std::move(catalogue))) {}

private:
    // Only the catalogue's path is answered from memory. Every other path goes on to the base
    // class, so the rest of the assets stay the real ones. The pointer carries no type, so what is
    // stored under it must be the very PreviewGroupsConfig that a caller of this path expects. The
    // reader isn't used for it, and repeated loads share one object.
    std::shared_ptr<void> Load(const std::string& path, Reader reader) override {
        return path == "Configs/PreviewGroupsConfig" ? _catalogue : AssetProvider::Load(path, reader);
    }
    std::shared_ptr<void> _catalogue;
};

// Gives back a function for Start to apply to the services. The groups are captured by value in
// both lambdas, because the inner one runs when the container builds the provider, by which time
// the argument of this function is gone.
auto WithGroups(std::vector<PreviewGroupConfig> groups) {
    return [groups](Container& services) {
        services.Single<IAssetProvider>([groups](Container& made) {
            return std::make_unique<OwnCatalogue>(&made.Get<IContentCatalog>(), PreviewGroupsConfig{groups});
        });
    };
}

// Start comes first in a test, as the other helpers look into the world that is current when they
// are called. They rely on tiles being named "GroupView_" followed by the group's id.
class MainMenuTests : public RunningGame {
protected:
    // A player somewhere in the world who has just come to the menu.
    void Start(const std::string& language = "en_US", const Adapt& adapt = {}) {
        // The language is set before the launch, so that the game comes up in it. The second that
        // follows gives the menu time to appear.
        Sandbox::Speak(language);
        Launch(adapt).loop.StepFor(1);
    }
    // The group must be on show: the node found is dereferenced unchecked.
    Node& Tile(const std::string& group) { return *World::Current().FindNode("GroupView_" + group); }
    // Raises the click of a button found from the node, without any pointer input, and then runs
    // one frame. Tests that must look before that frame raise Clicked themselves.
    void Tap(Node& node) {
        node.GetBelow<Button>()->Clicked.Raise();
        game->loop.Step();
    }
    // What the grid shows, in reading order.
    std::vector<std::string> Groups() {
        // Sorted by (-y, x), since y grows upwards: rows from the top down, and from left to right
        // within a row. Tiles at (0, -10), (300, -10) and (0, -400) get the keys (10, 0), (10,
        // 300) and (400, 0) and come out in that order. The substr(10) cuts off the ten characters
        // of "GroupView_".
        std::vector<std::pair<std::pair<float, float>, std::string>> places;
        for (const PreviewGroupView* tile : World::Current().FindAll<PreviewGroupView>(false)) {
            const Vec2 place = Rectangle::Of(tile->GetNode())->AnchoredPosition();
            places.push_back({{-place.y, place.x}, tile->GetNode().Name().substr(10)});
        }
        std::sort(places.begin(), places.end());
        std::vector<std::string> names;
        for (const auto& [place, name] : places) names.push_back(name);
        return names;
    }
};

TEST_F(MainMenuTests, FollowUsLeadsOnlyToPagesThatExist) {
    Start();
    Play("expect FollowUsText hidden\nexpect FacebookButton hidden");
    // Only the third address is filled in, so the heading and the TikTok button have to come while
    // the buttons checked for empty addresses stay away.
    Widget<MainMenuMediator>("MainMenuHUD").ShowSocialButtons({"", "", "https://quenrel.example", ""});
    Play("expect FollowUsText visible\nwait TiktokButton\nexpect FacebookButton hidden\nexpect YoutubeButton hidden");
}

TEST_F(MainMenuTests, EvenALongToastKeepsOffTheLogo) {
    Start();
    Play("resize 1440x1080");
    Get<IAchievementToastService>().Enqueue(Get<IAchievementCatalogProvider>().All().front());
    Play("expect ToastView visible");
    // Eighty wide letters replace the real text, and the second after that lets the layout settle
    // before anything is measured.
    World::Current().FindNode("ToastView")->GetBelow<Label>(false)->SetText(std::string(80, 'm'));
    Play("sleep 1");
    const Rect toast = Widget<Rectangle>("ToastView").WorldRect();
    // The toast has to fit between the logo's right edge and the screen's at 1440. The lower bound
    // on its width makes sure that it grew with the text and didn't just stay small enough to fit.
    EXPECT_GT(toast.x, Widget<Rectangle>("Logo").WorldRect().Max().x);
    EXPECT_LT(toast.Max().x, 1440);
    EXPECT_GT(toast.width, 900);
}

TEST_F(MainMenuTests, EachCountrySeesItsGroups) {
    // One catalogue serves both launches, so the differences come from the language setting alone:
    // with ar_EG, Symbols is missing and Easter moves behind Cats. The two entries in front aren't
    // from this catalogue and stay in both.
    const Adapt catalogue =
        WithGroups({{.groupId = "Easter"}, {.groupId = "Animals"}, {.groupId = "Symbols"}, {.groupId = "Cats"}});
    Start("en_US", catalogue);
    EXPECT_THAT(Groups(), ElementsAre("art_battle", "dadi_zaze", "Easter", "Animals", "Symbols", "Cats"));
    Start("ar_EG", catalogue);
    EXPECT_THAT(Groups(), ElementsAre("art_battle", "dadi_zaze", "Animals", "Cats", "Easter"));
}

TEST_F(MainMenuTests, DrawingsComeInOneAFrameUntilThePlayerLeaves) {
    Start("en_US", WithGroups({{.groupId = "Cats", .previewItems = {12, {.drawingId = "BoxCat"}}}}));
    const auto open = [&] {
        // Not done with Tap, whose extra frame could let in another tile before the counting
        // starts. StepUntil stops as soon as the container exists. The Ref that comes back turns
        // false once the node is destroyed, which the end of the test depends on.
        Tile("Cats").GetBelow<Button>()->Clicked.Raise();
        game->loop.StepUntil([] { return World::Current().FindNode("GroupItemContainer"); });
        return Ref<Node>(World::Current().FindNode("GroupItemContainer"));
    };
    const auto screen = [] { return World::Current().Find<GroupContentMediator>(); };

    Ref<Node> tiles = open();
    ASSERT_TRUE(tiles);
    const Vec3 place = tiles->Children()[0]->Position();
    // The count is checked before each step: 1 tile in frame 1, 12 in frame 12. Frames 13 and 14
    // still expect 12, which shows that nothing is added after the last drawing.
    for (size_t frame = 1; frame <= 14; ++frame, game->loop.Step()) {
        EXPECT_EQ(tiles->Children().size(), std::min<size_t>(frame, 12));
    }
    EXPECT_EQ(tiles->Children()[0]->Position(), place) << "the others don't push it away";
    screen()->BackClicked.Raise();
    game->loop.StepFor(1);

    tiles = open();
    // The first tile is there when open returns, so four more steps make five of the twelve, and
    // the filling is broken off halfway.
    for (int frame = 1; frame < 5; ++frame) game->loop.Step();
    const PreviewItemConfig underAnotherFinger;
    // Both clicks fall into the same frame, as with two fingers. The first one decides: the
    // drawing chosen after Back must not lead anywhere.
    screen()->BackClicked.Raise();
    screen()->ItemClicked.Raise(&underAnotherFinger);
    EXPECT_TRUE(IsIn<MainMenuState>());
    // The container may outlive the change of state by a few frames. As long as it is there it
    // must stay at five tiles, and within ten frames it has to be gone.
    for (int i = 0; i < 10 && tiles; ++i, game->loop.Step()) EXPECT_EQ(tiles->Children().size(), 5u);
    EXPECT_FALSE(tiles);
}

TEST_F(MainMenuTests, ATileThatIsUsedAgainKeepsNothingOfItsLastGroup) {
    const PreviewGroupConfig neon{.groupId = "Neon", .previewItems = {{.drawingId = "NeonFish"}}, .neon = true};
    const PreviewGroupConfig sea{.groupId = "Sea", .isDeveloped = true}, cats{.groupId = "Cats"};
    Start("de_DE", WithGroups({cats}));
    // An adapter of the test's own, built on the running game's services, so that one tile can be
    // bound again and again by hand. The tile in the menu, bound just once, serves as the model to
    // compare with.
    const auto adapter = std::make_shared<MainMenuPreviewGridAdapter>(
        &game->services.Get<IUIFactory>(), &game->services.Get<IAssetProvider>(),
        &game->services.Get<ILocalizationService>(), MainMenuPreviewGridAdapter::Taps());
    const Node &fresh = Tile("Cats"),
               &tile = adapter->CreateView(MainMenuPreviewEntry::GroupEntry(neon, 1), nullptr)->GetNode();
    const auto bind = [&](const PreviewGroupConfig& group) {
        adapter->BindView(tile.Get<PreviewGroupView>(), 2, MainMenuPreviewEntry::GroupEntry(group, 1), 336, 336, {});
    };
    // Gathers what a binding may change: the title's text and colour, both paints, the "soon"
    // label and the picture. A new visual property of the tile belongs in here too, or a leftover
    // of it goes unnoticed.
    const auto look = [](const Node& node) {
        const Label& title = *node.FindBelow("Title")->Get<Label>();
        return std::tuple(title.GetText(), title.GetColor(), node.FindBelow("FrontStiker")->Get<Card>()->paint,
                          node.FindBelow("Window")->Get<Card>()->paint, node.FindBelow("SoonText")->IsActive(),
                          node.FindBelow("Icon")->Get<Image>()->GetSprite());
    };
    bind(sea);
    EXPECT_EQ(tile.FindBelow("SoonText")->Get<Label>()->GetText(), "bald");
    // No frame passes between these bindings, so pictures asked for on behalf of earlier groups
    // can still be on their way when the tile already belongs to Cats. They must not end up on it.
    bind(neon);
    bind(cats);
    game->loop.StepFor(0.5);  // the pictures of the other two arrive
    EXPECT_EQ(look(tile), look(fresh));
    // The picture is checked without a step in between, so it can't come from a load that finishes
    // in a later frame.
    bind(neon);
    EXPECT_TRUE(tile.FindBelow("Icon")->Get<Image>()->GetSprite()) << "it was kept for later";
}

TEST_F(MainMenuTests, TilesBesideTheGridLeadToTheirGroupToo) {
    Start();
    MainMenuMediator& menu = *World::Current().Find<MainMenuMediator>();
    const Ref<PreviewGroupView> tile =
        game->services.Get<IUIFactory>().CreateGroupView(menu.PreviewContainer(), {.groupId = "Cats"}, nullptr, false);
    menu.AddPreviewView(*tile);
    // A tile made outside the grid gets its click only from this call. No frame is run after the
    // click below, so the change of state and the end of the tile both have to happen within it.
    menu.BindNormalGroupView(*tile);
    tile->GetNode().GetBelow<Button>()->Clicked.Raise();
    EXPECT_TRUE(IsIn<GroupPreviewState>());
    EXPECT_FALSE(tile);
}

TEST_F(MainMenuTests, TheListStandsWhereThePlayerLeftIt) {
    Start();
    World::Current().Find<MainMenuMediator>()->SetScrollPosition(0.25f);
    // The new position gets half a second to take effect before the menu is left. What counts
    // afterwards is the position of the menu that is found after coming back, with a tolerance of
    // 0.01.
    game->loop.StepFor(0.5);
    Tap(Tile("Easter"));
    game->loop.StepFor(1);
    EXPECT_TRUE(IsIn<GroupPreviewState>());
    World::Current().Find<GroupContentMediator>()->BackClicked.Raise();
    game->loop.StepFor(1);
    EXPECT_NEAR(World::Current().Find<MainMenuMediator>()->GetScrollPosition(), 0.25f, 0.01f);
}

TEST_F(MainMenuTests, WhatIsNotReadyYetSaysSoOnce) {
    // Going by the code, isDeveloped = true marks a group that can't be opened yet: its tile
    // leaves the player in the menu and brings up a banner.
    Start("en_US", WithGroups({{.groupId = "Sea", .isDeveloped = true}}));
    game->loop.StepFor(2);  // the banners are there a moment later
    // The second tap comes one frame after the first, while the first banner is still due or
    // showing, and must not add another. Four seconds later there is none left.
    for (int i = 0; i < 2; ++i) Tap(Tile("Sea"));
    game->loop.StepFor(1);
    EXPECT_TRUE(IsIn<MainMenuState>());
    const auto banners = [] { return World::Current().FindAll<NotificationView>(false).size(); };
    EXPECT_EQ(banners(), 1u);
    game->loop.StepFor(4);
    EXPECT_EQ(banners(), 0u);
}

TEST_F(MainMenuTests, GroupsFromTheStoreAreFetchedForTheirFirstDrawing) {
    auto store = std::make_unique<ScriptedAssetPacks>();
    // Taken before the store is moved into the container. The object itself stays where it is, so
    // the reference holds for as long as the container keeps the store.
    ScriptedAssetPacks& packs = *store;
    packs.scripts["space"] = {AssetPackStatus::NotInstalled, AssetPackStatus::Downloading};
    Start("en_US", [&](Container& services) {
        WithGroups({{.groupId = "Space",
                     .previewItems = {{.drawingId = "Ufo"}},
                     .deliveryMode = DrawingDeliveryMode::PadOnDemand,
                     .assetPackName = "space"}})(services);
        // Moves the store out of the local variable, so this can build it only once.
        services.Single<IAssetPackStore>([&](Container&) { return std::move(store); });
    });
    const auto hasCloud = [this] { return Tile("Space").FindBelow("CloudIcon")->IsActive(); };
    EXPECT_TRUE(hasCloud());

    Tap(Tile("Space"));
    game->loop.StepFor(1);
    Tap(*World::Current().FindNode("PreviewItem_Ufo"));
    game->loop.StepFor(3);
    EXPECT_TRUE(IsIn<DrawBootstrapState>()) << "it waits for the pack";
    EXPECT_EQ(packs.downloads, 1);

    // Leaving the waiting state has to cancel the download, exactly once.
    game->services.Get<StateMachine>().Enter<GroupPreviewState>();
    EXPECT_EQ(packs.cancels, 1) << "who leaves waits no longer";
    game->loop.StepFor(1);
    Tap(*World::Current().FindNode("PreviewItem_Ufo"));
    game->loop.StepFor(1);
    // The script is swapped while the second wait is under way, so the next look at the store
    // finds the pack complete and drawing begins.
    packs.scripts["space"] = {AssetPackStatus::Completed};
    EXPECT_TRUE(game->loop.StepUntil([this] { return IsIn<DrawLoopState>(); }));

    game->services.Get<StateMachine>().Enter<MainMenuState>();
    game->loop.StepFor(1);
    EXPECT_FALSE(hasCloud());
    // Still the one from before: once a delivery has ended, leaving the drawing cancels nothing.
    EXPECT_EQ(packs.cancels, 1);
}

TEST_F(MainMenuTests, AFinishedDrawingIsInThePlayersFolder) {
    Start();
    Robot robot(game->loop);
    // The stroke before BackButton is the one that is taken back. It stays in the saved drawing as
    // a deleted line, which is why exactly one is counted below.
    robot.Play("tap GroupView_Flowers\ntap PreviewItem_Daisy\nsleep 2\nstroke 700,300 900,400\ntap BackButton");
    // Draws and goes on to the next step until the drawing is finished. The limit of ten keeps the
    // test from running forever if the end never comes.
    for (int step = 0; step < 10 && IsIn<DrawLoopState>(); ++step) {
        robot.Play("stroke 900,500 1000,530\ntap NextButton\nsleep 2");
    }
    const Path folder = Files::DataFolder();
    const auto list = FromJson<DrawingCollection>(Files::Read(folder / "drawing_list.json"));
    ASSERT_EQ(list.Drawings.size(), 1u);
    const std::string json = Files::Read(folder / (list.Drawings[0].Id + ".json"));
    // Trimming again changes nothing, so the file was written with its numbers already trimmed.
    EXPECT_EQ(JsonTrimmer::TrimFloats(json), json);
    EXPECT_EQ(std::ranges::count(FromJson<DrawingData>(json).Lines, true, &LineDataForSave::IsDeleted), 1);
    const std::optional<Bitmap> preview = DecodePng(Files::Read(folder / (list.Drawings[0].Id + "_preview.png")));
    EXPECT_TRUE(preview && preview->width == 256 && preview->height == 256);
}

TEST_F(MainMenuTests, ShowsThePlayersAvatar) {
    Start();
    const Node& avatar = World::Current().Find<AvatarLayeredPreviewView>()->GetNode();
    const std::vector<AvatarLayerSprite> own = Get<IAvatarService>().GetCurrentLayerSprites();
    // Without this an empty list would pass, as the loop would check nothing. Each layer is then
    // looked up by its alias, which has to be the name of a node below the avatar.
    ASSERT_FALSE(own.empty());
    for (const AvatarLayerSprite& layer : own) {
        EXPECT_EQ(avatar.FindBelow(layer.Alias)->Get<Image>()->GetSprite(), layer.Sprite) << layer.Alias;
    }
}

TEST_F(MainMenuTests, EveryRewardHasAStickerAndIsStillToBeEarned) {
    Start();
    auto& rewards = game->services.Get<IAchievementService>();
    // Guards the loop, which would pass unnoticed with no rewards at all.
    EXPECT_FALSE(rewards.GetAllStatuses().empty());
    for (const AchievementStatus& reward : rewards.GetAllStatuses()) {
        EXPECT_FALSE(reward.unlocked) << reward.id;
        EXPECT_TRUE(game->services.Get<IAchievementStickerProvider>().Load(rewards.GetDefinition(reward.id)))
            << reward.id;
    }
}

TEST_F(MainMenuTests, ShowsWhatThePlayerHasAchieved) {
    Start();
    const auto text = [](const char* name) { return World::Current().FindNode(name)->Get<Label>()->GetText(); };
    EXPECT_EQ(text("ExperienceText"), "XP: 0");
    const Image& flame = *World::Current().FindNode("StreakIndicator")->Get<Image>();
    const Label& days = *World::Current().FindNode("Streak")->FindBelow("StreakDayCount")->Get<Label>();
    EXPECT_EQ(flame.GetColor(), kBlack);
    EXPECT_EQ(days.GetText(), "");
    auto& progress = game->services.Get<IProgressService>();
    // The menu is already on show and no frame is run before the checks, so the labels have to
    // follow the progress at once. The finished drawing lights the flame and sets the day count,
    // and adds no experience of its own: the total is exactly 1234.
    progress.IncrementCompletedDrawings();
    progress.AddExperience(1234);
    EXPECT_EQ(text("ExperienceText"), "XP: 1234");
    EXPECT_EQ(flame.GetColor(), kWhite);
    EXPECT_EQ(days.GetText(), "1");
}

// A link may lead past the menu.
TEST_F(MainMenuTests, TheStreakCountsBeforeTheMenuWasEverSeen) {
    // Launches without the second that Start adds. The streak must be counting by the time Launch
    // returns and may not depend on a menu to set it going.
    Launch();
    game->services.Get<IProgressService>().IncrementCompletedDrawings();
    EXPECT_EQ(game->services.Get<IDailyDrawStreakService>().CurrentDayCount(), 1);
}

}  // namespace
}  // namespace quenrel
