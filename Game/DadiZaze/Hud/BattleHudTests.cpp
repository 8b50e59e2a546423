/*
 * Checks the battle's screens as a player would see them: countdown, bars and clock, result word,
 * stats panel and list of levels. A test makes its screen in a running game, mostly through
 * IDadiZazeUIFactory, calls it directly, steps the loop with Wait where time matters, and reads
 * widgets by name. Events are noted in local variables, which are compared after the waits.
 */
#include "Game/DadiZaze/Battle/IDadiZazeServices.h"
#include "Game/DadiZaze/Hud/DadiZazeCompleteHUD.h"
#include "Game/DadiZaze/Hud/DadiZazeHUD.h"
#include "Game/DadiZaze/Hud/DadiZazeLoadingUI.h"
#include "Game/DadiZaze/Hud/DadiZazeModeConfig.h"
#include "Game/DadiZaze/Hud/DadiZazeModeListMediator.h"
#include "Game/DadiZaze/Hud/DadiZazePlayerStatsUI.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Runtime/IRoutineRunner.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using namespace testing;

class BattleHudTest : public RunningGame {
protected:
    BattleHudTest() {
        Launch();
        Play("wait GroupView_dadi_zaze");
    }
    // Mirroring is shared by the whole process and would carry over into the next test.
    ~BattleHudTest() override { Rectangle::SetMirrored(false); }

    IDadiZazeUIFactory& Screens() { return Get<IDadiZazeUIFactory>(); }
    void Wait(double seconds) { game->loop.StepFor(seconds); }
    static const std::string& Text(const std::string& name) { return Widget<Label>(name).GetText(); }
};

TEST_F(BattleHudTest, TheCountdownSaysTwoWordsInLittleMoreThanTwoSeconds) {
    DadiZazeLoadingUI& loading = *Screens().CreateDadiZazeLoading();
    int completed = 0;
    loading.OnCountdownComplete.Subscribe(this, [&] { ++completed; });
    loading.StartLoadingAnimation();
    loading.StartCountdown();
    // A second start must neither begin the words again nor complete twice.
    loading.StartCountdown();
    Wait(1);
    EXPECT_EQ(Text("StatusText"), "Ready?");
    Wait(1.25);
    EXPECT_EQ(Text("StatusText"), "Draw!");
    EXPECT_EQ(completed, 0);
    Wait(0.25);
    EXPECT_EQ(completed, 1);
}

// The error follows the loading animation with no frame between them, yet after 1 s the words
// stand at full size. After 3 s they have shrunk away, and failure is the only event raised.
TEST_F(BattleHudTest, AnErrorThatComesAtOnceCanBeReadAndAllowsNoCountdown) {
    DadiZazeLoadingUI& loading = *Screens().CreateDadiZazeLoading();
    std::string raised;
    loading.OnCountdownComplete.Subscribe(this, [&] { raised += "complete"; });
    loading.OnLoadFailed.Subscribe(this, [&] { raised += "failed"; });
    loading.StartLoadingAnimation();
    loading.ShowLoadingError();
    loading.StartCountdown();
    Wait(1);
    const Node& word = *World::Current().FindNode("StatusContainer");
    EXPECT_EQ(Text("StatusText"), "Failed to load!");
    EXPECT_EQ(word.LocalScale().x, 1);
    Wait(2);
    EXPECT_EQ(word.LocalScale().x, 0);
    EXPECT_EQ(raised, "failed");
}

TEST_F(BattleHudTest, BarsAndClockStayWithinTheirEnds) {
    const Ref<DadiZazeHUD> hud = Screens().CreateDadiZazeHUD();
    // 250 of 1000 fills a quarter; 1200 of 1000 fills the bar and no more, though the text gives
    // the real number.
    hud->UpdateHp(250, 1200, 1000);
    hud->UpdateTimer(47.26f);
    Wait(0.3);
    EXPECT_EQ(Widget<Slider>("MyHpBar").Value(), 0.25f);
    EXPECT_EQ(Widget<Slider>("EnemyHpBar").Value(), 1);
    EXPECT_EQ(Text("EnemyHpText"), "1200");
    EXPECT_EQ(Text("TimerText"), "47.3");
    EXPECT_EQ(Rgba8::From(Widget<Label>("TimerText").GetColor()),
              Rgba8::From(Widget<Graphic>("EnemyHpFill").GetColor()));

    // A maximum of 0 must still give a red bar, and a time just below 0 reads 0.0 without a minus.
    hud->UpdateHp(0, 0, 0);
    hud->UpdateTimer(-0.01f);
    Wait(0.3);
    EXPECT_EQ(Widget<Graphic>("MyHpFill").GetColor(), BattleColors::kRed);
    EXPECT_EQ(Text("TimerText"), "0.0");

    hud->ShowAccuracy(0.957f);
    EXPECT_EQ(Text("AccuracyText"), "96%");
    Wait(0.8);
    EXPECT_GT(Widget<Label>("AccuracyText").GetColor().a, 0.9f) << "a child needs a moment to read it";
    Wait(0.8);
    EXPECT_EQ(World::Current().FindNode("AccuracyText"), nullptr);

    // Once closing, the HUD takes no more updates: the clock keeps 0.0, and within 0.4 s the HUD
    // is gone.
    hud->Close();
    hud->UpdateTimer(5);
    EXPECT_EQ(Text("TimerText"), "0.0");
    Wait(0.4);
    EXPECT_FALSE(hud);
}

