// Sharing, reminders and asking for a review.
#include "Engine/Data/Preferences.h"
#include "Engine/Services/ScriptedDesktop.h"
#include "Engine/Testing/FullDisk.h"
#include "Engine/Testing/ScriptedServices.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Services/Outreach/IPushNotificationService.h"
#include "Game/Services/Outreach/IShareService.h"
#include "Game/Services/Outreach/InAppReviewService.h"
#include "Game/SoloDrawing/Flow/DrawCompleteState.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

// Runs the game and collects the title keys of the banners, which are the only answer a player
// gets to a share.
class ShareTests : public RunningGame {
protected:
    void Begin(const Adapt& adapt = {}) {
        Launch(adapt);
        // Subscribing after two seconds keeps banners from the start of the game out of the list.
        game->loop.StepFor(2);
        Get<IAppNotificationService>().OnShowRequested.Subscribe(
            this, [this](const AppNotification& banner) { banners.push_back(banner.TitleKey); });
    }
    // Works only while the scripted sheet is in place; with another sheet the cast throws.
    std::string LastText() { return dynamic_cast<ScriptedShareSheet&>(Get<IShareSheet>()).requests.back().text; }

    LogCapture log;
    std::vector<std::string> banners;
};

TEST_F(ShareTests, APictureIsKeptAndOpenedAndTheBannerTellsTheTruth) {
    const TemporaryFolder home;
    const Path pictures = home / "Pictures/Quenrel", drawing = home / "drawing.png";
    std::vector<Path> opened;
    // The real desktop sheet writes into a temporary folder here, and a callback stands in for
    // opening the file.
    DesktopShareSheet sheet(pictures, [&](const Path& file) { opened.push_back(file); });
    Begin([&](Container& services) { services.Use<IShareSheet>(sheet); });
    const auto share = [&](const Path& file) {
        Get<IShareService>().ShareGeneratedImage(file);
        // Sharing goes on after the call returns. Five seconds let it finish and its banner appear
        // before the next share, whose banner may have the same DedupKey.
        game->loop.StepFor(5);
    };
    Files::WriteAtomically(drawing, "a drawing");
    share(drawing);
    share(drawing);
    {
        // The disk is full only within this block, so the drawing itself has been written before.
        const FullDisk full(4);
        share(drawing);
    }
    share("");

    using namespace LocKeys::Share;
    EXPECT_THAT(banners, ElementsAre(PictureKept, PictureKept, Failed, Failed));
    ASSERT_EQ(opened.size(), 2u);
    EXPECT_EQ(Files::Read(opened[1]), "a drawing");
    // Two shares of one drawing make two files, and the failed one leaves nothing behind.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(pictures), {}), 2);
}

// Parts that are empty leave no trace in the text. The room named "{deepLink}" shows that values
// are put in once and not searched for placeholders again.
TEST_F(ShareTests, AnInvitationHasWhatThereIs) {
    Begin();
    Get<IShareService>().ShareRoomInvite("link", "Den", "", "");
    EXPECT_EQ(LastText(), "Join my Quenrel room! Room: Den link");
    Get<IShareService>().ShareRoomInvite("link", "{deepLink}", "pw", "Ship");
    EXPECT_EQ(LastText(), "Join my Quenrel room (Ship)! Room: {deepLink} Password: pw\nlink");
    // The file does not exist, so it is left out and the text is shared all the same.
    Get<IShareService>().ShareText("", "text", "url", "/no/file");
    EXPECT_EQ(LastText(), "text\nurl");
    // Three shares with the same DedupKey and no frame between them give a single banner.
    EXPECT_THAT(banners, ElementsAre(LocKeys::Share::TextCopied));
}

TEST_F(ShareTests, ArabicLeavesTheGameAsItIsSpoken) {
    // The language has to be set before the game starts.
    Sandbox::Speak("ar_SA");
    Begin();
    Get<IShareService>().ShareRoomInvite("https://a.org/join?invite=1", "Den", "", "");
    EXPECT_THAT(LastText(), testing::StartsWith("انضم"));
    EXPECT_THAT(LastText(), testing::EndsWith("https://a.org/join?invite=1"));
    const std::string title = dynamic_cast<ScriptedNotifications&>(Get<ILocalNotifications>()).scheduled.at(0).title;
    // The reminder also leaves the game, so its title must equal the raw text and not one prepared
    // for our own drawing of Arabic.
    EXPECT_EQ(title, Get<ILocalizationService>().GetRaw(LocKeys::Notifications::TitleCreative, ""));
}

