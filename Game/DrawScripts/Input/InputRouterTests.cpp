#include "Engine/Testing/TimedFingers.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"
#include "Game/Testing/DrawingFixture.h"

namespace quenrel {
namespace {

// Writes down what the router says.
class InputRouterTest : public DrawingFixture {
protected:
    InputRouterTest() {
        router.PrimaryDown.Subscribe(this, [this](Vec2 p) { Say("down", p); });
        router.PrimaryMove.Subscribe(this, [this](Vec2 p) { Say("move", p); });
        router.PrimaryUp.Subscribe(this, [this](Vec2 p) { Say("up", p); });
        router.PrimaryCancelled.Subscribe(this, [this] { said += "cancelled "; });
        router.StylusDrawingStarted.Subscribe(this, [this] { said += "pen "; });
        router.DrawingInputModeChanged.Subscribe(this, [this](DrawingInputMode) { said += "mode "; });
        router.TwoFingerPan.Subscribe(this, [this](Vec2, Vec2) { said += "pan "; });
        router.Pinch.Subscribe(this, [this](float, Vec2) { said += "pinch "; });
        router.TwoFingerRotate.Subscribe(this, [this](float, Vec2) { said += "rotate "; });
    }
    ~InputRouterTest() override { router.DisposeRouter(); }  // while there is someone to tell
    void Say(const char* what, Vec2 p) { said += what + std::to_string(RoundHalfEven(p.x)) + " "; }
    std::string Said() { return std::exchange(said, ""); }
    Button& MakeButton() {  // 200 x 200, in the lower left corner
        Node& button = MakeUiNode("Button", Node::Create("Screen").Add<Canvas>().GetNode());
        Rectangle::Of(button)->SetPlace("left bottom 200 200 0 0");
        return button.Add<Button>();
    }

