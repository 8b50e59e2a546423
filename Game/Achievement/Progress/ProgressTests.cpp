/*
 * Runs the real achievement, progress and streak services on a catalogue made up by each test. A
 * Game stands for one start of the program: building another reads back what the previous one left
 * in storage, and changing the catalogue in between plays an update. The tests cover tiers,
 * damaged data, counters and the counting of days under a pretended clock.
 */
#include "Engine/Data/Json.h"
#include "Game/Achievement/Awards/AchievementCatalogProvider.h"
#include "Game/Achievement/Awards/AchievementService.h"
#include "Game/Achievement/Awards/PrefsAchievementStorage.h"
#include "Game/Achievement/Progress/DailyDrawStreakService.h"
#include "Game/Achievement/Progress/ProgressService.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Testing/NewPlayer.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

// What ships with one version of the game. Without items its catalogue is missing.
class Shipped : public AssetProvider {
public:
    Shipped() : AssetProvider(nullptr) {}
    std::vector<AchievementData> items;

private:
    // Answers any request with the list above, so no file is read and the base can do with a null
    // pointer.
    std::shared_ptr<void> Load(const std::string&, Reader) override {
        return items.empty() ? nullptr : std::make_shared<AchievementCatalog>(AchievementCatalog{items});
    }
};

// The key is made of tag and target, so this gives DrawingsCompleted_10 for a target of 10.
AchievementData Drawings(int target) { return {.tag = AchievementId::DrawingsCompleted, .targetValue = target}; }
AchievementData Days(int target) { return {.tag = AchievementId::DrawStreak, .targetValue = target}; }

class ProgressTest : public NewPlayer {
protected:
    // All that one start of the game holds.
    struct Game {
        // The members are built in the order of their declaration, which matters here: the
        // achievement service gets the addresses of the two before it, and the list of unlocked
        // keys exists by the time of the subscription.
        explicit Game(Shipped& shipped) : definitions(&shipped), achievements(&definitions, &storage) {
            achievements.OnUnlocked.Subscribe(this,
                                              [this](const AchievementData& data) { unlocked.push_back(data.Key()); });
        }
        // One short text per status, in album order: "DrawingsCompleted_1!10" is unlocked at a
        // value of 10, "DrawStreak_2=0" still locked at 0.
        std::vector<std::string> Statuses() const {
            std::vector<std::string> all;
            for (const auto& status : achievements.GetAllStatuses()) {
                all.push_back(status.id + (status.unlocked ? "!" : "=") + std::to_string(status.currentValue));
            }
            return all;
        }
        AchievementCatalogProvider definitions;
        PrefsAchievementStorage storage;
        AchievementService achievements;
        std::vector<std::string> unlocked;
    };
    Shipped catalog;
};

TEST_F(ProgressTest, EveryTierIsEarnedOnceAndForGood) {
    catalog.items = {Drawings(1), Drawings(10), Drawings(50), Days(2)};
    {
        Game game(catalog);
        // A single value can earn several tiers: 10 reaches the targets 1 and 10, but not 50.
        game.achievements.Evaluate(AchievementId::DrawingsCompleted, 10);
        EXPECT_THAT(game.unlocked, ElementsAre("DrawingsCompleted_1", "DrawingsCompleted_10"));
        // A lower value later takes nothing back and earns nothing twice.
        game.achievements.Evaluate(AchievementId::DrawingsCompleted, 5);
        EXPECT_EQ(game.unlocked.size(), 2u);
    }
    // An update takes one away and brings two: the first of them takes its place in the album.
    catalog.items = {Drawings(1), Drawings(5), Drawings(50), Days(2), Days(3)};
    // Nothing is evaluated in this second start, so the values are those from storage, and the new
    // tier of 5 shows 0 although 10 was reached before.
    Game game(catalog);
    EXPECT_THAT(game.Statuses(), ElementsAre("DrawingsCompleted_1!10", "DrawingsCompleted_5=0",
                                             "DrawingsCompleted_50=10", "DrawStreak_2=0", "DrawStreak_3=0"));
}

TEST_F(ProgressTest, RewardsOutliveADamagedCatalogue) {
    catalog.items = {Drawings(1)};
    // The temporary ends with this statement, so what follows can know of the reward from storage
    // alone.
    Game(catalog).achievements.Evaluate(AchievementId::DrawingsCompleted, 1);
    const LogCapture log;
    // No items at all, an entry that is null, and an empty entry beside one with an unknown tag.
    for (const char* json : {"{}", R"({"items":[null]})", R"({"items":[{}, {"tag":99}]})"}) {
        Shipped damaged;
        damaged.items = FromJson<AchievementCatalog>(json).items;
        // The value 2 meets no usable definition. With the intact catalogue the reward must still
        // be there, at its old value of 1.
        Game(damaged).achievements.Evaluate(AchievementId::DrawingsCompleted, 2);
        EXPECT_THAT(Game(catalog).Statuses(), ElementsAre("DrawingsCompleted_1!1")) << json;
    }
}