// Starts the game at a chosen local time and reads which reminders it has handed to the desktop.
class ReminderTests : public RunningGame {
protected:
    static Ticks At(int day, int hour, int minute = 0) {
        return Date{2027, 1, day}.ToTicks() + (hour * 60 + minute) * 60 * kTicksPerSecond;
    }
    std::vector<Ticks> AfterAStartAt(Ticks localTime) {
        Launch([this](Container& services) { services.Use<ILocalNotifications>(desktop); });
        // Pretend takes UTC and an offset in minutes. With nine hours, 10:00 local on the 5th is
        // 01:00 UTC, so code that mixed up the two clocks would give other times. The clock is set
        // before the steps because the reminders are scheduled during them.
        WallClock::Pretend(localTime - 9 * 3600 * kTicksPerSecond, 9 * 60);
        game->loop.StepFor(2);
        std::vector<Ticks> times;
        for (const LocalNotification& reminder : desktop.scheduled) times.push_back(reminder.localTime);
        return times;
    }

    // Belongs to the fixture and not to the game, so what was scheduled stays visible across
    // several launches.
    ScriptedNotifications desktop;
};

TEST_F(ReminderTests, TheNextTwoAfternoonsAndNoMore) {
    EXPECT_THAT(AfterAStartAt(At(5, 10)), ElementsAre(At(5, 16), At(6, 16)));
    EXPECT_THAT(AfterAStartAt(At(5, 15, 59)), ElementsAre(At(5, 16), At(6, 16)));
    // At 16:00 sharp the afternoon has already passed, so the first reminder is tomorrow's; a
    // minute earlier it was still today's.
    EXPECT_THAT(AfterAStartAt(At(5, 16)), ElementsAre(At(6, 16), At(7, 16)));
    EXPECT_EQ(desktop.scheduled[1].title, "Still waiting!");
    EXPECT_EQ(desktop.permissionRequests, 0);

    desktop.isPermitted = false;
    // Without permission nothing new is scheduled: these are still the times from the start on the
    // 5th, not the 9th and 10th.
    EXPECT_THAT(AfterAStartAt(At(9, 10)), ElementsAre(At(6, 16), At(7, 16)));
    // The start has already initialized the service, so this second call must not ask for
    // permission again.
    Get<IPushNotificationService>().Initialize();
    EXPECT_EQ(desktop.permissionRequests, 1);
}

// Puts a scripted store page under the real service and requester, so that a test decides when and
// how the store answers.
class ReviewTests : public RunningGame {
protected:
    ReviewTests() {
        Launch([this](Container& services) { services.Use<IStoreReview>(store); });
        // Longer than the grace of 1.5 seconds after a change of focus, within which requests are
        // refused.
        game->loop.StepFor(2);
    }

    // The tenth drawing asks at any accuracy, even 0, so that only quota, cooldown and requester
    // can refuse.
    static constexpr ReviewRequestContext kGoodMoment{ReviewTrigger::SinglePlayerComplete, 10, 0, false, false, false};
    // Returns whether the request was started. The store's answer and a short step follow, so that
    // the flow can end and the next call is not refused as still in flight.
    bool Asks(const ReviewRequestContext& context = kGoodMoment) {
        const bool asked = Get<IInAppReviewService>().TryRequestReview(context);
        store.request.TrySetResult("info");
        game->loop.StepFor(0.05);
        return asked;
    }
    static void Forget() {
        Preferences::Delete(InAppReviewService::ReviewAttemptCountKey);
        // Too large for a tick count and followed by words: an unreadable time must count as no
        // earlier attempt, or the cooldown would block the next case.
        Preferences::SetText(InAppReviewService::LastReviewAttemptUtcTicksKey, "9999999999999999999 and rubbish");
    }

    LogCapture log;
    ScriptedStoreReview store;
};

