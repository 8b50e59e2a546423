#include "Engine/Data/Json.h"
#include "Game/DadiZaze/Rules/DadiZazeLevelConfig.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"
#include "Game/Testing/RunningTool.h"

namespace quenrel {
namespace {

using namespace testing;

using BattleTester = RunningTool;

std::string Battle(std::vector<SpellStroke> figures) {
    return "{\"levelId\":\"Archer\",\"track\":" + ToJson(SpellBattleTrack{.Figures = std::move(figures)}) + "}";
}

SpellStroke Figure(float pauseMs, float seconds) {
    return {.lines = {{.PauseBeforeMs = pauseMs, .Points = {{-1, 0, 0}, {1, 0, 0}}, .DurationSec = seconds}}};
}

TEST_F(BattleTester, ARecordedBattleReplays) {
    Play({"battles", "Server/Recordings/dadi_zaze_battles/Archer"},
         R"(expect StatusText contains "1-dreamy.json"
            expect StatusText contains "Level: Archer"
            wait LinePrefab
            sleep 1
            shot battle-tester.png
            tap ReplayButton
            expect LinePrefab hidden
            wait LinePrefab
            tap ClearButton
            expect LinePrefab hidden
            tap ReplayButton
            expect StatusText contains "The list is cleared.")");
}

TEST_F(BattleTester, ReadyWaitsUntilAllWasShownThatAPlayerWillSee) {
    Write("in/1-flash.json", Battle({Figure(0, 0.1f)}));
    Write("in/2-late.json", Battle({Figure(0, 1), Figure(59'000, 1)}));
    Write("in/3-endless.json", Battle({Figure(0, 50), Figure(0, 50)}));
    Write("in/4-none.json", R"({"levelId":"Archer"})");
    Play({"battles", folder / "in", "--ready", folder / "ready"},
         R"(sleep 58
            expect NextButton disabled
            expect NextButton enabled within 5
            tap NextButton
            sleep 4
            expect NextButton disabled
            expect NextButton enabled within 3
            tap NextButton
            sleep 148
            expect NextButton disabled
            expect NextButton enabled within 5
            tap NextButton
            expect StatusText contains "It holds no battle."
            sleep 70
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
    for (const char* line :
         {"track is empty", "Не удалось десериализовать", "Файлы закончились.", "Список файлов пуст!"})
        EXPECT_GT(log.Count(line), 0) << line;
}

TEST_F(BattleTester, AnInventedLevelPushesNoFactsAway) {
    const std::string battle = Battle({Figure(0, 1)}), name = "Archer";
    Play({"battles", Write("a.json", std::string(battle).replace(battle.find(name), name.size(), 1000, 'W'))},
         R"(expect StatusText contains "Level: \nResult")");
}

TEST_F(BattleTester, WhatNoGameCanLoadIsNeverReady) {
    std::string battle = Battle({});
    battle.insert(1, "\"timestampUtc\":\"" + std::string((1 << 20) - battle.size() - 18, '0') + "\",");
    Write("in/a.json", battle);
    Play({"battles", folder / "in", "--ready", folder / "ready"},
         R"(sleep 1
            tap NextButton
            expect StatusText contains "of this size")");
    EXPECT_EQ(Files::Read(folder / "in/a.json"), battle);
    EXPECT_FALSE(Files::Exists(folder / "ready/a.json"));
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