    std::string said;
};

TEST_F(InputRouterTest, AFingerBecomesAStrokeOnlyAfterAMoment) {
    Fingers({{100, 100}});
    Fingers({{100, 100}});
    Fingers({});
    EXPECT_EQ(Said(), "") << "a quick tap draws nothing";

    for (int i = 0; i < 5; ++i) Fingers({{100, 100}});
    Fingers({});
    EXPECT_EQ(Said(), "down100 up100 ") << "held still it leaves a dot";

    Fingers({{100, 100}});
    Fingers({{103, 100}});
    EXPECT_EQ(Said(), "down100 move103 ") << "a moving one starts at once, where it touched down";
    Fingers({{110, 100}, {500, 500}});
    EXPECT_EQ(Said(), "move110 ") << "another finger is ignored meanwhile";
}

TEST_F(InputRouterTest, ADotTakesAsLongOnEveryScreen) {
    for (const std::vector<double>& frames : TimedFingers::AllFrames()) {
        for (const double seconds : {0.01, 0.08}) {
            TimedFingers{loop, frames}.Draw(seconds, {[](double) { return Vec2{100, 100}; }});
            EXPECT_EQ(Said(), seconds < 0.05 ? "" : "down100 up100 ") << frames[0];
        }
    }
}

TEST_F(InputRouterTest, EvenTheSlowestFingerDraws) {
    for (int i = 0; i < 300; ++i) Fingers({{100 + 0.05f * static_cast<float>(i), 100}});
    Said();
    for (int i = 300; i < 320; ++i) Fingers({{100 + 0.05f * static_cast<float>(i), 100}});
    EXPECT_EQ(Said(), "move115 move115 move116 ");
}

TEST_F(InputRouterTest, TwoFingersNeverDraw) {
    Fingers({{100, 100}});
    Fingers({{100, 100}, {300, 100}});
    for (int i = 1; i < 5; ++i) Fingers({{100, 100.0f + 5 * i}, {300, 100.0f + 5 * i}});
    EXPECT_EQ(Said(), "pan pan pan pan ");
    Fingers({{90, 120}, {310, 120}});
    EXPECT_EQ(Said(), "") << "a pinch in the middle of a push has to be meant";
    for (int i = 1; i < 5; ++i) Fingers({{90.0f - 5 * i, 120}, {310.0f + 5 * i, 120}});
    EXPECT_EQ(Said(), "pinch pinch pinch ");
}

TEST_F(InputRouterTest, FingersOfOneHandLandInTurnAndMoveTheView) {
    std::vector<Vec2> hand;
    for (int i = 0; i < 5; ++i) {
        hand.emplace_back(100 + 60 * i, 300);
        Fingers(hand);
        if (i > 0) loop.StepFor(0.06);
    }
    for (Vec2& place : hand) place.y += 10;
    Fingers(hand);
    EXPECT_EQ(Said(), "pan ");
}

TEST_F(InputRouterTest, AZoomInSeveralStepsMayLeaveAFingerWhereItIs) {
    for (int i = 0; i < 3; ++i) {
        Fingers({{100, 300}, {200, 300}});
        Fingers({{100, 300}, {300, 300}});
        Fingers({{100, 300}});
        loop.StepFor(0.4);
        EXPECT_EQ(Said(), "pan pinch ");
    }
}

TEST_F(InputRouterTest, AFingerOnAWidgetIsNoSecondOne) {
    Button& button = MakeButton();
    Fingers({{100, 100}});
    Fingers({{120, 100}});
    Fingers({{120, 100}, {500, 500}});
    button.GetNode().SetActive(false);
    Fingers({{220, 100}, {510, 500}});
    EXPECT_EQ(Said(), "down500 move510 ") << "nor once it has left the widget, or the widget has gone";
}

TEST_F(InputRouterTest, AStrokeThatBeganBesideAWidgetMayGoOverIt) {
    MakeButton();
    router.PrimaryDown.Subscribe(&router, [this](Vec2) { EXPECT_FALSE(router.IsPointerOverUI()); });
    Fingers({{230, 100}});
    Fingers({{190, 100}});
    EXPECT_EQ(Said(), "down230 move190 ");
}

TEST_F(InputRouterTest, AThumbAtRestLeavesThePaperToTheOthers) {
    constexpr Vec2 kThumb{10, 500};
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"since before the page was there", [&] { router.StopInput(), Fingers({kThumb}), router.StartInput(); }},
        {"since the window was in front last", [&] { Fingers({kThumb}), loop.SetFocus(false), loop.SetFocus(true); }},
        {"has left a dot on the last step", [&] { Fingers({kThumb}), loop.StepFor(0.1), router.FinishStroke(); }},
        {"has only landed", [&] { Fingers({kThumb}), loop.StepFor(0.4); }},
        {"has slipped", [&] { Fingers({{40, 500}}), Fingers({kThumb}), loop.StepFor(2.1); }},
        {"a palm", [&] { Fingers({kThumb, {60, 450}}), loop.StepFor(0.1); }},
        {"a palm's edge", [&] { Fingers({kThumb}), loop.StepFor(0.1); }},
    };
    for (const auto& [what, rest] : cases) {
        rest();
        std::vector<Vec2> places;
        for (const Touch& touch : Devices::Current().touches) places.push_back(touch.position + Vec2{2, 0});
        places.emplace_back(500, 700);
        Fingers(places);
        Said();
        for (Vec2& place : places) place.x += 30;
        Fingers(places);
        const std::string all = Said();
        EXPECT_TRUE(all.ends_with("down500 move530 ")) << what << ": " << all;
        Fingers({});
        Said();
    }
}

TEST_F(InputRouterTest, WhoHardlyMovesBesideAThumbDrawsOnceOneOfThemLifts) {
    for (const size_t lifted : {0, 1}) {
        Fingers({{10, 500}});
        loop.StepFor(0.4);
        Fingers({{10, 500}, {500, 300}});
        loop.StepFor(0.1);
        Fingers({{10, 500}, {510, 300}});
        Said();
        Devices::Current().touches[lifted].phase = TouchPhase::Ended;
        Step();
        EXPECT_EQ(Said(), lifted == 0 ? "up10 down500 move510 " : "cancelled down500 up510 ");
        Fingers({});
        Said();
    }
}