TEST_F(ReviewTests, OnlyAtGoodMoments) {
    constexpr auto solo = ReviewTrigger::SinglePlayerComplete, match = ReviewTrigger::MultiplayerVictory;
    const struct {
        ReviewTrigger trigger;
        int drawings;
        float accuracy;
        bool isWinner, asks;
    } cases[] = {
        {solo, 2, 0.95f, false, false}, {solo, 2, 0.96f, false, true},  {solo, 3, 0.93f, false, true},
        {solo, 4, 1, false, false},     {solo, 6, 0.89f, false, false}, {solo, 6, 0.9f, false, true},
        {solo, 15, 0, false, true},     {match, 2, 1, true, false},     {match, 3, 0.9f, true, true},
        {match, 3, 0.89f, true, false}, {match, 10, 1, false, false},
    };
    for (const auto& [trigger, drawings, accuracy, isWinner, asks] : cases) {
        Forget();
        // A pending advert or another blocking screen refuses even the good moments, and uses up
        // no attempt before the third call.
        EXPECT_FALSE(Asks({trigger, drawings, accuracy, isWinner, true, false}));
        EXPECT_FALSE(Asks({trigger, drawings, accuracy, isWinner, false, true}));
        EXPECT_EQ(Asks({trigger, drawings, accuracy, isWinner, false, false}), asks) << drawings << " " << accuracy;
    }
}

TEST_F(ReviewTests, TheTenthDrawingIsOneWhereThereAreNoAdverts) {
    // Nine are done beforehand; entering the state completes the tenth, which needs no accuracy.
    auto& progress = Get<IProgressService>();
    while (progress.GetCompletedDrawingsCount() < 9) progress.IncrementCompletedDrawings();
    const PreviewItemConfig& heart = Get<IDrawingDataService>().GetGroupById("PixelArt")->previewItems[0];
    Get<StateMachine>().Enter<DrawCompleteState>(DrawCompletePayload{.Context = {"PixelArt", &heart}});
    EXPECT_TRUE(Get<IInAppReviewService>().HasAttemptedReview());
}

TEST_F(ReviewTests, ThreeTimesInALifeFiveDaysApart) {
    // Day 5 is only four days after the first attempt. Days 7 and 13 are each six days after the
    // one before, and by day 30 all three attempts are used.
    for (const auto& [day, asks] : {std::pair{1, true}, {5, false}, {7, true}, {13, true}, {30, false}}) {
        WallClock::Pretend(Date{2027, 1, day}.ToTicks());
        EXPECT_EQ(Asks(), asks) << day;
    }
    EXPECT_EQ(store.launches, 3);
}

TEST_F(ReviewTests, OneAtATimeAndNeverBehindThePlayersBack) {
    auto& requester = Get<IPlatformInAppReviewRequester>();
    // Going to the requester directly starts a flow without writing down an attempt, which is why
    // none is found further down.
    ASSERT_TRUE(requester.TryRequestReview());
    EXPECT_FALSE(Get<IInAppReviewService>().TryRequestReview(kGoodMoment));
    game->loop.SetFocus(false);
    // Refused because the first flow is still running. Asks then delivers the store's answer, and
    // that flow gives up because the player is away.
    EXPECT_FALSE(Asks());
    EXPECT_EQ(log.Count("App unavailable before launch."), 1);
    game->loop.SetFocus(true);
    Get<IInAppReviewService>().NotifyFocusChanged();
    // The player is back, but the grace after the change of focus has only just begun.
    EXPECT_FALSE(Asks());
    EXPECT_FALSE(Get<IInAppReviewService>().HasAttemptedReview());

    game->loop.StepFor(1.5);
    ASSERT_TRUE(requester.TryRequestReview());
    store.request.TrySetFault(std::make_exception_ptr(std::runtime_error("NoStore")));
    game->loop.Step();
    EXPECT_EQ(log.Count("Request failed: NoStore"), 1);
    // A failed request has to free the way for the next one.
    EXPECT_FALSE(requester.IsRequestInFlight());
    EXPECT_EQ(store.launches, 0);
}

TEST_F(ReviewTests, WithoutAPageNoAttemptIsUsedUp) {
    // This launch does not put the scripted store in, so no review page is available and the
    // requester refuses.
    Launch().loop.StepFor(2);
    EXPECT_FALSE(Asks());
    EXPECT_FALSE(Get<IInAppReviewService>().HasAttemptedReview());
}

}  // namespace
}  // namespace quenrel
