// Whole battles in the real game, against the server's library.
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Renderer.h"
#include "Game/DadiZaze/Battle/DadiZazeBattleManager.h"
#include "Game/DadiZaze/Battle/IDadiZazeServices.h"
#include "Game/DadiZaze/Battle/SimpleGhostPlayer.h"
#include "Game/DadiZaze/Hud/DadiZazeHUD.h"
#include "Game/DadiZaze/Rules/IDadiZazeLevelDataService.h"
#include "Game/DadiZaze/Rules/OpponentTrack.h"
#include "Game/DadiZaze/Screens/DadiZazeBootstrapState.h"
#include "Game/DadiZaze/Screens/DadiZazeCompleteState.h"
#include "Game/DadiZaze/Screens/DadiZazeLoopState.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Robot/Tracing/Tracer.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using namespace testing;
using HitPoints = std::pair<int, int>;

SpellStroke Figure(float accuracy, float seconds) {
    return {.IsValid = true,
            .lines = {{.Points = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}}, .DurationSec = seconds}},
            .Accuracy = accuracy};
}

class BattleTest : public RunningGame {
protected:
    BattleTest() { Launch(); }

    // In place of those that ship.
    void OnlyOpponentIs(const std::string& document) {
        server.options.shippedObjects = server.options.data / "nothing";
        std::filesystem::create_directories(Opponent().parent_path());
        Files::WriteAtomically(Opponent(), document);
    }
    void OpponentDraws(std::vector<SpellStroke> figures) {
        OnlyOpponentIs("{\"track\":" + ToJson(SpellBattleTrack{.Figures = std::move(figures)}) + "}");
    }
    Path Opponent() const { return server.options.data / "objects/dadi_zaze_battles" / level / "opponent.json"; }

    template <class State>
    bool Reaches(double seconds) {
        return game->loop.StepUntil([this] { return IsIn<State>(); }, seconds);
    }
    void PickLevel() { Play("tap GroupView_dadi_zaze\ntap BattleLevel_" + level); }
    void Begin() {
        PickLevel();
        ASSERT_TRUE(Reaches<DadiZazeLoopState>(10));
        Battle().HpChanged.Subscribe(this, [this](int my, int enemy) { hitPoints.emplace_back(my, enemy); });
    }
    void Cast(const Hand& hand = {}) {
        Robot robot(game->loop);
        CastFigure(robot, hand);
    }
    void Fight(const Hand& hand = {}) {
        Robot robot(game->loop);
        FightBattle(robot, hand);
    }
    void ExpectResultAndMenu(const std::string& word) {
        Play("wait ResultText\nexpect ResultText text \"" + word + "\"");
        EXPECT_FALSE(World::Current().FindNode("Thought")->IsActive());
        Play("tap QuitButton\nwait GroupView_dadi_zaze");
        EXPECT_THAT(Errors(), IsEmpty());
    }
    static DadiZazeBattleManager& Battle() { return *World::Current().Find<DadiZazeBattleManager>(); }
    std::vector<std::string> Errors() const {
        std::vector<std::string> errors;
        for (const LogCapture::Line& line : log.Lines()) {
            if (line.level >= LogLevel::Error) errors.push_back(line.text);
        }
        return errors;
    }
    template <class T>
    T Await(Task<T> task) {
        game->loop.StepUntil([&] { return task.IsDone(); });
        return task.Result();
    }

    LogCapture log;
    std::string level = "MageFigures";
    std::vector<HitPoints> hitPoints;
};

TEST_F(BattleTest, AQuickHandBeatsWhoeverShips) {
    Begin();
    Fight({.speed = 1500});
    EXPECT_EQ(Battle().Result().EnemyHp, 0);
    ExpectResultAndMenu("Victory!");
}

TEST_F(BattleTest, AnOpponentGoesOnAfterItsLastFigureUntilThePlayerFalls) {
    level = "MageSymbols";
    OpponentDraws({Figure(0.8f, 1), {.lines = Figure(0, 0.5f).lines}, Figure(1, 0.5f), Figure(1, 0.5f)});
    Begin();
    ASSERT_TRUE(Reaches<DadiZazeCompleteState>(50));
    hitPoints.resize(3);
    EXPECT_THAT(hitPoints, ElementsAre(Pair(975, 1000), Pair(915, 1000), Pair(845, 1000)));
    EXPECT_EQ(Battle().Result(), (DadiZazeStats{false, 0, 1000, 0}));
    ExpectResultAndMenu("Defeat!");
}

