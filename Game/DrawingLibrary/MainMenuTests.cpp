// The way from the menu into a group and back, in the real game.
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Platform/ScriptedAssetPacks.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/IProgressService.h"
#include "Game/Avatar/AbsentServices.h"
#include "Game/DrawingLibrary/DrawingDataService.h"
#include "Game/DrawingLibrary/GroupContentMediator.h"
#include "Game/DrawingLibrary/GroupPreviewState.h"
#include "Game/DrawingLibrary/IContentPolicyService.h"
#include "Game/DrawingLibrary/MainMenuMediator.h"
#include "Game/DrawingLibrary/MainMenuState.h"
#include "Game/DrawingLibrary/PreviewGroupView.h"
#include "Game/GameApp.h"
#include "Game/Infrastructure/IAssetProvider.h"
#include "Game/Infrastructure/NotificationView.h"
#include "Game/Infrastructure/StateMachine.h"
#include "Game/SoloDrawing/DrawBootstrapState.h"
#include "Game/SoloDrawing/DrawLoopState.h"

#include <gmock/gmock.h>

namespace quenrel {
namespace {

using testing::ElementsAre;

// Each test runs a GameApp of its own on a fresh folder, so nothing saved by one test reaches
// another. The folder is declared before the game and is therefore removed after it.
class MainMenuTests : public testing::Test {
protected:
    // A player somewhere in the world who has just come to the menu.
    GameApp& Start(const std::string& language = "en_US", const std::function<void(Container&)>& adapt = {}) {
        // Language and folders are set before the GameApp is built, so that its services find them
        // at their first look. LANG stays set in the process, but each Start writes it anew.
        setenv("LANG", (language + ".UTF-8").c_str(), 1);
        Files::UseFolders(_folder / "data", _folder / "cache");
        _game = std::make_unique<GameApp>(nullptr, adapt);
        _game->loop.StepFor(1);
        return *_game;
    }
    // The tile has to exist, because the result of FindNode is dereferenced at once.
    Node& Tile(const std::string& group) { return *World::Current().FindNode("GroupView_" + group); }
    // Raises the button's event directly, without a touch on the screen, then runs one step of the
    // loop so the game can react.
    void Tap(Node& node) {
        node.GetBelow<Button>()->Clicked.Raise();
        _game->loop.Step();
    }
    template <class TState>
    bool IsIn() {
        return dynamic_cast<TState*>(_game->services.Get<StateMachine>().ActiveState()) != nullptr;
    }
    int Count(const std::string& name) { return static_cast<int>(NamesBelow(name).size()); }
    // What the grid shows, in reading order.
    std::vector<std::string> Groups() {
        std::vector<std::pair<std::pair<float, float>, std::string>> places;
        for (const PreviewGroupView* tile : World::Current().FindAll<PreviewGroupView>(false)) {
            const Vec2 place = Rectangle::Of(tile->GetNode())->AnchoredPosition();
            // Y grows upwards, so it is negated to put higher tiles first; x then orders a row.
            // Tiles at (300, 0) and (0, -200) get the keys (0, 300) and (200, 0), so the upper one
            // leads. The 10 is the length of "GroupView_".
            places.push_back({{-place.y, place.x}, tile->GetNode().Name().substr(10)});
        }
        std::sort(places.begin(), places.end());
        std::vector<std::string> names;
        for (const auto& [place, name] : places) names.push_back(name);
        return names;
    }

private:
    std::vector<std::string> NamesBelow(const std::string& name) {
        std::vector<std::string> names;
        for (const Node* child : World::Current().FindNode(name)->Children()) names.push_back(child->Name());
        return names;
    }
    TemporaryFolder _folder;
    std::unique_ptr<GameApp> _game;
};

TEST_F(MainMenuTests, EachCountrySeesItsGroups) {
    Start();
    EXPECT_THAT(Groups(), ElementsAre("art_battle", "dadi_zaze", "Animals", "Cats", "Flowers", "Neon", "PixelArt",
                                      "Space", "Symbols", "Easter", "Sea"));
}

// Compared with the list for en_US, Symbols is gone and Easter has moved behind Sea, which leaves
// ten groups of eleven.
TEST_F(MainMenuTests, InEgyptSymbolsAreMissingAndEasterComesLast) {
    Start("ar_EG");
    EXPECT_THAT(Groups(), ElementsAre("art_battle", "dadi_zaze", "Animals", "Cats", "Flowers", "Neon", "PixelArt",
                                      "Space", "Sea", "Easter"));
}

TEST_F(MainMenuTests, DrawingsComeInOneAFrameUntilThePlayerLeaves) {
    GameApp& game = Start();
    Tap(Tile("PixelArt"));
    ASSERT_TRUE(game.loop.StepUntil([] { return World::Current().FindNode("GroupItemContainer"); }));
    const int first = Count("GroupItemContainer");
    // A single step must add exactly one drawing, neither none nor the whole rest.
    game.loop.Step();
    EXPECT_EQ(Count("GroupItemContainer"), first + 1);
    while (Count("GroupItemContainer") < 5) game.loop.Step();

    const Ref<Node> screen = World::Current().FindNode("GroupItemContainer");
    // Stands for a second finger that taps an item in the same frame as Back. The click arrives
    // after the state has changed and must not lead out of the menu again.
    const PreviewItemConfig underAnotherFinger;
    World::Current().Find<GroupContentMediator>()->BackClicked.Raise();
    World::Current().Find<GroupContentMediator>()->ItemClicked.Raise(&underAnotherFinger);
    EXPECT_TRUE(IsIn<MainMenuState>());
    // The old screen may live on for a few frames. As long as it does, it must stay at five
    // drawings, which shows that leaving stopped the filling; the Ref turns empty when the node is
    // destroyed, and that ends the loop.
    for (int i = 0; i < 10 && screen; ++i) {
        EXPECT_EQ(screen->Children().size(), 5u);
        game.loop.Step();
    }
    EXPECT_FALSE(screen);
}

TEST_F(MainMenuTests, TheListStandsWhereThePlayerLeftIt) {
    GameApp& game = Start();
    // A value well away from the starting 1, so that a list which merely opened at the top again
    // would fail the check at the end.
    World::Current().Find<MainMenuMediator>()->SetScrollPosition(0.25f);
    game.loop.StepFor(0.5);
    Tap(Tile("Easter"));
    game.loop.StepFor(1);
    EXPECT_TRUE(IsIn<GroupPreviewState>());
    World::Current().Find<GroupContentMediator>()->BackClicked.Raise();
    game.loop.StepFor(1);
    EXPECT_NEAR(World::Current().Find<MainMenuMediator>()->GetScrollPosition(), 0.25f, 0.01f);
}

TEST_F(MainMenuTests, WhatIsNotReadyYetSaysSoOnce) {
    GameApp& game = Start();
    game.loop.StepFor(2);  // the banners are there a moment later
    // Three taps make two banners: the second tap on Sea adds none, and the one for art_battle
    // waits until the first has gone. That is why one banner is seen after one second, one after
    // five and none after ten.
    for (const char* tile : {"Sea", "Sea", "art_battle"}) Tap(Tile(tile));
    game.loop.StepFor(1);
    EXPECT_TRUE(IsIn<MainMenuState>());
    const auto banners = [] { return World::Current().FindAll<NotificationView>(false).size(); };
    EXPECT_EQ(banners(), 1u);
    game.loop.StepFor(4);
    EXPECT_EQ(banners(), 1u) << "the other one";
    game.loop.StepFor(5);
    EXPECT_EQ(banners(), 0u);
}

// The real catalogue, but Space comes from the app store.
class SpaceInThePack : public DrawingDataService {
public:
    using DrawingDataService::DrawingDataService;
    // Goes through the override below, so the menu's list and a lookup by id both show Space as a
    // pack group.
    std::vector<const PreviewGroupConfig*> GetAllGroups() const override { return {GetGroupById("Space")}; }
    const PreviewGroupConfig* GetGroupById(const std::string& id) const override {
        // The catalogue's entry is const, so a copy is changed instead. There is one copy,
        // refilled on each call, and its address stays the same. The base must find the group,
        // since its result is dereferenced unchecked.
        _space = *DrawingDataService::GetGroupById(id);
        _space.deliveryMode = DrawingDeliveryMode::PadOnDemand;
        _space.assetPackName = "space";
        return &_space;
    }

private:
    mutable PreviewGroupConfig _space;
};

TEST_F(MainMenuTests, GroupsFromTheStoreAreFetchedForTheirFirstDrawing) {
    auto store = std::make_unique<ScriptedAssetPacks>();
    // Taken before the store is moved into the container. The object itself stays where it is, so
    // the test can go on changing its script and reading its counters.
    ScriptedAssetPacks& packs = *store;
    packs.scripts["space"] = {AssetPackStatus::NotInstalled, AssetPackStatus::Downloading};
    GameApp& game = Start("en_US", [&](Container& services) {
        services.Single<IDrawingDataService, SpaceInThePack>();
        // Moves the store out, so this factory can deliver it only once.
        services.Single<IAssetPackStore>([&](Container&) { return std::move(store); });
    });
    const auto hasCloud = [this] { return Tile("Space").FindBelow("CloudIcon")->IsActive(); };
    EXPECT_TRUE(hasCloud());

    Tap(Tile("Space"));
    game.loop.StepFor(1);
    Tap(*World::Current().FindNode("PreviewItem_Ufo"));
    game.loop.StepFor(3);
    // The script has got no further than Downloading, so the drawing can't open yet. Only the
    // Completed set below lets the game go on to DrawLoopState.
    EXPECT_TRUE(IsIn<DrawBootstrapState>()) << "it waits for the pack";
    EXPECT_EQ(packs.downloads, 1);
    packs.scripts["space"] = {AssetPackStatus::Completed};
    EXPECT_TRUE(game.loop.StepUntil([this] { return IsIn<DrawLoopState>(); }));

    game.services.Get<StateMachine>().Enter<MainMenuState>();
    game.loop.StepFor(1);
    // The cloud marks a pack that still has to be fetched, so it is gone when the menu is entered
    // again.
    EXPECT_FALSE(hasCloud());
    EXPECT_EQ(packs.cancels, 0);
}

struct OrbAvatar : AbsentAvatarService {
    // Static because the container creates the OrbAvatar and the test never holds it; this is how
    // the test learns which sprite was handed out.
    static inline std::shared_ptr<Sprite> orb;
    std::vector<AvatarLayerSprite> GetCurrentLayerSprites() override {
        return {{"Body", orb = Sprite::Load("UI/Art/Orb"), kWhite}};
    }
};

TEST_F(MainMenuTests, ShowsThePlayersAvatar) {
    Start("en_US", [](Container& services) { services.Single<IAvatarService, OrbAvatar>(); });
    const Node& avatar = World::Current().Find<AvatarLayeredPreviewView>()->GetNode();
    // The exchange gives the sprite for the comparison and clears the static pointer in one go, so
    // it isn't held after the test.
    EXPECT_EQ(avatar.FindBelow("Body")->Get<Image>()->GetSprite(), std::exchange(OrbAvatar::orb, nullptr));
}

TEST_F(MainMenuTests, ShowsWhatThePlayerHasAchieved) {
    GameApp& game = Start();
    const auto text = [](const char* name) { return World::Current().FindNode(name)->Get<Label>()->GetText(); };
    EXPECT_EQ(text("ExperienceText"), "XP: 0");
    // Without a streak the label is empty and doesn't show a 0.
    EXPECT_EQ(text("StreakDayCount"), "");
    auto& progress = game.services.Get<IProgressService>();
    // The labels are read without a loop step in between, so they must follow the service's
    // changes at once. The total is exactly 1234, so the completed drawing by itself brings no
    // experience, only the first day of the streak.
    progress.IncrementCompletedDrawings();
    progress.AddExperience(1234);
    EXPECT_EQ(text("ExperienceText"), "XP: 1234");
    EXPECT_EQ(text("StreakDayCount"), "1");
}

}  // namespace
}  // namespace quenrel
