// The screen of a match by itself, on an empty page.
#include "Engine/Base/Time.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/Hud/EmojiRainSpawner.h"
#include "Game/Multiplayer/Hud/MatchEmoji.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using namespace testing;

// Starts the real game for each test, puts a match HUD and an emoji rain on it, and records what
// they report: `starts` gets the time of each finished countdown, `sent` the id of each emoji
// chosen.
class MatchHudTest : public RunningGame {
protected:
    MatchHudTest() {
        Launch();
        // The menu has to be there before its HUD can be found and switched off.
        Play("wait GroupView_Animals");
        World::Current().FindNode("MainMenuHUD")->SetActive(false);
        hud = Get<IUIFactory>().CreateMultiplayerHUD();
        hud->Init(&Get<ILocalizationService>(), &Get<ILocalizedTextApplier>());
        hud->OnCountdownComplete.Subscribe(this, [this] { starts.push_back(Time::Now()); });
        rain = Get<IUIFactory>().CreateEmojiEffectsHud();
    }
    // Emoji are opt-in, so a test can first look at the button as Init leaves it. UpdateEmojiUI
    // comes last because it is what switches the button on.
    MatchEmoji& AllowEmoji() {
        auto& emoji = hud->GetNode().Add<MatchEmoji>();
        emoji.Construct(*hud, rain.Get(), &Get<IDialogService>(), &Get<IAppNotificationService>(), visit.Token());
        emoji.Sent.Subscribe(this, [this](int emojiId) { sent.push_back(emojiId); });
        emoji.UpdateEmojiUI();
        return emoji;
    }
    void Sleep(double seconds) { Robot(game->loop).Sleep(seconds); }
    // Images that are not in use stay below the area, switched off, so only the active ones count
    // as rising.
    std::vector<Node*> Rising() const {
        std::vector<Node*> rising;
        for (Node* image : rain->GetNode().FindChild("Area")->Children()) {
            if (image->IsActive()) rising.push_back(image);
        }
        return rising;
    }
    // Every row has parts of the same names, so the row is looked up first and the part only below
    // it.
    template <class T>
    T& InRow(const char* row, const char* name) const {
        return *hud->GetNode().FindBelow(row)->FindBelow(name)->Get<T>();
    }

    Ref<MultiplayerDrawHUD> hud;
    Ref<EmojiRainSpawner> rain;
    CancelSource visit;
    std::vector<double> starts;
    std::vector<int> sent;
};

TEST_F(MatchHudTest, TheCountdownEndsOnceHoweverLongTheLoadingTook) {
    // 0.1: the loading text is still popping in.
    for (const auto [loading, countdown] : {std::pair{0.0, 2.13}, {0.1, 2.33}, {3.0, 2.33}}) {
        starts.clear();
        hud->StartLoadingAnimation();
        if (loading > 0) Sleep(loading);
        const double began = Time::Now();
        hud->StartCountdown();
        Sleep(0.8);
        EXPECT_EQ(Widget<Label>("StatusText").GetText(), "Ready?");
        // A second start in the middle of a countdown has to be ignored; otherwise the end would
        // come later than expected, or twice.
        hud->StartCountdown();
        Sleep(1);
        EXPECT_EQ(Widget<Label>("StatusText").GetText(), "Draw!");
        Sleep(3);
        // The two lengths differ by 0.2 s. A text that is visible when the countdown is built adds
        // a shrink of 0.1 s to each of the two beats, so 2.13 becomes 2.33; with no loading time
        // the text is still at scale 0 and nothing is added.
        EXPECT_THAT(starts, ElementsAre(DoubleNear(began + countdown, 0.04))) << "after loading for " << loading;
        // The HUD switches the tools off for the countdown and leaves them off, as it is for the
        // owner to switch them on.
        Play("expect StatusText hidden\nexpect NextButton disabled");
    }
}