TEST_F(BattleTest, WhenTimeRunsOutWhoIsAheadWins) {
    level = "Archer";
    OpponentDraws({Figure(0, 40)});
    Begin();
    const double start = Time::Now();
    Cast();
    ASSERT_TRUE(Reaches<DadiZazeCompleteState>(61));
    EXPECT_NEAR(Time::Now() - start, 60, 0.5);
    EXPECT_EQ(Battle().Result(), (DadiZazeStats{true, 985, 0, 1}));
    ExpectResultAndMenu("Victory!");
}

TEST_F(BattleTest, ATieOnTimeIsLostAndALastMomentFigureDoesNotCount) {
    OpponentDraws({});
    Begin();
    Cast();
    Battle().Tick(60);
    game->loop.StepFor(3);
    EXPECT_EQ(Battle().Result(), (DadiZazeStats{false, 0, 1000, 1}));
    EXPECT_THAT(hitPoints, ElementsAre(Pair(0, 1000)));
    EXPECT_EQ(log.Count("GhostPlayer: track is empty"), 1);
}

TEST_F(BattleTest, PerfectFiguresMakeAStreakAndAMissEndsIt) {
    OpponentDraws({});
    Begin();
    for (int i = 0; i < 3; ++i) Cast();
    Play("stroke 100,500 300,600\nsleep 0.25");
    const Ref<Renderer> miss = World::Current().FindNode("DadiZazeStroke")->Get<Renderer>();
    EXPECT_EQ(miss->Properties().GetColor("_BaseColor"), (Color{1, 0, 0, 1}));
    Cast();
    game->loop.StepFor(2);

    EXPECT_FALSE(World::Current().FindNode("DadiZazeStroke"));
    EXPECT_THAT(hitPoints, ElementsAre(Pair(1000, 940), Pair(1000, 870), Pair(1000, 790), Pair(1000, 730)));
    std::vector<std::pair<int, bool>> recorded;
    for (const SpellStroke& figure : Battle().Track().Figures) recorded.emplace_back(figure.FigureId, figure.IsValid);
    EXPECT_THAT(recorded, ElementsAre(Pair(1, true), Pair(2, true), Pair(3, true), Pair(4, false), Pair(4, true)));
}

TEST_F(BattleTest, ABattleIsUploadedAndOnceApprovedIsAmongTheOpponents) {
    OpponentDraws({});
    Begin();
    Cast();
    Battle().Tick(60);
    ASSERT_TRUE(Reaches<DadiZazeCompleteState>(2));
    server.ApproveUploads();

    std::map<std::string, std::string> picked;
    for (int i = 0; i < 60 && picked.size() < 2; ++i) {
        const BattleJson battle = Await(Get<IDadiZazeFirebaseService>().LoadRandomBattleAsync(level)).value();
        picked[battle.Path] = battle.Json;
    }
    ASSERT_EQ(picked.size(), 2u);
    const auto& [path, json] = *picked.begin();
    EXPECT_THAT(path, MatchesRegex("dadi_zaze_battles%2FMageFigures%2Fbattle_[0-9a-f]{32}\\.json"));
    EXPECT_THAT(json,
                ContainsRegex(R"(^\{"levelId":"MageFigures","isWin":false,"myHp":0,"enemyHp":1000,"linesDrawn":1,)"
                              R"("timestampUtc":"[-0-9]{10}T[:0-9]{8}\.[0-9]{4}Z","track":\{"Version":1,)"));
    EXPECT_THAT(json, Not(ContainsRegex("\\.[0-9]{5}")));
    EXPECT_EQ(ReadOpponentTrack(json)->Figures.at(0).Accuracy, 1);
}

TEST_F(BattleTest, FiguresThatTakeNoTimeDoNotHangTheGame) {
    OpponentDraws({{.IsValid = true}, Figure(0, 0)});
    Begin();
    EXPECT_TRUE(Reaches<DadiZazeCompleteState>(8));
    EXPECT_THAT(Errors(), IsEmpty());

    // Nor those that have not come through the download's check.
    const auto track = std::make_shared<SpellBattleTrack>(SpellBattleTrack{.Figures = {SpellStroke{}}});
    World::Current().Find<SimpleGhostPlayer>()->Play(track, nullptr, nullptr, {});
    game->loop.StepFor(0.1);
}

