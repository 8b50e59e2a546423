#include "Engine/Base/Time.h"
#include "Engine/Services/ScriptedDesktop.h"
#include "Engine/Testing/ScriptedServices.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/Services/Adverts/AdsConsentEntryDialog.h"
#include "Game/Services/Adverts/AppodealAdService.h"
#include "Game/Services/Device/Settings.h"
#include "Game/SoloDrawing/Flow/DrawBootstrapState.h"
#include "Game/SoloDrawing/Flow/DrawCompleteState.h"
#include "Game/SoloDrawing/Flow/DrawLoopState.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using enum InterstitialSlot;

class AdServiceTests : public RunningGame {
protected:
    AdServiceTests() {
        Launch([this](Container& services) { services.Use<IAdMediation>(sdk); });
        WallClock::Pretend(Date{2027, 1, 1}.ToTicks());
        game->loop.StepFor(1);
        sdk.Initialized.Raise();
    }
    ~AdServiceTests() override { game.reset(); }

    Task<bool> Ask(InterstitialSlot slot, CancelToken ct = {}) {
        const Task<bool> result = Get<IAdService>().ShowInterstitialAsync(ct, slot);
        game->loop.Step();
        return result;
    }
    void Report(const Event<>& event) {
        event.Raise();
        game->loop.Step();
    }
    bool Watch(InterstitialSlot slot) {
        const Task<bool> result = Ask(slot);
        Report(sdk.Shown);
        Report(sdk.Closed);
        return result.IsDone() && result.Result();
    }
    static bool HasFailed(const Task<bool>& result) { return result.IsDone() && !result.Result(); }
    ScriptedMemory& Memory() { return dynamic_cast<ScriptedMemory&>(Get<IMemory>()); }

    ScriptedAdverts sdk;
};

TEST_F(AdServiceTests, KeepsItsGaps) {
    const struct {
        InterstitialSlot first;
        double seconds;
        InterstitialSlot second;
        bool comes;
    } cases[] = {
        {Start, 7, Start, false},         {Start, 9, Start, true},         {Start, 7, Complete, false},
        {Start, 10, Complete, true},      {Complete, 7, Start, false},     {Complete, 9, Start, true},
        {Complete, 119, Complete, false}, {Complete, 121, Complete, true},
    };
    for (const auto& [first, seconds, second, comes] : cases) {
        ASSERT_TRUE(Watch(first));
        game->loop.Step(seconds);
        const int before = sdk.shows;
        EXPECT_EQ(Watch(second), comes) << seconds;
        EXPECT_EQ(sdk.shows - before, comes);
        game->loop.Step(200);
    }
}

TEST_F(AdServiceTests, NobodyWaitsForEver) {
    for (const auto& [isShown, limit] : {std::pair{false, 12}, {true, 45}}) {
        const Task<bool> result = Ask(Start);
        game->loop.Step(isShown ? 11 : 0);
        if (isShown) Report(sdk.Shown);
        game->loop.Step(limit - 0.1);
        EXPECT_FALSE(result.IsDone());
        game->loop.Step(0.2);
        EXPECT_TRUE(HasFailed(result));
    }
    EXPECT_EQ(sdk.dismissals, 2);
}

TEST_F(AdServiceTests, WhateverGoesWrongTheAnswerIsNo) {
    for (const Event<>* event : {&sdk.ShowFailed, &sdk.Expired, &sdk.Closed}) {
        const Task<bool> result = Ask(Start);
        Report(*event);
        EXPECT_TRUE(HasFailed(result));
    }
    sdk.shows = 0;
    const CancelSource cancelled;
    cancelled.Cancel();
    EXPECT_TRUE(HasFailed(Ask(Start, cancelled.Token())));
    game->loop.SetFocus(false);
    EXPECT_TRUE(HasFailed(Ask(Start)));
    game->loop.SetFocus(true);
    sdk.isBroken = true;
    EXPECT_TRUE(HasFailed(Ask(Start)));
    sdk.isBroken = sdk.isLoaded = false;
    EXPECT_TRUE(HasFailed(Ask(Start)));
    EXPECT_EQ(sdk.shows, 0);

    sdk.isLoaded = true;
    const Task<bool> open = Ask(Start);
    dynamic_cast<AppodealAdService&>(Get<IAdService>()).Dispose();
    EXPECT_TRUE(HasFailed(open));
    EXPECT_TRUE(HasFailed(Ask(Start)));
}

TEST_F(AdServiceTests, TheEndOfAnEarlierRequestLeavesTheNextItsWatchdog) {
    const CancelSource left;
    const Task<bool> earlier = Ask(Start, left.Token());
    left.Cancel();
    const Task<bool> next = Ask(Complete);
    EXPECT_TRUE(HasFailed(earlier));
    EXPECT_FALSE(next.IsDone());
    game->loop.Step(12.1);
    EXPECT_TRUE(HasFailed(next));
}