TEST_F(BattleHudTest, ThePlayersPlateIsOverThePlayerInEitherReadingDirection) {
    for (const bool mirrored : {false, true}) {
        Rectangle::SetMirrored(mirrored);
        DadiZazeHUD& hud = *Screens().CreateDadiZazeHUD();
        // With both arguments null the player's name still comes out in English.
        hud.Construct(nullptr, nullptr);
        hud.UpdateHp(7, 8, 10);
        Wait(0.6);
        std::vector<std::string> atTheLeft;
        for (const Label* label : hud.GetNode().GetAllBelow<Label>()) {
            // The 10 pixels keep labels that stand in the middle out of the list.
            if (label->GetNode().Position().x < Screen::Size().x / 2 - 10) atTheLeft.push_back(label->GetText());
        }
        EXPECT_THAT(atTheLeft, UnorderedElementsAre("You", "7"));
        hud.GetNode().Destroy();
    }
}

TEST_F(BattleHudTest, EqualHitPointsAreADrawWhoeverIsSaidToHaveWon) {
    // The first case claims a win at 0 to 0 and still expects a draw.
    const std::pair<DadiZazeStats, std::string> cases[] = {
        {{true, 0, 0}, "Draw!"}, {{true, 5, 0}, "Victory!"}, {{false, 0, 5}, "Defeat!"}};
    for (const auto& [stats, word] : cases) {
        const Ref<DadiZazeCompleteHUD> result = Screens().CreateDadiZazeCompleteHUD();
        result->Init({.stats = stats});
        EXPECT_EQ(Text("ResultText"), word);
        result->Close();
        Wait(0.3);
        EXPECT_FALSE(result);
    }
}

TEST_F(BattleHudTest, TheStatsPanelShowsEachNumberInItsLine) {
    auto& panel = *Template::Load("UI/DadiZaze/DadiZazePlayerStatsUI")->Instantiate<DadiZazePlayerStatsUI>();
    panel.SetStats(940, 5, 3);
    EXPECT_EQ(Text("HpText") + ", " + Text("LinesText") + ", " + Text("FiguresText"), "HP: 940, Lines: 5, Figures: 3");
}

TEST_F(BattleHudTest, TheListIsBuiltAnewAndMayGoWhileItIs) {
    using enum DadiZazeLevelConfig::LevelId;
    // The list hands back a pointer into this vector, so the levels have to outlive it.
    const std::vector<DadiZazeLevelConfig> levels = {{.levelId = MageSymbols, .previewPath = "Nowhere"},
                                                     {.levelId = Archer}};
    DadiZazeModeListMediator& list = *Screens().CreateDadiZazeModeListMediator();
    // Before Construct there is no localization, and the title is the config's own.
    EXPECT_EQ(list.GetModeTitle(levels[1]), DadiZazeModeConfig{&levels[1]}.Title());
    list.Construct(nullptr, &Get<IRoutineRunner>(), &Get<ILocalizationService>(), nullptr);
    EXPECT_EQ(list.GetModeTitle(levels[1]), "Archer");

    const DadiZazeLevelConfig* picked = nullptr;
    list.ModeSelected.Subscribe(this, [&](const DadiZazeLevelConfig* level) { picked = level; });
    list.DisplayModes(levels);
    // The second call has to replace the items of the first, so 2 and not 4 are left.
    list.DisplayModes(levels);
    Play("tap BattleLevel_Archer");
    EXPECT_EQ(list.GetNode().FindBelow("ItemContainer")->Children().size(), 2u);
    EXPECT_EQ(picked, &levels[1]);

    // The list is destroyed straight after the call; the wait lets whatever is still pending run
    // without it.
    list.DisplayModes(levels);
    list.GetNode().Destroy();
    Wait(0.1);
}

}  // namespace
}  // namespace quenrel
