#include "Engine/Data/Json.h"
#include "Engine/Testing/TestWorld.h"
#include "Game/DadiZaze/Rules/DadiZazeLevelConfig.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"
#include "Game/Testing/RunningTool.h"
#include "Game/Tools/Battles/SpellBattleDisplayForTest.h"

namespace quenrel {
namespace {

using namespace testing;

class BattleDisplay : public TestWorld {
protected:
    void Pass(int hundredths) {
        for (int i = 0; i < hundredths; ++i) Frame(0.01f);
    }
    LineRenderer* Line() const { return display.GetNode().GetBelow<LineRenderer>(); }

    SpellBattleDisplayForTest& display = Node::Create("Display").Add<SpellBattleDisplayForTest>();
};

TEST_F(BattleDisplay, KeepsTheRecordedTimesAtItsSpeedHoweverManyPointsThereAre) {
    const SpellStrokeLine stroke{.PauseBeforeMs = 400, .Points = std::vector<Vec3>(201), .DurationSec = 1};
    const auto track = std::make_shared<SpellBattleTrack>(
        SpellBattleTrack{.Figures = {{.IsValid = true, .lines = {stroke}}, {.IsValid = false, .lines = {stroke}}}});
    display.SetSpeed(2);
    display.StartDisplay(track);
    Pass(19);
    EXPECT_FALSE(Line());
    Pass(26);
    ASSERT_TRUE(Line());
    EXPECT_NEAR(Line()->PositionCount(), 100, 5);
    EXPECT_EQ(Line()->StartColor(), kWhite);
    Pass(26);
    EXPECT_EQ(Line()->PositionCount(), 201);
    Pass(55);
    EXPECT_FALSE(Line());
    Pass(25);
    ASSERT_TRUE(Line());
    EXPECT_EQ(Line()->StartColor(), (Color{1, 0.3f, 0.3f, 1}));

    display.SetSpeed(0);
    display.StartDisplay(track);
    Pass(395);
    EXPECT_FALSE(Line());
    Pass(10);
    EXPECT_TRUE(Line());
    display.StopDisplay();
    Pass(10);
    EXPECT_FALSE(Line());
}

using BattleTester = RunningTool;

std::string Battle(std::vector<SpellStroke> figures) {
    return "{\"levelId\":\"Archer\",\"track\":" + ToJson(SpellBattleTrack{.Figures = std::move(figures)}) + "}";
}

SpellStroke Figure(float pauseMs, float seconds) {
    return {.lines = {{.PauseBeforeMs = pauseMs, .Points = {{-1, 0, 0}, {1, 0, 0}}, .DurationSec = seconds}}};
}

TEST_F(BattleTester, ARecordedBattleReplaysAndIsShownAsInABattleBeforeItIsReady) {
    Play({"battles", "Server/Recordings/dadi_zaze_battles/Archer", "--pause", "3"},
         R"(expect StatusText contains "1-dreamy.json"
            expect StatusText contains "Level: Archer"
            wait RestoredLineRenderer
            sleep 3
            shot battle-tester.png
            tap NextButton
            expect RestoredLineRenderer hidden
            wait LinePrefab
            sleep 1
            shot battle-tester-as-players-see-it.png
            tap ReplayButton
            expect LinePrefab hidden
            wait RestoredLineRenderer
            tap ClearButton
            expect RestoredLineRenderer hidden
            tap ReplayButton
            expect StatusText contains "The list is cleared.")");
}

TEST_F(BattleTester, ReadyWaitsUntilAllWasShown) {
    Write("in/1-late.json", Battle({Figure(0, 1), Figure(59'000, 9)}));
    Write("in/2-none.json", R"({"levelId":"Archer"})");
    Play({"battles", folder / "in", "--ready", folder / "ready"},
         R"(sleep 1
            tap NextButton
            sleep 4
            expect NextButton disabled
            expect NextButton enabled within 3
            tap NextButton
            expect StatusText contains "2-none"
            expect NextButton enabled within 2
            tap NextButton
            expect StatusText contains "It holds no battle."
            sleep 9
            expect NextButton disabled)");
}

TEST_F(BattleTester, FilesAreDeletedMovedOrLeftAndNoneIsOverwritten) {
    for (const char* name : {"in/a.json", "in/b.json", "in/d.json"}) Write(name, Battle({}));
    Write("in/c.json", "{");
    Write("ready/b.json", "earlier");
    Play({"battles", folder / "in", "--ready", folder / "ready", "--first", "9", "--size", "640x360"},
         R"(expect StatusText contains "File: d.json"
            tap DeleteButton
            expect StatusText contains "File: a.json"
            tap NextButton
            tap NextButton
            expect StatusText contains "File: b.json"
            tap NextButton
            tap NextButton
            expect StatusText contains "is there already"
            tap SkipButton
            expect StatusText contains "Can't be read"
            tap SkipButton
            tap DeleteButton
            expect StatusText contains "No battles left.")");
    for (const char* name : {"ready/a.json", "in/b.json", "in/c.json"})
        EXPECT_TRUE(Files::Exists(folder / name)) << name;
    for (const char* name : {"in/a.json", "in/d.json"}) EXPECT_FALSE(Files::Exists(folder / name)) << name;
    EXPECT_EQ(Files::Read(folder / "ready/b.json"), "earlier");
    for (const char* line : {"Track empty!", "Не удалось десериализовать", "Файлы закончились.", "Список файлов пуст!"})
        EXPECT_GT(log.Count(line), 0) << line;
}

TEST(BattlePages, NameEveryLevel) {
    std::string names;
    for (const auto& level :
         FromJson<DadiZazeLevelsCatalog>(Files::Read("Resources/Configs/DadiZazeLevelsCatalog.json")).levels)
        names += (names.empty() ? "" : " ") + level.Id();
    for (const char* page : {"docs/moderation.md", "docs/server.md"})
        EXPECT_THAT(Files::Read(page), HasSubstr("for level in " + names + "; do")) << page;
}

}  // namespace
}  // namespace quenrel