TEST_F(AdServiceTests, ShortOfMemoryTheFirstIsSkippedAndRoomIsMadeForTheLast) {
    using enum PerformanceLevel;
    const auto mb = [](int64_t available, int64_t threshold = 0) {
        return MemoryState{available << 20, threshold << 20};
    };
    const struct {
        std::optional<MemoryState> memory;
        PerformanceLevel level;
        bool skips, cleans;
    } cases[] = {
        {{}, Low, false, false},
        {mb(140), High, true, true},
        {mb(150), High, false, true},
        {mb(250, 100), Low, false, true},
        {mb(250, 100), Medium, false, false},
        {mb(460, 400), High, true, true},
        {mb(540, 400), High, false, true},
        {mb(541, 400), High, false, false},
        {mb(0), High, false, false},
        {mb(0), Low, false, true},
        {MemoryState{1 << 30, 0, true}, High, true, true},
    };
    for (const auto& [memory, level, skips, cleans] : cases) {
        SCOPED_TRACE(memory ? memory->availableBytes >> 20 : -1);
        DevicePerformanceManager::ForceLevelForTesting(level);
        Memory().state = memory;
        Memory().releases = 0;
        EXPECT_EQ(HasFailed(Ask(Start)), skips);
        sdk.shows = 0;
        (void)Ask(Complete);
        EXPECT_EQ(Memory().releases, cleans);
        EXPECT_EQ(sdk.shows, !cleans);
        game->loop.StepFor(0.05);
        EXPECT_EQ(sdk.shows, 1);
    }
}

// The real card, from a real folder.
class AdvertCardTests : public RunningGame {
protected:
    AdvertCardTests() {
        Files::WriteAtomically(folder / "a.png", EncodePng(Bitmap(4, 4, {255, 0, 0, 255})));
        Files::WriteAtomically(folder / "b.png", "damaged");
        Files::WriteAtomically(folder / "notes.txt", "");
    }
    void Begin(bool withAdverts, int drawings) {
        Launch([&](Container& services) { services.Get<Settings>().advertFolder = withAdverts ? Path(folder) : ""; });
        game->loop.StepFor(1);
        auto& progress = Get<IProgressService>();
        while (progress.GetCompletedDrawingsCount() < drawings) progress.IncrementCompletedDrawings();
    }
    DrawStartContext Heart() {
        return {"PixelArt", &Get<IDrawingDataService>().GetGroupById("PixelArt")->previewItems[0]};
    }
    bool CardComes() {
        return game->loop.StepUntil([] { return World::Current().FindNode("AdvertCard") != nullptr; }, 2);
    }

    TemporaryFolder folder;
    LogCapture log;
};

TEST_F(AdvertCardTests, ComesBeforeTheSecondDrawingAndAfterTheThird) {
    const struct {
        bool withAdverts;
        int drawings;
        bool before, after;
    } cases[] = {{true, 0, false, false}, {true, 1, true, false}, {true, 2, true, true}, {false, 3, false, false}};
    for (const auto& [withAdverts, drawings, before, after] : cases) {
        SCOPED_TRACE(drawings);
        Begin(withAdverts, drawings);
        Get<StateMachine>().Enter<DrawBootstrapState>(Heart());
        ASSERT_EQ(CardComes(), before);
        EXPECT_EQ(IsIn<DrawLoopState>(), !before);
        if (before) Play("tap CloseAdvertButton\nsleep 0.2");
        EXPECT_TRUE(IsIn<DrawLoopState>());
        WallClock::Pretend(WallClock::UtcNow() + 30 * kTicksPerSecond, WallClock::LocalOffsetMinutes());
        Get<StateMachine>().Enter<DrawCompleteState>(DrawCompletePayload{.Context = Heart()});
        EXPECT_EQ(Widget<Group>("DrawCompleteHUD").interactable, !after) << "its buttons wait only for an advert";
        EXPECT_EQ(CardComes(), after);
        if (after) Play("tap CloseAdvertButton\nsleep 0.2");
        EXPECT_TRUE(Widget<Group>("DrawCompleteHUD").interactable);
    }
}

TEST_F(AdvertCardTests, OneThatNobodyClosesGivesTheGameBack) {
    Begin(true, 1);
    Get<StateMachine>().Enter<DrawBootstrapState>(Heart());
    ASSERT_TRUE(CardComes());
    game->loop.StepFor(44.5);
    EXPECT_TRUE(IsIn<DrawBootstrapState>());
    game->loop.StepFor(1);
    EXPECT_TRUE(IsIn<DrawLoopState>());
    EXPECT_FALSE(CardComes());
    EXPECT_EQ(log.Count("b.png"), 1);
}

TEST_F(AdvertCardTests, TheWordBeforeConsentGoesOnOnceWhenItHasGone) {
    Begin(false, 0);
    int continued = 0;
    auto& dialog =
        dynamic_cast<AdsConsentEntryDialog&>(*Get<IDialogService>().ShowDialog(Dialogs::AdsConsentEntryDialog));
    dialog.Init([&] { ++continued; });
    Play("expect TitleText text \"Help us keep the app free\"\ntap ContinueButton");
    Widget<Button>("ContinueButton").Clicked.Raise();
    EXPECT_EQ(continued, 0);
    game->loop.StepFor(0.4);
    EXPECT_EQ(continued, 1);
}

}  // namespace
}  // namespace quenrel