TEST_F(BattleTest, AMinimisedBattleWaitsForThePlayer) {
    OpponentDraws({Figure(1, 1)});
    Begin();
    Play("pause\nsleep 62\nresume");
    EXPECT_FALSE(Battle().IsFinished());
    EXPECT_THAT(hitPoints, IsEmpty());
    game->loop.StepFor(1.5);
    EXPECT_THAT(hitPoints, ElementsAre(Pair(940, 1000)));
}

TEST_F(BattleTest, QuitWorksAtEveryMomentOfAnExchange) {
    OpponentDraws({Figure(0, 0.4f)});
    for (const double seconds : {0.0, 0.15, 0.29, 0.45, 0.59, 0.8, 1.04, 1.3}) {
        Begin();
        Cast({.speed = 2500});
        game->loop.StepFor(seconds);
        World::Current().Find<DadiZazeHUD>()->QuitButtonClick.Raise();
        game->loop.StepFor(2);
        EXPECT_TRUE(IsIn<MainMenuState>());
    }
    EXPECT_THAT(Errors(), IsEmpty());
    EXPECT_THAT(Network().asked, Not(Contains(HasSubstr("player_battles"))));
}

TEST_F(BattleTest, WithoutAnOpponentThePlayerIsToldAndBackInTheMenu) {
    const auto expectFailure = [this] {
        PickLevel();
        Play("expect StatusText text \"Failed to load!\" within 12");
        EXPECT_TRUE(Reaches<MainMenuState>(2.5));
    };
    for (const char* document : {"<html>", "{}", R"({"track":{"Figures":3}})"}) {
        OnlyOpponentIs(document);
        expectFailure();
    }
    std::filesystem::remove(Opponent());
    expectFailure();
}

TEST_F(BattleTest, WithoutAServerAnOpponentThatShipsComesAndNobodyWaitsTwice) {
    OpponentDraws({});
    for (const NetworkState state : {NetworkState::Off, NetworkState::Silent}) {
        Network().state = state;
        PickLevel();
        ASSERT_TRUE(Reaches<DadiZazeLoopState>(20));
        EXPECT_FALSE(Battle().IsFinished());
        Battle().Tick(60);
        EXPECT_TRUE(Reaches<DadiZazeCompleteState>(1));
        Play("tap QuitButton\nwait GroupView_dadi_zaze");
    }
    Network().state = NetworkState::On;
    Begin();
    EXPECT_THAT(Network().asked, Contains(HasSubstr("opponent.json"))) << "the next battle asks again";
    EXPECT_THAT(Errors(), Not(Contains(HasSubstr("nobody waited"))));
}

TEST_F(BattleTest, ABattleThatBeganWithoutAServerIsUploadedOnceItIsBack) {
    OpponentDraws({});
    Network().state = NetworkState::Off;
    PickLevel();
    ASSERT_TRUE(Reaches<DadiZazeLoopState>(20));
    Network().state = NetworkState::On;
    Battle().Tick(60);
    EXPECT_TRUE(Reaches<DadiZazeCompleteState>(1));
    game->loop.StepFor(1);
    EXPECT_TRUE(Files::Exists(server.options.data / "objects/player_battles" / level));
}

TEST_F(BattleTest, ASilentServerDelaysTheResultOnlyShortly) {
    Begin();
    Network().state = NetworkState::Silent;
    Battle().Tick(60);
    EXPECT_TRUE(Reaches<DadiZazeCompleteState>(6));
}

TEST_F(BattleTest, WhoQuitsDuringTheUploadStaysInTheMenu) {
    Begin();
    Network().state = NetworkState::Silent;
    Battle().Tick(60);
    Play("tap QuitButton");
    Network().state = NetworkState::On;
    EXPECT_FALSE(Reaches<DadiZazeCompleteState>(7));
}

TEST_F(BattleTest, ABattleRightAfterTheStartWaitsForTheStore) {
    ASSERT_TRUE(Reaches<MainMenuState>(1));
    ASSERT_FALSE(Get<IDadiZazeFirebaseService>().IsReady());
    Get<IDadiZazeLevelDataService>().Load();
    Get<StateMachine>().Enter<DadiZazeBootstrapState>(Get<IDadiZazeLevelDataService>().GetLevel(level));
    EXPECT_TRUE(Reaches<DadiZazeLoopState>(8));
}