TEST_F(MatchHudTest, NoCountdownFollowsAnErrorUntilItIsCleared) {
    hud->ShowLoadingError();
    hud->StartCountdown();
    Sleep(3);
    EXPECT_EQ(Widget<Label>("StatusText").GetText(), "Connection issue");
    // The error shrinks away by itself in under two seconds. Its words stay in the label at scale
    // 0, which is why the text can still be checked above.
    EXPECT_EQ(Widget<StatusTextAnimator>("StatusAnim").Root().LocalScale().x, 0);
    EXPECT_THAT(starts, IsEmpty());
    // This clears the failure, so the same call that was refused before now counts down, and 3 s
    // is long enough for it to end.
    hud->StopStatusAnimation();
    hud->StartCountdown();
    Sleep(3);
    EXPECT_THAT(starts, SizeIs(1));
}

TEST_F(MatchHudTest, ClosedDuringTheCountdownItStartsNoMatch) {
    hud->ShowProgressBars(3);
    hud->StartCountdown();
    // The countdown takes at least 2.13 s, so closing at 2 s falls just before its end, and the
    // 0.4 s below go past the end of even the longer one, 2.33 s.
    Sleep(2);
    hud->Close();
    // A second Close and a late ShowProgressBars have to do no harm while the HUD is leaving.
    hud->Close();
    hud->ShowProgressBars(3);
    Sleep(0.4);
    EXPECT_FALSE(hud);
    EXPECT_THAT(starts, IsEmpty());
}

TEST_F(MatchHudTest, TheEyedropperWorksOnlyWhileItIsSwitchedOn) {
    int applied = 0;
    hud->EyedropperApplied.Subscribe(this, [&](Vec2) { ++applied; });
    const Vec2 home = Widget<Rectangle>("EyedropperDragHandle").WorldRect().Center();
    // Off comes first, because `applied` is not reset: it has to be 0 after the first drag and 1
    // after the second.
    for (const bool isOn : {false, true}) {
        hud->SetEyedropperInteractable(isOn);
        Robot(game->loop).Draw(Robot::Tool::Finger, {home, home + Vec2{500, 300}});
        Sleep(0.1);
        EXPECT_EQ(applied, isOn ? 1 : 0);
    }
}

TEST_F(MatchHudTest, RowsShowThePlayersAndGreyWhoIsGone) {
    // A name may be set before its row is shown, and its tags have to appear as plain letters,
    // which the check of `markup` below makes sure of.
    hud->SetOpponentName(1, "<b>Fox</b>");
    hud->UpdateOpponentProgress(0, 0.5f);  // not shown yet
    hud->ShowProgressBars(2);
    // Only slot 1 is both there and shown: -1 is no slot, and 2 is hidden when two opponents play.
    // The 1.7 ends as 1, because the row clamps it. The 0.6 s below give the bars, which slide for
    // 0.3 s, time to arrive.
    for (const int index : {-1, 1, 2, 5}) hud->UpdateOpponentProgress(index, 1.7f);
    hud->UpdateDrawingProgress(0.25f);
    Play(R"(sleep 0.6
            expect LocalProgressBar value 0.25
            expect Opponent0 value 0
            expect Opponent1 value 1
            expect Opponent2 hidden)");
    EXPECT_FALSE(InRow<Label>("Opponent1", "NameLabel").markup);

    const Card& fill = InRow<Card>("Opponent1", "FillImage");
    const Color own = fill.GetColor();
    hud->MarkOpponentDisconnected(1);
    // Marked twice on purpose: if the second call stored the colour again, it would store the
    // grey, and the row could not get `own` back below.
    hud->MarkOpponentDisconnected(1);
    EXPECT_EQ(fill.GetColor(), (Color{0.6f, 0.6f, 0.6f, 1}));

    hud->HideProgressBars();
    // Shorter than the 0.3 s for which the rows shrink, so the rows are shown again while they are
    // still leaving. The old animation must not switch them off afterwards.
    Sleep(0.1);
    hud->ShowProgressBars(3);  // somebody comes late
    Play("sleep 1\nexpect Opponent2 visible");
    EXPECT_EQ(fill.GetColor(), own);
    hud->HideProgressBars();
    Play("expect LocalProgressBar hidden\nexpect Opponent0 hidden");
}