TEST_F(InputRouterTest, TwoFingersZoomBesideAThumb) {
    Fingers({{10, 500}});
    loop.StepFor(0.4);
    Said();
    for (int i = 0; i < 4; ++i) Fingers({{10, 500}, {500.0f - 30 * i, 300}, {600.0f + 30 * i, 300}});
    EXPECT_EQ(Said(), "up10 pinch pinch ");
}

TEST_F(InputRouterTest, WhoRestedOnlyToThinkGoesOnByMovingFirst) {
    Fingers({{100, 300}});
    loop.StepFor(0.5);
    Fingers({{100, 300}, {500, 200}});
    loop.StepFor(0.1);
    Said();
    Fingers({{130, 300}, {500, 200}});
    Fingers({{140, 300}, {500, 200}});
    EXPECT_EQ(Said(), "move130 move140 ") << "a thumb has landed meanwhile";
    Fingers({});

    Fingers({{300, 300}, {400, 300}});
    loop.StepFor(0.5);
    Fingers({{300, 300}, {400, 300}, {500, 200}});
    loop.StepFor(0.1);
    Said();
    for (int i = 1; i < 4; ++i) Fingers({{300.0f - 30 * i, 300}, {400.0f + 30 * i, 300}, {500, 200}});
    EXPECT_EQ(Said(), "pinch pinch ") << "a third finger amid a zoom";
}

TEST_F(InputRouterTest, AFingerThatThinksGoesOnAfterOthersHaveOnlyTapped) {
    for (const float drawn : {0.0f, 40.0f}) {
        const Vec2 place{100 + drawn, 300};
        Fingers({{100, 300}});
        Fingers({place});
        loop.StepFor(2.1);
        Said();
        for (int taps = 0; taps < 2; ++taps) {
            Fingers({place, {500, 200}});
            loop.StepFor(0.1);
            Devices::Current().touches[1].phase = TouchPhase::Ended;
            Step();
            const std::string all = Said();
            // What has been drawn may have left the drawer already, and would come twice.
            EXPECT_TRUE(drawn == 0 ? all.ends_with("cancelled down500 up500 ") : all.empty()) << all;
        }
        Fingers({place + Vec2{50, 0}});
        Fingers({});
        EXPECT_EQ(Said(), drawn == 0 ? "down100 move150 up150 " : "move190 up190 ") << "as one stroke";
    }
}

TEST_F(InputRouterTest, TwoFingersThatRestZoomOnAfterAThirdHasOnlyTapped) {
    Fingers({{300, 300}, {400, 300}});
    for (const float apart : {0.0f, 60.0f}) {  // before the zoom and amid it
        const std::vector<Vec2> places{{300 - apart, 300}, {400 + apart, 300}};
        loop.StepFor(2.1);
        Fingers({places[0], places[1], {900, 200}});
        loop.StepFor(0.1);
        Devices::Current().touches[2].phase = TouchPhase::Ended;
        Step();
        Said();
        for (int i = 0; i < 3; ++i) Fingers({places[0] - Vec2{20.0f * i, 0}, places[1] + Vec2{20.0f * i, 0}});
        EXPECT_EQ(Said(), "pinch pinch ");
        Fingers({{240, 300}, {460, 300}});
    }
}

TEST_F(InputRouterTest, AFingerThatLandsAsTheInputStopsHoldsNothingUp) {
    router.PrimaryUp.Subscribe(&router, [this](Vec2) { router.StopInput(); });
    Fingers({{100, 100}});
    Fingers({{140, 100}});
    Devices::Current().touches[0].phase = TouchPhase::Ended;
    Devices::Current().touches.push_back({99, TouchPhase::Began, {500, 500}, {}});
    Step();
    EXPECT_FALSE(router.HasStroke());
}

TEST_F(InputRouterTest, AThumbMayLandOneFrameBeforeTheFingerAboveIt) {
    Fingers({{300, 100}});
    Devices::Current().touches.push_back({99, TouchPhase::Began, {300, 400}, {}});
    loop.Step(0.06);
    for (int i = 1; i < 3; ++i) Fingers({{300, 100.0f - 30 * i}, {300, 400.0f + 30 * i}});
    EXPECT_EQ(Said(), "pinch pinch ");
}

