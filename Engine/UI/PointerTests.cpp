/*
 * Plays fingers and the mouse through the frame loop and compares what the widgets heard with an
 * expected string. Probes log their own calls, while the buttons from MakeButton add their names
 * to the shared `clicks`, so one comparison checks order and number together. Most checks empty
 * the string with std::exchange, so that the next step starts clean. Places and pauses matter: a
 * tap near an earlier one may still be bound to the earlier widget, which is why several tests
 * wait 0.6 s or tap elsewhere.
 */
#include "Engine/Testing/UiTests.h"
#include "Engine/UI/TappedPlaces.h"

namespace quenrel {
namespace {

// Writes a word and a space for each call, so that a missing, doubled or misplaced one changes the
// string.
struct Probe : Component, IPointerTarget {
    std::string log;
    void OnPointerDown(const PointerEvent&) override { log += "down "; }
    void OnPointerUp(const PointerEvent&) override { log += "up "; }
    void OnPointerClick(const PointerEvent&) override { log += "click "; }
    void OnPointerExit(const PointerEvent&) override { log += "exit "; }
    void OnPointerCancelled() override { log += "cancelled "; }
};

class PointerTest : public UiTest {
protected:
    // The image is what catches the pointer; the probe beside it on the same node only hears of
    // it. Without the image a tap would find nothing here.
    Probe& MakeProbe(const std::string& rect) {
        Node& node = Make("Probe", rect);
        node.Add<Image>().catchesPointer = true;
        return node.Add<Probe>();
    }
};

TEST_F(PointerTest, UpAndClickComeBeforeExit) {
    Probe& probe = MakeProbe("400 200");
    Tap({960, 540});
    EXPECT_EQ(std::exchange(probe.log, ""), "down up click exit ");

    // The probe reaches from y 440 to 640, so 900 is well outside it.
    Drag({960, 540}, {960, 900});
    EXPECT_EQ(std::exchange(probe.log, ""), "down exit up ") << "left it: once out, and no click";

    // The release after the cancelling must add nothing to the log.
    Touch(TouchPhase::Began, {960, 540});
    Pointer::CancelAll();
    Touch(TouchPhase::Ended, {960, 540});
    EXPECT_EQ(std::exchange(probe.log, ""), "down cancelled ");

    Touch(TouchPhase::Began, {960, 540});
    // Switching the component off during a press counts as a cancel, and it doesn't hear the
    // release either.
    probe.SetEnabled(false);
    Touch(TouchPhase::Ended, {960, 540});
    EXPECT_EQ(std::exchange(probe.log, ""), "down cancelled ");

    probe.SetEnabled(true);
    // Two targets on one node each get the full sequence. The first log was emptied above, so the
    // two strings can be compared directly.
    Probe& guard = probe.GetNode().Add<Probe>();  // such as one that wants the finger held
    Tap({960, 540});
    EXPECT_EQ(probe.log, "down up click exit ");
    EXPECT_EQ(guard.log, probe.log);
}

TEST_F(PointerTest, ATapWithinOneFrameCounts) {
    MakeButton("Button", "200 100");
    MouseState& mouse = Devices::Current().mouse;
    mouse.position = {960, 540};
    // Both flags in one frame, as when a click is shorter than a frame. Neither may hide the
    // other.
    mouse.leftPressed = mouse.leftReleased = true;
    loop.Step();
    EXPECT_EQ(clicks, "Button ");
}

TEST_F(PointerTest, OnlyWhatCatchesThePointerStopsIt) {
    MakeButton("Button", "200 100");
    // Made after the button, so it lies on top of it and covers the whole screen.
    Node& above = Make("Above", "fill");
    Image& image = above.Add<Image>();
    Group& group = above.Add<Group>();
    Tap({960, 540});
    EXPECT_EQ(std::exchange(clicks, ""), "Button ");
    // The button spans x 860 to 1060 and y 490 to 590, so at this corner only the node above could
    // count as UI.
    EXPECT_FALSE(Pointer::IsOverUi({100, 100})) << "a stroke may start here";

    image.catchesPointer = true;
    // True only if the tap got to no button and the far corner counts as UI. Each change below
    // undoes one condition for catching the pointer and then restores it, so that a failure points
    // at that one alone.
    const auto blocks = [&] {
        Tap({960, 540});
        return std::exchange(clicks, "").empty() && Pointer::IsOverUi({100, 100});
    };
    EXPECT_TRUE(blocks());
    group.alpha = 0;
    EXPECT_FALSE(blocks());
    group.alpha = 1;
    group.catchesPointer = false;
    EXPECT_FALSE(blocks());
    group.catchesPointer = true;
    above.SetLocalScale({0, 0, 1});
    EXPECT_FALSE(blocks());
    above.SetLocalScale({1, 1, 1});
    EXPECT_TRUE(blocks());
    above.SetActive(false);
    EXPECT_FALSE(blocks());
}

// The window covers 0 to 300 both ways. Small spans 130 to 170, so a tap at 190 is beyond its edge
// but within reach. Cut spans x 250 to 450, of which the window shows only 250 to 300: 290 hits
// it, while 310 lies on the button but outside the clip.
TEST_F(PointerTest, WidgetsAreTouchedInAFingersBreadthAndNotOutsideTheirWindow) {
    Node& window = Make("Window", "left bottom 300 300");
    window.Add<Clip>();
    MakeButton("Small", "40 40", &window);
    MakeButton("Cut", "right 200 200 150 0", &window);
    Tap({150 + 40, 150});  // 20 outside
    EXPECT_EQ(std::exchange(clicks, ""), "Small ");
    Tap({290, 150});
    EXPECT_EQ(std::exchange(clicks, ""), "Cut ");
    Tap({310, 150});
    EXPECT_EQ(clicks, "");
}

TEST_F(PointerTest, SwitchedOffButtonsSwallowTaps) {
    MakeButton("Below", "400 200");
    Button& above = MakeButton("Above", "400 200");
    above.SetInteractable(false);
    Tap({960, 540});
    EXPECT_EQ(clicks, "");
    // The button itself is on again, so from here on only the group can be what stops the tap.
    above.SetInteractable(true);
    above.GetNode().Add<Group>().interactable = false;
    EXPECT_FALSE(Pointer::Reaches({960, 540}, above.GetNode()));
    Tap({960, 540});
    EXPECT_EQ(clicks, "");
}

TEST_F(PointerTest, AButtonMayDestroyItsScreenFromItsOwnClick) {
    const Ref<Button> button = MakeButton("Button", "200 100");
    button->GetNode().Add<Card>();
    // The screen goes while the pointer is still busy with this very tap. The Ref turns false when
    // the button is gone, which must be so as soon as the tap is over.
    button->Clicked.Subscribe(this, [&] { screen.Destroy(); }, 7);
    Tap({960, 540});
    EXPECT_FALSE(button);
    EXPECT_EQ(clicks, "Button ");
    loop.StepFor(0.3);
    EXPECT_FALSE(Pointer::IsOverUi({960, 540}));
}

TEST_F(PointerTest, TheHigherCanvasComesFirst) {
    MakeButton("Low", "400 200");
    Canvas& dialogs = Node::Create("Dialogs").Add<Canvas>();
    MakeButton("High", "200 100", &dialogs.GetNode());
    Tap({960, 540});
    // Long enough for the place to be free again. Sooner, the second tap would still belong to
    // High and Low would get nothing.
    loop.StepFor(0.6);
    dialogs.order = -1;
    Tap({960, 540});
    EXPECT_EQ(clicks, "High Low ");
}

// The two places are 25 pixels apart, less than the 40 units within which taps count as one place.
TEST_F(PointerTest, FurtherTapsAreForTheWidgetThatTookTheFirst) {
    constexpr Vec2 kPlace{960, 540}, kBeside{985, 540};
    Tap(kPlace);  // nothing there takes it, so it binds nothing
    Button& undo = MakeButton("Undo", "200 100");
    for (int i = 0; i < 3; ++i) Tap(kPlace);
    EXPECT_EQ(std::exchange(clicks, ""), "Undo Undo Undo ");

    Button& next = MakeButton("Next", "800 400");  // a new screen
    // Four taps 0.3 s apart last longer than the 0.6 s after Undo's own tap. What keeps them from
    // Next is that each comes within 0.35 s of the one before.
    for (int i = 0; i < 4; ++i) {
        loop.StepFor(0.3);
        EXPECT_FALSE(Pointer::Reaches(kBeside, next.GetNode()));
        Tap(kBeside);
    }
    EXPECT_EQ(clicks, "");
    // 140 pixels from the first place, so no earlier tap has a claim here.
    Tap({1100, 540});
    EXPECT_EQ(std::exchange(clicks, ""), "Next ") << "a tap elsewhere counts at once";
    loop.StepFor(0.6);
    EXPECT_TRUE(Pointer::Reaches(kBeside, next.GetNode()));
    Tap(kBeside);
    EXPECT_EQ(std::exchange(clicks, ""), "Next ");

    next.GetNode().Destroy();
    loop.StepFor(0.6);
    // Undo removes itself on its click and bares Below, which the sibling index has put beneath
    // it. The second tap finds Below but is still bound to the widget that is gone.
    undo.Clicked.Subscribe(this, [&] { undo.GetNode().Destroy(); }, 7);
    MakeButton("Below", "200 100").GetNode().SetSiblingIndex(0);
    Tap(kPlace);
    Tap(kPlace);
    EXPECT_EQ(clicks, "Undo ") << "also when it has gone";
}

TEST_F(PointerTest, AHandThatTapsSteadilyLosesOneTapOnEachNewScreen) {
    constexpr Vec2 kPlace{960, 540};
    for (int screen = 1; screen <= 3; ++screen) {
        Button& back = MakeButton("Back" + std::to_string(screen), "200 100");
        back.Clicked.Subscribe(this, [&] { back.GetNode().Destroy(); }, 7);
        // Each new one goes beneath the others, so Back1 is on top and every click bares the next.
        back.GetNode().SetSiblingIndex(0);
    }
    const auto tapSteadily = [&] {
        // With 0.5 s between taps, the second comes within 0.6 s of Back1's and is lost. The third
        // is 1 s after it and 0.5 s after the last, more than 0.35, so Back2 gets it. Five taps
        // thus make three clicks.
        for (int i = 0; i < 5; ++i) Tap(kPlace), loop.StepFor(0.5);
        return std::exchange(clicks, "");
    };
    EXPECT_EQ(tapSteadily(), "Back1 Back2 Back3 ");

    Button& open = MakeButton("Open", "200 100");
    // For a Deliberate widget the last tap binds for 0.6 s instead of 0.35, so a tap every 0.5 s
    // renews the wait and Delete stays out of reach.
    open.Clicked.Subscribe(this, [&] { MakeButton("Delete", "200 100").GetNode().Add<Deliberate>(); }, 7);
    loop.StepFor(0.6);
    EXPECT_EQ(tapSteadily(), "Open ") << "what is gone for good needs a pause";
    // Together with the 0.5 s after the last tap this makes 0.7 s, enough for Delete.
    loop.StepFor(0.2);
    Tap(kPlace);
    EXPECT_EQ(clicks, "Delete ");
}

TEST_F(PointerTest, AThumbAtRestLeavesItsWidgetToTheOtherHand) {
    struct Handle : Component, IDragTarget {};  // such as a slider's, which any movement drags
    Probe& probe = MakeProbe("400 200");
    const auto tapBesideAThumb = [&](double seconds) {
        // The word `struct` is needed, since the fixture's function Touch hides the type of that
        // name.
        std::vector<struct Touch>& touches = Devices::Current().touches;
        touches = {{2, TouchPhase::Began, {800, 540}}};
        // The thumb goes down first and then moves by 2 pixels, too little to be meant but enough
        // for a widget that any movement drags.
        loop.Step();
        touches = {{2, TouchPhase::Moved, {802, 540}}};
        loop.StepFor(seconds);
        touches.push_back({1, TouchPhase::Began, {1000, 540}});
        loop.Step();
        touches[1].phase = TouchPhase::Ended;
        loop.Step();
        touches.clear();
        loop.Step();
        return std::exchange(probe.log, "");
    };
    // The first round has no drag target on the node, the second has one, and both must give the
    // same logs. After 0.2 s the second finger gets no press of its own; after 0.6 s the thumb's
    // press is cancelled and the other finger makes a whole tap.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(tapBesideAThumb(0.2), "down cancelled ") << "one finger at a time";
        EXPECT_EQ(tapBesideAThumb(0.6), "down cancelled down up click exit ");
        probe.GetNode().Add<Handle>();
    }
}

TEST_F(PointerTest, AScreenThatComesUnderTheFingerIsNotTappedByItsNextTap) {
    Button& held = MakeButton("Held", "200 100");
    Touch(TouchPhase::Began, {960, 540});
    // Held loses its press here, so it gets no click from the release. New lies at the same place,
    // and the tap that follows at once must not reach it.
    held.GetNode().SetActive(false);  // as after a second, when it counts
    MakeButton("New", "200 100");
    loop.StepFor(0);
    Touch(TouchPhase::Ended, {960, 540});
    Tap({960, 540});
    EXPECT_EQ(clicks, "");
}

TEST_F(PointerTest, CardsSinkWhileTheyArePressed) {
    Card& card = MakeButton("Button", "200 100").GetNode().Add<Card>();
    Touch(TouchPhase::Began, {960, 540});
    for (int i = 0; i < 6; ++i) Touch(TouchPhase::Stationary, {960, 540});
    EXPECT_EQ(card.pressed, 1);
    Touch(TouchPhase::Ended, {960, 540});
    float least = 1;
    // The lowest value is kept frame by frame, because the swing below 0 is over by the time the
    // card has come to rest.
    for (int i = 0; i < 20; ++i) loop.Step(), least = std::min(least, card.pressed);
    EXPECT_LT(least, 0) << "it springs a little beyond";
    EXPECT_EQ(card.pressed, 0);
}

}  // namespace
}  // namespace quenrel
