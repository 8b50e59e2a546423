// The tools around a drawing, by themselves.
#include <gtest/gtest.h>

#include "Engine/Base/Time.h"
#include "Engine/Data/Resources.h"
#include "Engine/Graphics/GraphicsTypes.h"
#include "Engine/UI/UiTypes.h"
#include "Game/DrawScripts/DrawScriptsTypes.h"
#include "Game/Infrastructure/InfrastructureTypes.h"
#include "Game/SoloDrawing/Controls/ColorWheelPicker.h"
#include "Game/SoloDrawing/Controls/DrawHUD.h"
#include "Game/SoloDrawing/SoloDrawingTypes.h"
#include "Game/Testing/DrawingFixture.h"

namespace quenrel {
namespace {

// Each test gets its own fixture, so resources and node types are set up anew before a template is
// loaded. The tests act only through touches, pen and time, and then look at events and at nodes
// found by name.
class DrawingToolsTests : public DrawingFixture {
protected:
    DrawingToolsTests() {
        Resources::Open("Resources");
        AddGraphicsTypes();
        AddUiTypes();
        AddInfrastructureTypes();
        AddDrawScriptsTypes();
        AddSoloDrawingTypes();
    }
    // The centre of a named node, in the same coordinates that Fingers and Pen are given. The node
    // has to exist and have a Rectangle, as neither is checked.
    static Vec2 PlaceOf(const std::string& name) {
        return Rectangle::Of(*World::Current().FindNode(name))->WorldRect().Center();
    }
    // Steps whole frames until the time is up, so it relies on Step to move Time::Now along. The
    // 1e-6 keeps a rounding error in the summed frame times from costing an extra frame.
    void Hold(double seconds) {
        for (const double end = Time::Now() + seconds; Time::Now() < end - 1e-6;) Step();
    }
    // Down, halfway, there, lifted: a drag from x 0 to 100 touches at 0, 50 and 100. The point in
    // between makes it two movements instead of one jump.
    void Drag(Vec2 from, Vec2 to) {
        Fingers({from});
        Fingers({Lerp(from, to, 0.5f)});
        Fingers({to});
        Fingers({});
    }
    // The router has to be bound before the tools are used, and the one step gives them a frame
    // before a test measures where their nodes are.
    DrawHUD& OpenTools() {
        auto* tools = Template::Load("UI/GameHUD")->Instantiate<DrawHUD>();
        tools->BindInputRouter(&router);
        Step();
        return *tools;
    }
};

TEST_F(DrawingToolsTests, FingersHoldNextWhileOneDrawsWithAPen) {
    DrawHUD& tools = OpenTools();
    int confirmed = 0;
    tools.NextButtonClick.Subscribe(&tools, [&] { ++confirmed; });
    // 400 to the left is well off the button, for the pen strokes and for the finger that slides
    // away.
    const Vec2 next = PlaceOf("NextButton"), beside = next + Vec2{-400, 0};
    const auto finger = [&](double seconds) {
        Fingers({next});
        Hold(seconds);
        Fingers({});
    };
    // While no hold is required, a press is direct and confirms when it is let go, however short
    // it was.
    finger(0.1);
    EXPECT_EQ(confirmed, 1) << "nobody has used a pen yet";

    router.SwitchToStylusPreferredMode();
    finger(0.5);
    EXPECT_EQ(confirmed, 1) << "let go too early";
    // 0.97 seconds must not be enough and 1.07 must be, which closes in on the button's default of
    // 0.99.
    Fingers({next});
    Hold(0.97);
    EXPECT_EQ(confirmed, 1);
    Hold(0.1);
    EXPECT_EQ(confirmed, 2) << "while it is still held";
    // The completed hold has already reset the press, so the click that comes with lifting the
    // finger finds nothing to confirm.
    Fingers({});
    EXPECT_EQ(confirmed, 2) << "once is enough";

    Pen(next, true);
    Pen(next, false);
    EXPECT_EQ(confirmed, 3) << "a tap of the pen";
    Devices::Current().pen = {};

    // The finger stays for 1.2 seconds, longer than a hold takes, so only the pen that came down
    // beside it can have stopped the confirmation.
    Fingers({next});
    Pen(beside, true);
    Hold(1.2);
    Pen(beside, false);
    Fingers({});
    EXPECT_EQ(confirmed, 3) << "the pen draws: that was the hand resting on the screen";
    Devices::Current().pen = {};

    // Leaving the button ends the press, and sliding back doesn't begin another: that takes a new
    // touch. So even 1.2 more seconds on the button count for nothing.
    Fingers({next});
    Fingers({beside});
    Fingers({next});
    Hold(1.2);
    Fingers({});
    EXPECT_EQ(confirmed, 3) << "slid off the button";
}

TEST_F(DrawingToolsTests, TheEyedropperTakesAColourOnlyFarFromWhereItWas) {
    DrawHUD& tools = OpenTools();
    std::string said;
    Vec2 tip;
    // Makes a handler for each event that appends its word and keeps the tip. Comparing the whole
    // string checks the order too, and that nothing was raised twice.
    const auto say = [&](const char* word) { return [&, word](Vec2 at) { said += word, tip = at; }; };
    tools.EyedropperDragStarted.Subscribe(&tools, say("start "));
    tools.EyedropperCancelled.Subscribe(&tools, say("cancel "));
    tools.EyedropperApplied.Subscribe(&tools, say("apply "));
    const Vec2 home = PlaceOf("EyedropperDragHandle"), icon = PlaceOf("VisualRoot");
    // 79 to the side still cancels and 90 applies, so the limit lies between them. The other three
    // places are all far from home, and there only the progress bar makes the difference.
    for (const auto& [to, wanted] : {std::pair{home + Vec2{79, 0}, "start cancel "},
                                     {home + Vec2{90, 0}, "start apply "},
                                     {Vec2{960, 1060}, "start cancel "},  // on top of the progress
                                     {Vec2{600, 1060}, "start apply "},   // and beside it
                                     {Vec2{960, 500}, "start apply "}}) {
        said.clear();
        Drag(home, to);
        EXPECT_EQ(said, wanted) << to.x << ' ' << to.y;
        EXPECT_LT(tip.x, to.x) << "the finger must not cover it";
        EXPECT_LT(tip.y, to.y);
        // The way back takes 0.22 seconds by default, so 0.3 is enough for it to end. The next
        // round starts from the same home.
        Hold(0.3);
        EXPECT_EQ(PlaceOf("VisualRoot"), icon) << "back on its button";
    }
}

TEST_F(DrawingToolsTests, TheEyedropperSaysWhereItsTipIsSeen) {
    // Mirrored comes first, so that the static switch is off again when the test is over.
    for (const bool isMirrored : {true, false}) {
        Rectangle::SetMirrored(isMirrored);
        DrawHUD& tools = OpenTools();
        Vec2 tip;
        tools.EyedropperDragged.Subscribe(&tools, [&](Vec2 at) { tip = at; });
        const Vec2 home = PlaceOf("EyedropperDragHandle");
        Drag(home, {1400, 600});
        // The drag before has just ended and the picture is still away from its place. Taking its
        // position now as the new home would put both the grip and the tip off.
        Fingers({home});  // caught on its way back
        Fingers({{960, 400}});
        Fingers({{960, 500}});
        // Lets the tilt from the last movement play out, as the corner of the picture is measured
        // to within one unit.
        Hold(0.2);
        const Rectangle& picture = *Rectangle::Of(*World::Current().FindNode("VisualRoot"));
        EXPECT_LT(Distance(tip, picture.WorldRect().Min()), 1) << isMirrored;
        Fingers({});
        // Lifting the finger must not move the picture at once: the handle waits for the end of
        // the frame before it sends it home.
        EXPECT_LT(Distance(tip, picture.WorldRect().Min()), 1) << "its colour is read once this frame is drawn";
        // The next round opens the tools again and finds nodes by name, so the old ones with the
        // same names have to go.
        tools.GetNode().Destroy();
    }
}

TEST_F(DrawingToolsTests, TheOtherHandTakesTheEyedropperFromAThumbThatRestsOnIt) {
    OpenTools();
    const Vec2 home = PlaceOf("EyedropperDragHandle"), icon = PlaceOf("VisualRoot"), way{500, 300};
    // The thumb moves only 10 from where it came down, which is a drag already but goes nowhere.
    const Vec2 thumb = home + Vec2{10, 0};
    Fingers({home});
    Fingers({thumb});
    Hold(0.6);
    Fingers({thumb, home});
    // Only the second finger moves, by (500, 300). The picture ends up that far from its place, so
    // it follows this finger and not the thumb.
    Fingers({thumb, home + way});
    Hold(0.3);
    EXPECT_LT(Distance(PlaceOf("VisualRoot"), icon + way), 50);  // it is tilted
    // The thumb is still down, yet the picture goes home and stays there: the drag isn't handed
    // back to it.
    Fingers({thumb});
    Hold(0.3);
    EXPECT_EQ(PlaceOf("VisualRoot"), icon);
}

TEST_F(DrawingToolsTests, ADragThatBreaksOffLeavesTheColourAsItWas) {
    DrawHUD& tools = OpenTools();
    tools.UpdateLineColor(kInk);
    Hold(0.5);
    const Vec2 home = PlaceOf("EyedropperDragHandle");
    Fingers({home});
    Fingers({home + Vec2{600, 300}});
    // Stands in for the colour read under the tip, so that the handle shows something other than
    // the ink when the drag breaks off.
    tools.PreviewEyedropperColor({1, 0, 0});
    Hold(0.2);
    const Card& handle = *World::Current().FindNode("HandleImage")->Get<Card>();
    EXPECT_EQ(handle.paint, (Color{1, 0, 0}));
    // The finger is still down here. The handle reports the place where the drag started as its
    // end, so the long way it went doesn't count as a choice.
    Pointer::CancelAll();
    Hold(0.2);
    EXPECT_EQ(handle.paint, kInk);
    Fingers({});
}

TEST_F(DrawingToolsTests, TheWidthBarSpeaksOnlyForThePlayer) {
    DrawHUD& tools = OpenTools();
    std::vector<float> said;
    tools.LineWidthChanged.Subscribe(&tools, [&](float width) { said.push_back(width); });
    tools.ConfigureLineWidthBar({1, 3, true});
    // 9 is beyond the bar's upper end, so it shows 3. A width set by code is not reported, neither
    // when it is set nor while the bar gets there.
    tools.UpdateLineWidth(9);
    Hold(0.6);
    auto& bar = *World::Current().FindNode("LineWidthBar")->Get<Slider>();
    EXPECT_EQ(bar.Value(), 3);
    EXPECT_TRUE(said.empty());

    const Rect track = Rectangle::Of(*bar.GetNode().FindBelow("Track"))->WorldRect();
    // With 1 at track.y and 3 at the other end, the press at 0.45 means 1.9 and gives 2. Halfway,
    // 0.225 means 1.45 and gives 1. The end is 1 as well, so there is no third report.
    Drag({track.Center().x, track.y + 0.45f * track.height}, {track.Center().x, track.y});
    EXPECT_EQ(said, (std::vector<float>{2, 1}));
}

TEST_F(DrawingToolsTests, TheColourWheelAnswersOnceToTheDie) {
    Template::Load("UI/Dialogs/ColorPickerDialog")->Instantiate(&Node::Create("Screen").Add<Canvas>().GetNode());
    auto& wheel = *World::Current().Find<ColorWheelPicker>();
    Step();
    std::vector<Color> said;
    wheel.onColorChanged.Subscribe(&wheel, [&](Color color) { said.push_back(color); });

    // Grey has no saturation, so its marker belongs in the middle of the wheel.
    wheel.SetColor({0.5f, 0.5f, 0.5f}, false);
    const Vec2 middle = PlaceOf("ColorWheelImage");
    const float radius = Rectangle::Of(*World::Current().FindNode("ColorWheelImage"))->WorldRect().width / 2;
    EXPECT_LT(Distance(PlaceOf("WheelMarker"), middle), 1);
    wheel.SetColor(kWhite, false);
    // Twice the radius is far outside the wheel. The direction is a hue of 270 degrees, taken at
    // full saturation and with the brightness of white: red 127.5 rounds to 128, blue is 255.
    Drag(middle, middle + Vec2{0, -2 * radius});
    EXPECT_EQ(Rgba8::From(wheel.CurrentColor()), (Rgba8{128, 0, 255, 255})) << "outside only the direction counts";

    // The strongest channel of this ink is 7A, which is 122. The wheel keeps that brightness, so
    // pure red comes out as 122, 0, 0.
    const Color ink = *ParseColor("#232B7A");
    wheel.SetColor(ink, false);
    Drag(middle, middle + Vec2{radius, 0});
    EXPECT_EQ(Rgba8::From(wheel.CurrentColor()), (Rgba8{122, 0, 0, 255})) << "as dark as what the player had chosen";
    // The same ink and the same drag as before, so the change from 122 to 255 comes from
    // BrightenFirstPick alone.
    wheel.SetColor(ink, false);
    wheel.BrightenFirstPick();
    Drag(middle, middle + Vec2{radius, 0});
    EXPECT_EQ(Rgba8::From(wheel.CurrentColor()), (Rgba8{255, 0, 0, 255}));

    said.clear();
    wheel.RandomizeColor();
    // The die is still rolling after 1.9 seconds and done by 2.1. In between, neither a colour set
    // by code nor a drag may raise the event, and the apply button is locked.
    Hold(1.9);
    wheel.SetColor(kWhite);
    Drag(middle, middle + Vec2{10, 0});
    EXPECT_TRUE(said.empty());
    EXPECT_FALSE(World::Current().FindNode("ApplyButton")->Get<Button>()->IsInteractable());
    Hold(0.2);
    // One entry, equal to the wheel's colour: the event comes once, at the end, and not for the
    // colours shown on the way.
    EXPECT_EQ(said, std::vector{wheel.CurrentColor()});
    EXPECT_TRUE(World::Current().FindNode("ApplyButton")->Get<Button>()->IsInteractable());
}

}  // namespace
}  // namespace quenrel