TEST_F(InputRouterTest, OnlyAPalmLosesItsStrokeToAFingerAboveIt) {
    const auto landAbove = [&] {
        const Vec2 place = Devices::Current().touches[0].position;
        Fingers({place, {500, 500}});
        Fingers({place, {540, 500}});
        Fingers({});
        return Said();
    };
    Fingers({{100, 100}});
    loop.StepFor(0.1);
    EXPECT_EQ(landAbove(), "down100 cancelled down500 move540 up540 ");

    for (int i = 0; i < 8; ++i) Fingers({{100 + 2.0f * i, 100}});
    Said();
    EXPECT_EQ(landAbove(), "up114 ") << "a slow stroke goes on";

    for (int i = 0; i < 8; ++i) Fingers({{100 + 10.0f * i, 100}});
    loop.StepFor(2.1);
    Said();
    EXPECT_EQ(landAbove(), "up170 down500 move540 up540 ") << "one that rests is done";
}

TEST_F(InputRouterTest, WhoLandsBesideAStrokeStaysOutOfItUntilTheyLift) {
    const auto lift = [&](size_t finger) {
        Devices::Current().touches[finger].phase = TouchPhase::Ended;
        Step();
    };
    Fingers({{100, 100}});
    Fingers({{140, 100}});
    Fingers({{150, 100}, {500, 500}});
    Fingers({{160, 100}, {520, 500}});
    lift(0);
    EXPECT_EQ(Said(), "down100 move140 move150 move160 up160 ");
    Fingers({{540, 500}});
    Fingers({{560, 500}, {100, 200}});
    Fingers({{580, 500}, {140, 200}});
    EXPECT_EQ(Said(), "down100 move140 ");

    lift(0);
    Devices::Current().touches[0].phase = TouchPhase::Ended;  // and in the same frame the other lands again
    Fingers({});
    Fingers({{600, 500}});
    Fingers({{620, 500}});
    EXPECT_EQ(Said(), "up140 down600 move620 ");
}

TEST_F(InputRouterTest, AThumbOnUndoDoesNotTakeBackWhatIsDrawnMeanwhile) {
    int clicks = 0;
    MakeButton().Clicked.Subscribe(&router, [&] { ++clicks; });
    const auto press = [&](double before, double after) {
        Fingers({{100, 100}});
        loop.StepFor(before);
        Fingers({{100, 100}, {500, 500}});
        Fingers({{100, 100}, {540, 500}});
        Fingers({{100, 100}});
        loop.StepFor(after);
        Fingers({});
        return std::exchange(clicks, 0);
    };
    EXPECT_EQ(press(1, 0), 0);
    EXPECT_EQ(press(0, 1), 0);
    EXPECT_EQ(press(0.1, 0.1), 1) << "a tap beside a stroke counts";

    Fingers({{500, 500}});
    Fingers({{540, 500}});
    Fingers({{540, 500}, {100, 100}});
    loop.StepFor(1);
    Fingers({{580, 500}, {100, 100}});
    Fingers({{580, 500}});
    EXPECT_EQ(clicks, 0) << "nor when it lifts under the stroke";
}

TEST_F(InputRouterTest, AfterThePenFingersOnlyMoveTheView) {
    Pen({200, 200}, true);
    EXPECT_EQ(Said(), "mode pen down200 ");
    Fingers({{500, 500}, {600, 500}});
    Fingers({{500, 520}, {600, 520}});
    EXPECT_EQ(Said(), "move200 move200 ") << "the hand that rests on the screen while the pen draws";
    Pen({210, 200}, false);
    EXPECT_EQ(Said(), "up210 ");
    Fingers({{500, 540}, {600, 540}});
    Devices::Current().pen = {};
    Fingers({{500, 560}, {600, 560}});
    EXPECT_EQ(Said(), "") << "and goes on with it to the next stroke";
    Fingers({});

    for (int i = 0; i < 10; ++i) Fingers({{100.0f + 10 * i, 100}});
    Fingers({});
    EXPECT_EQ(Said(), "");
    Fingers({{100, 100}});
    loop.StepFor(1);
    Fingers({{100, 100}, {300, 400}});
    Fingers({{100, 120}, {300, 420}});
    EXPECT_EQ(Said(), "pan ");
    EXPECT_TRUE(router.WasStylusUsedForDrawing());
}

