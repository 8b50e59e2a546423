#include <gmock/gmock.h>

#include "Engine/Data/Files.h"
#include "Engine/Data/Json.h"
#include "Game/DadiZaze/Rules/DadiZazeDamageService.h"
#include "Game/DadiZaze/Rules/OpponentTrack.h"

namespace quenrel {
namespace {

TEST(BattleDamage, FollowsAccuracyAndEachSidesOwnStreak) {
    DadiZazeDamageService damage({});
    const std::vector<std::pair<float, int>> figures = {
        {-1, 15}, {0.7499f, 15}, {0.75f, 25}, {0.9f, 40}, {0.9995f, 60}, {1, 70}, {2, 80}, {0.9994f, 40}, {1, 60}};
    int enemyStreak = 0;
    for (const auto& [accuracy, expected] : figures) {
        EXPECT_EQ(damage.ApplyHit(accuracy).Damage, expected) << accuracy;
        EXPECT_EQ(damage.ApplyEnemyHit(1).Streak, ++enemyStreak);
    }
    EXPECT_EQ(DadiZazeDamageService({.dmgLow = -5}).ApplyHit(0).Damage, 1);
}

std::string Document(const SpellBattleTrack& track) { return "{\"track\":" + ToJson(track) + "}"; }

TEST(OpponentTrack, KeepsOnlyWhatAHandCanHaveDrawn) {
    const SpellStrokeLine sound{.Points = {{0, 0, 0}, {1, 1, 0}}, .DurationSec = 1};
    const SpellStrokeLine far{.Points = {{0, 0, 0}, {1e30f, 0, 0}}};
    const SpellStrokeLine endless{.Points = std::vector<Vec3>(20'000)};
    SpellBattleTrack track;
    track.Figures = {{.FigureId = 1},
                     {.FigureId = 2, .lines = {{}, far, endless}},
                     {.FigureId = 3, .lines = {far, sound}, .Accuracy = 7},
                     {.FigureId = 4, .lines = std::vector(1000, sound), .Accuracy = -1}};

    const auto read = ReadOpponentTrack(Document(track));
    ASSERT_EQ(read->Figures.size(), 2u);
    EXPECT_EQ(ToJson(read->Figures[0]), ToJson(SpellStroke{.FigureId = 3, .lines = {sound}, .Accuracy = 1}));
    EXPECT_LT(read->Figures[1].lines.size(), 100u);
    EXPECT_EQ(read->Figures[1].Accuracy, 0);
}

TEST(OpponentTrack, DoesNotCoverThePlayersSheet) {
    const SpellStrokeLine scribble{.PauseBeforeMs = -1, .Points = {{-30, 12, -9}}, .DurationSec = -1};
    const SpellBattleTrack track{.Figures = {{.lines = {scribble}}}};

    const SpellStrokeLine read = ReadOpponentTrack(Document(track))->Figures.at(0).lines.at(0);
    EXPECT_LT(read.Points.back().Length(), 7);
    EXPECT_EQ(read.DurationSec, 0);
    EXPECT_EQ(read.PauseBeforeMs, 0);
}

TEST(OpponentTrack, StaysAsItIsWhenAGameHasRecordedIt) {
    int battles = 0;
    for (const char* folder : {"Server/Recordings/dadi_zaze_battles", "Game/App/Keepsakes"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            if (!entry.is_regular_file() || entry.path().string().find("_battles/") == std::string::npos) continue;
            const std::string document = Files::Read(entry.path());
            EXPECT_EQ(ToJson(*ReadOpponentTrack(document)), ToJson(*FromJson<DadiZazeBattleSave>(document).track))
                << entry.path();
            ++battles;
        }
    }
    EXPECT_GT(battles, 18);
}

}  // namespace
}  // namespace quenrel