TEST_F(BattleTest, ALevelWithoutFiguresOrCharactersLeadsBackToTheMenu) {
    Play("sleep 3");
    DadiZazeLevelConfig noFigures = *Get<IDadiZazeLevelDataService>().GetLevel(level), noEnemy = noFigures;
    noFigures.templatePaths = {"", "DadiZaze/Templates/Missing", "DadiZaze/Prefabs/LineInput"};
    noEnemy.enemyPrefabPath = "DadiZaze/Prefabs/Missing";
    for (const DadiZazeLevelConfig* broken : {&noFigures, &noEnemy}) {
        Get<StateMachine>().Enter<DadiZazeBootstrapState>(broken);
        EXPECT_TRUE(Reaches<MainMenuState>(5));
        Play("wait GroupView_dadi_zaze");
    }
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("has no figures"), HasSubstr("Prefabs/Missing")));
}

constexpr int kSteps = 200;  // along a figure

bool IsCornerOrCrossing(const Spline& figure, int step) {
    const auto share = [](int i) { return static_cast<float>(i) / kSteps; };
    if (Dot(figure.TangentAt(share(step - 1)), figure.TangentAt(share(step + 1))) < 0.7f) return true;
    for (int i = 0; i <= kSteps; ++i) {
        const float apart = Distance(figure.At(share(i)), figure.At(share(step)));
        if (std::abs(i - step) > kSteps / 10 && apart < figure.Length() / kSteps) return true;
    }
    return false;
}

TEST_F(BattleTest, EveryStrokeCountsOfWhoLiftsThePenAtCornersAndCrossings) {
    Play("sleep 3");
    const DotCoverageEvaluator evaluator(0.25f);
    for (const DadiZazeLevelConfig& level : Get<IDadiZazeLevelDataService>().GetAllLevels()) {
        for (const std::string& path : level.templatePaths) {
            const auto* figure = Template::Load(path)->Instantiate<SplineContainer>();
            const Spline& way = figure->splines.front();
            std::vector<Vec3> stroke;
            for (int step = 0; step <= kSteps; ++step) {
                stroke.push_back(figure->GetNode().WorldPoint(way.At(static_cast<float>(step) / kSteps)));
                const bool isLong = stroke.size() > 10 && step < kSteps - 10;
                if (step < kSteps && !(isLong && IsCornerOrCrossing(way, step))) continue;
                const auto careless = std::span(stroke).subspan(5, stroke.size() - 10);  // late on, and early off
                EXPECT_GE(evaluator.EvaluateAccuracy(careless, figure, DadiZazeFigureController::EvalSteps),
                          DadiZazeBalance().coverageThreshold)
                    << path << ", the stroke to " << step << " of " << kSteps;
                stroke.clear();
            }
        }
    }
}

// What the opponent has taken from the player after so many seconds, if its figures come round and round.
int DamageAfter(float seconds, const SpellBattleTrack& track) {
    DadiZazeDamageService damage({});
    int dealt = 0;
    for (size_t i = 0;; ++i) {
        const SpellStroke& figure = track.Figures.at(i % track.Figures.size());
        seconds -= figure.lines[0].PauseBeforeMs / 1000 + figure.lines[0].DurationSec;
        if (seconds < 0) return dealt;
        if (figure.IsValid) dealt += damage.ApplyEnemyHit(figure.Accuracy).Damage;
    }
}

TEST_F(BattleTest, EveryLevelShipsWithSixFiguresAndOpponentsFromGentleToFierce) {
    Play("sleep 3");
    const std::vector<DadiZazeLevelConfig>& levels = Get<IDadiZazeLevelDataService>().GetAllLevels();
    EXPECT_EQ(levels.size(), 3u);
    for (const DadiZazeLevelConfig& config : levels) {
        SCOPED_TRACE(config.Id());
        EXPECT_EQ(config.templatePaths.size(), 6u);
        for (const std::string& path : config.templatePaths) EXPECT_TRUE(Template::Load(path)) << path;
        std::vector<int> damages;
        const Path folder = server.options.shippedObjects / "dadi_zaze_battles" / config.Id();
        for (const Path& file : std::filesystem::directory_iterator(folder)) {
            damages.push_back(DamageAfter(45, *ReadOpponentTrack(Files::Read(file))));
        }
        EXPECT_THAT(damages, AllOf(Contains(AllOf(Gt(60), Le(200))), Contains(Ge(1000))));
        const auto gentle = std::ranges::count_if(damages, [](int damage) { return damage <= 60; });
        EXPECT_GE(gentle * 2, std::ssize(damages));  // so that small children win too
    }
}

}  // namespace
}  // namespace quenrel