TEST_F(MatchHudTest, OneDrawsThroughRowsWordsAndRain) {
    hud->ShowProgressBars(3);
    hud->StartLoadingAnimation();
    rain->Play(0);
    Sleep(0.7);
    const auto middleOf = [](Node* node) { return Rectangle::Of(*node)->WorldRect().Center(); };
    for (const char* name : {"LocalProgressBar", "Opponent0", "Opponent2", "StatusText"}) {
        EXPECT_FALSE(Pointer::IsOverUi(middleOf(hud->GetNode().FindBelow(name)))) << name;
    }
    // With the HUD off, none of its buttons can lie below an image and be taken for the rain.
    hud->GetNode().SetActive(false);
    ASSERT_THAT(Rising(), SizeIs(Gt(10)));
    for (Node* image : Rising()) EXPECT_FALSE(Pointer::IsOverUi(middleOf(image)));
}

TEST_F(MatchHudTest, ThreeEmojiAndNoFourth) {
    Play("expect EmojiButton disabled");
    AllowEmoji();
    // Lock is for the drawing tools, so all the taps below have to work in spite of it.
    hud->Lock();
    // Opening the picker and closing it again costs nothing: the second time it still says 3/3.
    Play(R"(tap EmojiButton
            tap CloseButton
            expect EmojiDialog hidden
            tap EmojiButton
            expect RemainingLabel text "3/3"
            tap EmojiFlower
            expect EmojiDialog hidden)");
    EXPECT_EQ(Rising().at(0)->Get<Image>()->GetSprite(), Sprite::Load("UI/Art/Emoji/Flower"));
    // The third opening shows 1/3, as two are sent. After the third emoji the button is disabled,
    // and a tap on the one that lies over it brings the banner instead of the picker.
    Play(R"(tap EmojiButton
            tap EmojiSmile
            expect EmojiDialog hidden
            tap EmojiButton
            expect RemainingLabel text "1/3"
            tap EmojiThumb
            expect EmojiDialog hidden
            expect EmojiRemainingLabel text "0"
            expect EmojiButton disabled
            tap NoEmojiLeftButton
            expect NotificationView text "No emojis left for this match"
            expect EmojiDialog hidden)");
    EXPECT_THAT(sent, ElementsAre(7, 0, 4));
}

TEST_F(MatchHudTest, NoEmojiComesOrGoesOnceTheMatchIsLeft) {
    MatchEmoji& emoji = AllowEmoji();
    Play("tap EmojiButton\nwait EmojiLove");
    // The picker is already open when the match is left, so this covers a choice that comes too
    // late as well as an opponent's emoji.
    visit.Cancel();
    Play("tap EmojiLove");
    emoji.ShowReceived(1);
    EXPECT_THAT(sent, IsEmpty());
    EXPECT_THAT(Rising(), IsEmpty());
}

TEST_F(MatchHudTest, WeakerDevicesGetSmallerAndFewerWaves) {
    using enum PerformanceLevel;
    struct Case {
        PerformanceLevel level;
        int wave;
        bool takesSecondWave;
    };
    for (const Case& each : {Case{Low, 11, false}, {Medium, 17, true}, {High, 24, true}}) {
        DevicePerformanceManager::ForceLevelForTesting(each.level);
        rain->Play(2);
        // With the header's defaults the last of 24 copies starts after 23 * 0.03 = 0.69 s and the
        // fastest rises for 1 s, so at 0.85 s the whole wave is out and none has gone.
        Sleep(0.85);
        EXPECT_THAT(Rising(), SizeIs(each.wave));
        rain->Play(3);
        // A wave that is accepted puts out its first copy at once, hence one more; on the low
        // level the second Play comes too soon and is dropped.
        EXPECT_THAT(Rising(), SizeIs(each.wave + each.takesSecondWave));
        Sleep(3);
        EXPECT_THAT(Rising(), IsEmpty());
    }
}

TEST_F(MatchHudTest, AnUnknownEmojiIsOnlyAWarning) {
    const LogCapture log;
    rain->Play(-1);
    // Ids run from 0, so the count itself, 8 here, is the first one that has no sprite.
    rain->Play(rain->EmojiCount());
    EXPECT_EQ(log.Count("No sprite for emojiId=-1") + log.Count("No sprite for emojiId=8"), 2);
    EXPECT_THAT(Rising(), IsEmpty());
}

}  // namespace
}  // namespace quenrel
