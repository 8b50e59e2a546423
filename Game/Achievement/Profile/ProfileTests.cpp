/*
 * Drives the profile screen inside a running game: Play runs scripted taps and expectations, Pick
 * moves the sliders of the age dialog, and services are read or changed behind the screen. The
 * fixture launches the game and then puts the clock at 15 June 2027, on which the expected ages
 * depend. Further calls of Launch start the game again within a test, to see what it remembers or
 * how it copes with missing views.
 */
#include "Engine/Base/Time.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Achievement/Profile/ProfileState.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/App/UIFactory.h"
#include "Game/Avatar/Editor/AvatarEditorState.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

class ProfileTest : public RunningGame {
protected:
    ProfileTest() {
        Launch();
        WallClock::Pretend(Date{2027, 6, 15}.ToTicks());
    }

    void Open() { Play("tap AchievementsButton\nsleep 1"); }
    // The day goes last, so that it meets the month and year it belongs to.
    static void Pick(float year, float month, float day) {
        Widget<Slider>("YearSlider").SetValue(year);
        Widget<Slider>("MonthSlider").SetValue(month);
        Widget<Slider>("DaySlider").SetValue(day);
    }
    static bool IsInColour(const std::string& sticker) {
        return World::Current().FindNode(sticker)->GetBelow<Image>()->GetColor() == kWhite;
    }
};

TEST_F(ProfileTest, ShowsTheLevelAndWhatIsEarnedWhileItIsOpen) {
    // Level 1 takes 100 of the 249, which leaves 149 of the 150 for level 2, a share of about
    // 0.99.
    Get<IProgressService>().AddExperience(249);
    Open();
    Play(R"(tap CancelButton
        expect LevelText text "2"
        expect XpText text "149/150 XP"
        expect XpRing value 0.99
        expect AchievementsText text "Achievements: 1/18"
        expect StreakText text "Streak - 0 days"
        expect StreakBurns hidden)");
    EXPECT_FALSE(IsInColour("Sticker_DrawingsCompleted_1"));

    // The screen stays open, so the new numbers must reach it without another visit. This one
    // point fills level 2, and level 3 starts at 0 of 225.
    Get<IProgressService>().AddExperience(1);
    Get<IProgressService>().IncrementCompletedDrawings();
    Play(R"(expect LevelText text "3"
        expect XpText text "0/225 XP"
        expect AchievementsText text "Achievements: 2/18"
        expect StreakText text "Streak - 1 day"
        expect StreakBurns visible
        expect StreakRests hidden)");
    EXPECT_TRUE(IsInColour("Sticker_DrawingsCompleted_1"));
    EXPECT_FALSE(IsInColour("Sticker_DrawingsCompleted_5"));
}

TEST_F(ProfileTest, TheDiceGiveAnotherName) {
    Get<IProfileService>().SetDisplayName("<b>Mia");
    Open();
    Play("tap CancelButton\nexpect NameText text <b>Mia\ntap RandomNameButton");
    EXPECT_NE(Get<IProfileService>().Data().DisplayName, "<b>Mia");
    EXPECT_EQ(Widget<Label>("NameText").GetText(), Get<IProfileService>().Data().DisplayName);
}

TEST_F(ProfileTest, TakesOnlyABirthdayThatCanBeTrue) {
    Open();
    Play("expect YearLabel text 2009\ntap OkButton");
    EXPECT_EQ(Get<IProfileService>().Data().BirthYear, 0) << "a date that was only suggested";

    // One day after the pretended today.
    Pick(2027, 6, 16);
    Play("tap OkButton\nexpect ErrorText text \"Birth date is in the future.\"");
    // February 2020 has 29 days, so the 31st is cut to that; moving just the year to 2021 cuts it
    // to 28. From then to 15 June 2027 makes 6 full years.
    Pick(2020, 2, 31);
    Play("expect ErrorText text \"\"\nexpect MonthLabel text 02\nexpect DayLabel text 29");
    Widget<Slider>("YearSlider").SetValue(2021);
    Play("expect DayLabel text 28\ntap OkButton\nexpect AgeInputDialog hidden");
    EXPECT_EQ(Get<IProfileService>().Age(), 6);

    Play("tap AgeButton\nexpect YearLabel text 2021\nexpect DayLabel text 28");
    Pick(2019, 1, 1);
    Play("tap OkButton");
    EXPECT_EQ(Get<IProfileService>().Age(), 8);
}

TEST_F(ProfileTest, AsksForTheBirthdayUntilItGetsAnAnswer) {
    // Left without an answer, the dialog is back after the restart. Cancelling counts as an
    // answer, so the third visit finds none.
    Open();
    Launch();
    Open();
    Play("tap CancelButton");
    Launch();
    Open();
    EXPECT_EQ(World::Current().FindNode("AgeInputDialog"), nullptr);
}

TEST_F(ProfileTest, DoesNotAskWhoHasToldBefore) {
    Get<IProfileService>().SetAgeFromBirthDate(2027, 1, 1);
    Open();
    EXPECT_EQ(World::Current().FindNode("AgeInputDialog"), nullptr);
}

TEST_F(ProfileTest, LeftWhileLoadingItShowsNothing) {
    Play("wait AchievementsButton");
    // The profile is left before its loading can finish; what arrives later must not appear over
    // the menu.
    Get<StateMachine>().Enter<ProfileState>();
    Get<StateMachine>().Enter<MainMenuState>();
    Play("sleep 1\nexpect AgeInputDialog hidden\nexpect ProfileHUD hidden\nwait AchievementsButton");
}

TEST_F(ProfileTest, WithoutItsScreenItLeadsBackToTheMenu) {
    struct Damaged : UIFactory {
        using UIFactory::UIFactory;
        // With both views missing, the editor falls back to the profile and the profile to the
        // menu, where the chain must end.
        ProfileMediator* CreateProfileView() override { return nullptr; }
        AvatarEditorMediator* CreateAvatarEditorView() override { return nullptr; }
    };
    const LogCapture log;
    Launch([](Container& services) { services.Single<IUIFactory, Damaged>(); });
    Play("wait AchievementsButton");
    Get<StateMachine>().Enter<AvatarEditorState>();  // which leads back to the profile
    Play("sleep 1\nwait AchievementsButton");
    EXPECT_TRUE(IsIn<MainMenuState>());
    EXPECT_EQ(log.Count("AvatarEditorMediator was not created"), 1);
}

}  // namespace
}  // namespace quenrel
