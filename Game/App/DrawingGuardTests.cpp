// The window's close button and links, in the middle of a drawing and elsewhere.
#include "Game/Achievement/Profile/ProfileState.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Robot/Tracing/Tracer.h"
#include "Game/SoloDrawing/Flow/DrawLoopState.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

const std::string kLink = "link quenrel://join/?friendCode=JQ-AB12CD\n";

class DrawingGuardTests : public RunningGame {
protected:
    DrawingGuardTests() { Open(); }

    void Open() {
        Launch();
        Play("wait GroupView_Animals\ntap GroupView_Animals\ntap PreviewItem_Hedgehog\nwait NextButton\nsleep 1");
    }
    void Close() { game->loop.whenClosePressed(); }
    bool IsDrawing() { return IsIn<DrawLoopState>(); }

    // The drawing, whose save has then just begun.
    void Finish() {
        Robot robot(game->loop);
        while (IsDrawing() && !dynamic_cast<IDrawingState*>(Get<StateMachine>().ActiveState())->IsCompleting()) {
            Trace(robot, {.speed = 4000});
            robot.Play("tap NextButton");
        }
        ASSERT_TRUE(IsDrawing());
    }
    size_t CountSaved() { return Get<IDrawingSaveService>().GetSavedDrawings().size(); }

    const std::string kStroke = "stroke 800,500 1100,600\n";
};

TEST_F(DrawingGuardTests, TheCloseButtonAsksOnlyForADrawing) {
    Close();
    EXPECT_TRUE(FrameLoop::IsEnding()) << "nothing is drawn";

    Open();
    Play(kStroke + "tap BackButton\nsleep 1");
    Close();
    EXPECT_TRUE(FrameLoop::IsEnding()) << "nothing is left of it";

    Open();
    Play(kStroke + "tap OpenColorPickerButton\nwait ApplyButton");
    Close();
    Play("expect LeaveButton visible\nsleep 0.5\nexpect ColorPickerDialog hidden");
    EXPECT_FALSE(FrameLoop::IsEnding());
    Play("tap StayButton\nsleep 1\nexpect NextButton enabled");
    EXPECT_FALSE(FrameLoop::IsEnding());
    Close();
    Play("tap LeaveButton");
    EXPECT_TRUE(FrameLoop::IsEnding());
}

TEST_F(DrawingGuardTests, AnotherPressOnTheCloseButtonIsAnAnswerOnceTheQuestionHasStood) {
    Play(kStroke);
    for (const double seconds : {0.0, 0.5, 0.4}) {
        game->loop.StepFor(seconds);
        Close();
        EXPECT_FALSE(FrameLoop::IsEnding());
    }
    game->loop.StepFor(0.2);
    Close();
    EXPECT_TRUE(FrameLoop::IsEnding());
}

TEST_F(DrawingGuardTests, AFinishedDrawingIsSavedBeforeTheGameCloses) {
    size_t saved = 0;
    for (const double frame : {1.0 / 60, 8.0}) {  // a machine may be slow
        SCOPED_TRACE(frame);
        Finish();
        Close();
        EXPECT_FALSE(FrameLoop::IsEnding());
        for (int i = 0; i < 300 && !FrameLoop::IsEnding(); ++i) game->loop.Step(frame);
        ASSERT_TRUE(FrameLoop::IsEnding());
        Open();
        EXPECT_EQ(CountSaved(), ++saved);
    }
}

TEST_F(DrawingGuardTests, AFinishedDrawingIsSavedBeforeALinkLeadsOn) {
    Finish();
    Play(kLink + "sleep 2\nexpect LeaveButton hidden");
    EXPECT_TRUE(IsIn<ProfileState>());
    EXPECT_EQ(CountSaved(), 1u);
}

TEST_F(DrawingGuardTests, ALinkAsksOnceTheOpenDialogHasClosed) {
    Play(kStroke + "tap OpenColorPickerButton\nwait ApplyButton\n" + kLink + "sleep 1\nexpect ApplyButton visible");
    Play("tap CancelButton\ntap StayButton\nsleep 1\nexpect LeaveButton hidden");
    EXPECT_TRUE(IsDrawing());
    Play(kLink + "tap LeaveButton\nsleep 1");
    EXPECT_TRUE(IsIn<ProfileState>()) << "the same link may come again";
}

TEST_F(DrawingGuardTests, ALinkThatIsTappedAgainAndAgainAsksOnce) {
    const std::string twice = kLink + "sleep 2.1\n" + kLink + "sleep 2.1\n";
    Play(kStroke + twice + "tap StayButton\nsleep 1\nexpect LeaveButton hidden");
    Play("tap OpenColorPickerButton\nwait ApplyButton\n" + twice + "tap CancelButton\ntap StayButton\nsleep 1");
    Play("expect LeaveButton hidden");
    EXPECT_TRUE(IsDrawing());
}

TEST_F(DrawingGuardTests, ALinkWhoseQuestionIsNoLongerNeededLeadsOn) {
    Play(kStroke + "tap MenuButton\nwait LeaveButton\n" + kLink + "tap LeaveButton\nsleep 1");
    EXPECT_TRUE(IsIn<ProfileState>());
}

TEST_F(DrawingGuardTests, ALinkWaitsForABirthdayAndAnAvatar) {
    Launch();
    Play("tap ProfileButton\ntap YearSlider\n" + kLink + "sleep 3\nexpect OkButton enabled\ntap OkButton");
    Play("expect NotificationView text \"Friend code not found\" within 5\nsleep 2");

    Play("tap AvatarButton\ntap RandomButton\n" + kLink + "sleep 3\nexpect SaveButton enabled\ntap SaveButton");
    Play("expect NotificationView text \"Friend code not found\" within 8");
    EXPECT_TRUE(IsIn<ProfileState>());
}

TEST_F(DrawingGuardTests, ALinkThatNobodyCanReadChangesNothingAndSaysSo) {
    const LogCapture quiet;
    for (const char* query : {"friendCode=%FF", "friendCode=JQ-1", "invite=Tigers", ""}) {
        Play(std::string("link quenrel://join?") + query +
             "\nexpect NotificationView text \"Invite error\" within 1\nexpect NotificationView hidden within 6");
        EXPECT_TRUE(IsDrawing()) << query;
    }
}

}  // namespace
}  // namespace quenrel
