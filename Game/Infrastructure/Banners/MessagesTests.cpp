// Banners and toasts, from the call that asks for one to its way off the screen.
#include <gtest/gtest.h>

#include "Engine/Async/Workers.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/Awards/IAchievementService.h"
#include "Game/Achievement/Awards/ToastPresenter.h"
#include "Game/Achievement/Awards/ToastView.h"
#include "Game/Infrastructure/Banners/AppNotificationService.h"
#include "Game/Infrastructure/Banners/NotificationView.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using Strings = std::vector<std::string>;

AppNotification Banner(const std::string& text, AppNotificationPriority priority = AppNotificationPriority::Low,
                       const std::string& key = "") {
    return {.DedupKey = key, .Priority = priority, .TitleFallback = text};
}

// Each NotifyShown stands for a banner that has left the screen, so the test sets the pace by
// hand.
TEST(AppNotificationServiceTests, ShowsTheMostUrgentFirstAndEachOnce) {
    AppNotificationService service;
    Strings shown;
    service.Enqueue(Banner("normal", AppNotificationPriority::Normal, "a"));  // waits for somebody who shows it
    service.OnShowRequested.Subscribe(&shown, [&](const AppNotification& n) { shown.push_back(n.TitleFallback); });
    // Nothing shows yet; this call only makes the service look again, now that it has a
    // subscriber. "normal" goes out and holds key "a".
    service.NotifyShown();
    service.Enqueue(Banner("low 1"));
    service.Enqueue(Banner("low 2", AppNotificationPriority::Low, "b"));
    service.Enqueue(Banner("high", AppNotificationPriority::High));
    service.Enqueue(Banner("dropped: it shows already", AppNotificationPriority::High, "a"));
    service.Enqueue(Banner("dropped: it waits already", AppNotificationPriority::High, "b"));
    // Three calls bring "high", "low 1" and "low 2". The fourth finds nothing waiting and leaves
    // the service idle.
    for (int i = 0; i < 4; ++i) service.NotifyShown();
    EXPECT_EQ(shown, (Strings{"normal", "high", "low 1", "low 2"}));

    // Key "a" was given back when "normal" had gone, so the same key is accepted again and shows
    // at once.
    service.Enqueue(Banner("again", AppNotificationPriority::Low, "a"));
    EXPECT_EQ(shown.back(), "again");

    // "again" still shows, so this one and the next have to wait. Without the drop the more urgent
    // "Anna left" would come before "kept".
    service.Enqueue(Banner("Anna left", AppNotificationPriority::High, "left:1"));
    service.Enqueue(Banner("kept", AppNotificationPriority::Low));
    service.DropWaiting("left:");
    service.NotifyShown();
    EXPECT_EQ(shown.back(), "kept");
}

// What is on screen now: every visible text of these views.
template <class View>
Strings Visible() {
    Strings texts;
    for (const View* view : World::Current().FindAll<View>(false)) {
        // Views that are still fading in or already fading out don't count, so a text appears here
        // only near the end of its fade-in.
        if (view->GetNode().template Get<Group>()->alpha < 0.99f) continue;
        texts.push_back(view->GetNode().template GetBelow<Label>()->GetText());
    }
    return texts;
}

class MessagesTests : public RunningGame {
protected:
    MessagesTests() { Launch(); }
};

// Both banners wait until the presenter subscribes, so the urgent one comes first although it was
// sent second.
TEST_F(MessagesTests, BannersComeOneAfterTheOther) {
    auto& banners = Get<IAppNotificationService>();
    banners.Enqueue(Banner("first"));  // before there is anything to show it on
    AppNotification long_ = Banner("{who} left", AppNotificationPriority::High);
    // No text has this key, so the fallback is formatted with Args. The tag in the name must come
    // out with full-width brackets, as plain text.
    long_.TitleKey = "unknown";
    long_.Args = {{"who", "<b>Anna"}};
    long_.ShowTimeOverride = 5.0f;
    RunSafe(Background([&] { banners.Enqueue(long_); }), "from a worker");

    ASSERT_TRUE(game->loop.StepUntil([] { return !Visible<NotificationView>().empty(); }));
    EXPECT_EQ(Visible<NotificationView>(), Strings{"＜b＞Anna left"});
    // With the override a banner takes 0.45 + 0.18 s to arrive, stays 5 s and leaves in 0.4 s,
    // 6.03 s in all. It counts as visible from about 0.25 s, so 5 s later it still stands.
    game->loop.StepFor(5);
    EXPECT_EQ(Visible<NotificationView>(), Strings{"＜b＞Anna left"});
    // Now about 6.45 s have passed: the long one is gone and "first" has had time to fade in.
    game->loop.StepFor(1.2);
    EXPECT_EQ(Visible<NotificationView>(), Strings{"first"});
    // Without an override the stay is the presenter's own _showTime.
    game->loop.StepFor(3.5);
    EXPECT_EQ(Visible<NotificationView>(), Strings{});
}

