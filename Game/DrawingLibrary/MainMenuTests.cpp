// The way from the menu into a group and back, in the real game.
#include "Engine/Base/Enums.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/IProgressService.h"
#include "Game/DrawingLibrary/AssetPackLocalStatusCache.h"
#include "Game/DrawingLibrary/GroupContentMediator.h"
#include "Game/DrawingLibrary/GroupPreviewState.h"
#include "Game/DrawingLibrary/IDrawingDataService.h"
#include "Game/DrawingLibrary/MainMenuMediator.h"
#include "Game/DrawingLibrary/MainMenuState.h"
#include "Game/DrawingLibrary/PreviewGroupView.h"
#include "Game/GameApp.h"
#include "Game/Infrastructure/NotificationView.h"
#include "Game/Infrastructure/StateMachine.h"

#include <gmock/gmock.h>

namespace quenrel {
namespace {

using testing::ElementsAre;

class MainMenuTests : public testing::Test {
protected:
    // A player somewhere in the world who has just come to the menu.
    GameApp& Start(const std::string& language = "en_US") {
        setenv("LANG", (language + ".UTF-8").c_str(), 1);
        Files::UseFolders(_folder / "data", _folder / "cache");
        _game = std::make_unique<GameApp>(nullptr);
        _game->loop.StepFor(1);
        return *_game;
    }
    Node& Tile(const std::string& group) { return *World::Current().FindNode("GroupView_" + group); }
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
    game.loop.Step();
    EXPECT_EQ(Count("GroupItemContainer"), first + 1);
    while (Count("GroupItemContainer") < 5) game.loop.Step();

    const Ref<Node> screen = World::Current().FindNode("GroupItemContainer");
    World::Current().Find<GroupContentMediator>()->BackClicked.Raise();
    EXPECT_TRUE(IsIn<MainMenuState>());
    for (int i = 0; i < 10 && screen; ++i) {
        EXPECT_EQ(screen->Children().size(), 5u);
        game.loop.Step();
    }
    EXPECT_FALSE(screen);
}

TEST_F(MainMenuTests, TheListStandsWhereThePlayerLeftIt) {
    GameApp& game = Start();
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

TEST_F(MainMenuTests, ShowsWhatThePlayerHasAchieved) {
    GameApp& game = Start();
    const auto text = [](const char* name) { return World::Current().FindNode(name)->Get<Label>()->GetText(); };
    EXPECT_EQ(text("ExperienceText"), "XP: 0");
    EXPECT_EQ(text("StreakDayCount"), "");
    auto& progress = game.services.Get<IProgressService>();
    progress.IncrementCompletedDrawings();
    progress.AddExperience(1234);
    EXPECT_EQ(text("ExperienceText"), "XP: 1234");
    EXPECT_EQ(text("StreakDayCount"), "1");
}

}  // namespace
}  // namespace quenrel