TEST_F(InputRouterTest, ThePaperStaysWhenThePensHandLifts) {
    Fingers({{500, 500}, {600, 500}});  // before the pen is near
    Pen({200, 200}, true);
    Fingers({{560, 500}, {660, 500}});
    Pen({200, 200}, false);
    Said();
    Fingers({});
    EXPECT_EQ(Said(), "");
}

TEST_F(InputRouterTest, FingersDrawAgainOnceThePenHasBeenAwayForAWhile) {
    Pen({200, 200}, true);
    Pen({200, 200}, false);
    Devices::Current().pen = {};
    loop.StepFor(9);
    Fingers({{500, 500}});
    loop.StepFor(2);
    Said();
    for (int i = 0; i < 10; ++i) Fingers({{500.0f + 10 * i, 500}});
    EXPECT_EQ(Said(), "") << "the hand has rested there since";
    Fingers({});
    Fingers({});
    Fingers({{100, 100}});
    Fingers({{110, 100}});
    EXPECT_EQ(Said(), "mode down100 move110 ");
}

TEST_F(InputRouterTest, AHandThatLiftsFromUnderAPenDrawsNothing) {
    Fingers({{300, 300}, {400, 300}});
    loop.StepFor(0.5);
    Fingers({{300, 300}, {400, 300}, {500, 200}});
    Pen({200, 500}, false);
    Devices::Current().pen = {};
    Fingers({{300, 300}, {400, 300}, {600, 200}});
    Fingers({});
    EXPECT_EQ(Said(), "");
}

// The hand that holds the pen often lands first.
TEST_F(InputRouterTest, ThePenTakesOverFromAFinger) {
    Fingers({{500, 500}});
    Fingers({{510, 500}});
    Pen({200, 200}, false);
    EXPECT_EQ(Said(), "down500 move510 cancelled ");
    Fingers({{520, 500}});
    Pen({200, 200}, true);
    Fingers({{530, 500}});
    Pen({210, 200}, false);
    EXPECT_EQ(Said(), "mode pen down200 move200 up210 ");
}

TEST_F(InputRouterTest, AStrokeIsFinishedOrCancelledNeverForgotten) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"cancelled ", [&] { loop.SetFocus(false), loop.SetFocus(true); }},
        {"cancelled ", [&] { loop.SetPaused(true), loop.SetPaused(false); }},
        {"cancelled ", [&] { router.StopInput(), router.StartInput(); }},
        {"cancelled ", [&] { controller.EnableControl(false); }},
        {"up50 ", [&] { router.FinishStroke(); }},
    };
    for (const auto& [expected, interrupt] : cases) {
        Mouse({50, 50}, true);
        Said();
        interrupt();
        EXPECT_EQ(Said(), expected);
        Mouse({60, 50}, true);
        Mouse({60, 50}, false);
        EXPECT_EQ(Said(), "") << "the rest of it is no new stroke";
    }
}

// The mouse isn't read beside pen or fingers, so nobody would see its button come up.
TEST_F(InputRouterTest, AMouseStrokeEndsWhenPenOrFingerArrive) {
    const std::function<void()> arrivals[] = {
        [&] { Pen({500, 500}, false); },
        [&] { Fingers({{500, 500}}); },
        [&] { Fingers({{500, 500}, {600, 500}}); },
    };
    for (const auto& arrive : arrivals) {
        Mouse({50, 50}, true);
        arrive();
        Mouse({60, 50}, false);
        Devices::Current().pen = {};
        Fingers({});
        Step();
        EXPECT_EQ(Said(), "down50 move50 up50 ");
    }
}

}  // namespace
}  // namespace quenrel