// The banner is on screen before the button exists, so it is OnUpdate that has to notice the
// button, not the search for room in Play.
TEST_F(MessagesTests, ABannerMakesWayForAButtonThatComesUnderIt) {
    Get<IAppNotificationService>().Enqueue(Banner("Saved"));
    ASSERT_TRUE(game->loop.StepUntil([] { return !Visible<NotificationView>().empty(); }));
    Node& screen = Node::Create("Screen");
    screen.Add<Canvas>();
    Node& button = MakeUiNode("Button", screen);
    Rectangle::Of(button)->SetPlace("bottom 800 200");
    button.Add<Button>();
    const auto isCovered = [&] {
        const Node& banner = World::Current().Find<NotificationView>(false)->GetNode();
        return Rectangle::Of(banner)->WorldRect().Overlaps(Rectangle::Of(button)->WorldRect());
    };
    EXPECT_TRUE(isCovered());
    // The presenter looks every 0.1 s and then glides for 0.25 s, so half a second is enough for
    // both.
    game->loop.StepFor(0.5);
    EXPECT_FALSE(isCovered());
}

// Toasts sent while no presenter exists are kept, and a new presenter goes on with those not yet
// begun.
TEST_F(MessagesTests, RewardsWaitForTheMenuAndSurviveItsEnd) {
    game->loop.StepFor(1);
    World::Current().Find<ToastPresenter>()->GetNode().Destroy();  // as if the menu had been left
    auto& toasts = Get<IAchievementToastService>();
    // The title "?" must not be seen: the text comes from the localized entry made of the tag and
    // the target value, here DrawingsCompleted_10.
    toasts.Enqueue({.tag = AchievementId::DrawingsCompleted, .title = "?", .targetValue = 10});
    // This one is shown by its own title, with the angle brackets made full-width so that they
    // don't work as a tag.
    toasts.Enqueue({.tag = AchievementId::DrawStreak, .title = "<Mine>", .type = AchievementType::Boolean});
    // It has the tag of the one before and still gets its turn.
    toasts.Enqueue({.tag = AchievementId::DrawStreak, .title = "?", .targetValue = 7});
    game->loop.StepFor(1);

    auto& stickers = Get<IAchievementStickerProvider>();
    // Builds the toast layer without its menu and returns the node, so that the test can destroy
    // it and open another.
    const auto openMenu = [&] {
        ToastPresenter* layer = Get<IUIFactory>().CreateToastLayer(nullptr, nullptr);
        layer->Construct(&toasts, &Get<IUIFactory>(), &stickers, 1);
        return &layer->GetNode();
    };
    const std::string text = "New reward unlocked: ";
    const auto& localization = Get<ILocalizationService>();
    Node* menu = openMenu();
    game->loop.StepFor(1);
    EXPECT_EQ(Visible<ToastView>(), Strings{text + "<b>" + localization.Get("ach.DrawingsCompleted_10", "") + "</b>"});
    game->loop.StepFor(3.5);
    EXPECT_EQ(Visible<ToastView>(), Strings{text + "<b>＜Mine＞</b>"});

    menu->Destroy();  // in the middle of a toast
    // No layer exists during this second, so the third toast has to wait through it.
    game->loop.StepFor(1);
    openMenu();
    game->loop.StepFor(1);
    // The toast that was cut off is not repeated; the next one comes instead.
    EXPECT_EQ(Visible<ToastView>(), Strings{text + "<b>" + localization.Get("ach.DrawStreak_7", "") + "</b>"});
}

// Get returns the Arabic text ready for the screen. Ordering it again on the way into the toast
// would change it, and the comparison would fail.
TEST_F(MessagesTests, AnArabicRewardIsPutInOrderOnce) {
    game->loop.StepFor(1);
    auto& localization = Get<ILocalizationService>();
    localization.SetLanguage("ar");
    Get<IAchievementToastService>().Enqueue({.tag = AchievementId::DrawStreak, .targetValue = 7});
    game->loop.StepFor(1);
    // Stops the test here if no toast is visible, since the next line reads the first element.
    ASSERT_EQ(Visible<ToastView>().size(), 1u);
    EXPECT_TRUE(Visible<ToastView>()[0].starts_with("\u200E" + localization.Get("ach.DrawStreak_7", "")));
}

}  // namespace
}  // namespace quenrel