TEST_F(ProgressTest, BooleanRewardsNeedNoTarget) {
    catalog.items = {{.tag = AchievementId::CategoryNeon, .type = AchievementType::Boolean}};
    Game game(catalog);
    // Adding nothing must not unlock a reward that has no target set.
    game.achievements.Increment(AchievementId::CategoryNeon, 0);
    EXPECT_FALSE(game.achievements.IsUnlocked(AchievementId::CategoryNeon));
    game.achievements.RegisterBool(AchievementId::CategoryNeon);
    // The second call must raise no second event, as the list of one key below shows.
    game.achievements.RegisterBool(AchievementId::CategoryNeon);
    EXPECT_TRUE(game.achievements.IsUnlocked(AchievementId::CategoryNeon));
    EXPECT_THAT(game.unlocked, ElementsAre("CategoryNeon"));
}

TEST_F(ProgressTest, CountersLastAndUnlockWhatCameLater) {
    catalog.items = {Drawings(4)};
    {
        Game game(catalog);
        ProgressService progress(&game.achievements);
        // Three drawings stay one short of the target of 4.
        for (int i = 0; i < 3; ++i) progress.IncrementCompletedDrawings();
        int told = 0;
        progress.OnExperienceChanged.Subscribe(this, [&](int xp) { told = xp; });
        progress.AddExperience(12);
        // Dropped without an event, so the last total told remains 12.
        progress.AddExperience(-5);
        EXPECT_EQ(told, 12);
    }
    Preferences::Open();
    catalog.items = {Drawings(3), Drawings(4)};
    Game game(catalog);
    // The constructor evaluates the stored count of 3, which earns the new tier at once, without
    // another drawing. The game subscribed earlier and therefore hears of it.
    ProgressService progress(&game.achievements);
    EXPECT_EQ(progress.GetExperience(), 12);
    EXPECT_THAT(game.unlocked, ElementsAre("DrawingsCompleted_3"));
}

TEST_F(ProgressTest, TheStreakCountsDaysInARow) {
    catalog.items = {Drawings(1), Days(1), Days(3)};
    const Ticks monday = Date{2025, 3, 31}.ToTicks();
    Game game(catalog);
    ProgressService progress(&game.achievements);
    // Declared after the progress service and so destroyed before it, as its destructor still
    // unsubscribes there.
    DailyDrawStreakService streak(&progress, &game.achievements);
    std::vector<int> told;
    streak.OnStreakUpdated.Subscribe(this, [&](int days) { told.push_back(days); });
    // Days since Monday, hours by the player's clock, one hour ahead of UTC.
    const auto draw = [&](int day, double hour) {
        // The clock is set in UTC with an offset of 60 minutes, hence the hour less one: half past
        // midnight on day 1 becomes 23:30 UTC on day 0.
        WallClock::Pretend(monday + day * kTicksPerDay + static_cast<Ticks>((hour - 1) * 3600) * kTicksPerSecond, 60);
        progress.IncrementCompletedDrawings();
        EXPECT_TRUE(streak.IsStreakActive());
        return streak.CurrentDayCount();
    };
    EXPECT_EQ(draw(0, 23.5), 1);
    // The streak's reward comes first, because the drawing is announced before its own count is
    // evaluated.
    EXPECT_THAT(game.unlocked, ElementsAre("DrawStreak_1", "DrawingsCompleted_1"));
    EXPECT_EQ(draw(1, 0.5), 2);  // an hour later, and in UTC still Monday
    // A second drawing on the same day changes nothing and is missing from the list of told
    // counts.
    EXPECT_EQ(draw(1, 22), 2);
    EXPECT_EQ(draw(2, 8), 3);
    WallClock::Pretend(monday + 5 * kTicksPerDay, 60);
    EXPECT_FALSE(streak.IsStreakActive());
    // A fresh service reads the 3 from the preferences. It lasts for this expression and
    // unsubscribes before the next drawing.
    EXPECT_EQ(DailyDrawStreakService(&progress, &game.achievements).CurrentDayCount(), 3)
        << "shown until the next drawing";
    // Three days after the last drawing, so the count starts again.
    EXPECT_EQ(draw(5, 8), 1);
    // One day back gives a difference of -1, which isn't the 1 that extends a streak.
    EXPECT_EQ(draw(4, 8), 1) << "the clock was set back";
    EXPECT_THAT(told, ElementsAre(1, 2, 3, 1, 1));
    WallClock::Pretend(0);
}

TEST_F(ProgressTest, DamagedRecordsStartAnew) {
    catalog.items = {Drawings(1)};
    // JSON that breaks off makes the streak's loading fail, which leaves a count of 0 and one
    // warning.
    Preferences::SetText("DailyDrawStreakData", "{\"dayCount\":");
    Preferences::SetText("Quenrel_Achievements_v5", "[]");
    const LogCapture log;
    Game game(catalog);
    ProgressService progress(&game.achievements);
    EXPECT_EQ(DailyDrawStreakService(&progress, &game.achievements).CurrentDayCount(), 0);
    EXPECT_THAT(game.Statuses(), ElementsAre("DrawingsCompleted_1=0"));
    // One line for each of the two damaged records.
    EXPECT_EQ(log.Lines().size(), 2u);
}

}  // namespace
}  // namespace quenrel
