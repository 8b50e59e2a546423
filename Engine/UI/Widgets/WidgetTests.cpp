/*
 * Tries the widgets from outside: a template is written as XML, loaded and instantiated, then
 * fingers, keys and typed text are played to it while the loop steps. What is checked are values,
 * events and positions, so the numbers follow from the rectangles in each template. The second
 * half shares one list, whose view is 600 high and whose content is 2000, which leaves 1400 to
 * scroll.
 */
#include "Engine/Base/Text.h"
#include "Engine/Data/Resources.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Testing/TimedFingers.h"
#include "Engine/Testing/UiTests.h"
#include "Engine/UI/Motion.h"
#include "Engine/UI/UiTypes.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

class WidgetTest : public UiTest {
protected:
    WidgetTest() { AddUiTypes(); }

    // The template goes through a real file, as Template::Load finds it by name in the folder just
    // opened.
    Node& Load(const std::string& xml) {
        Files::WriteAtomically(_folder / "Made.xml", xml, Survives::Kill);
        Resources::Open(_folder);
        return Template::Load("Made")->Instantiate(&screen);
    }
    // The text is there for exactly one step; left in place, the next step would type it again.
    void Type(const std::string& text) {
        Devices::Current().typed = text;
        loop.Step();
        Devices::Current().typed.clear();
    }
    // Mind the order: shift comes first here, but control comes first in the key itself.
    void Press(int code, bool shift = false, bool control = false) {
        Devices::Current().keys = {{code, control, shift}};
        loop.Step();
        Devices::Current().keys.clear();
    }

private:
    TemporaryFolder _folder;
};

TEST_F(WidgetTest, ASliderFollowsTheFingerAndTellsOfRealChangesOnly) {
    // The track is inset by 50 and reaches from 150 to 450 on the screen, 300 long. The value of
    // 99 is brought down to 20 on loading.
    Node& node = Load(R"(<node rect="left bottom 100 400 100 100">
        <Slider direction="BottomToTop" min="10" max="20" value="99" wholeNumbers="true" fill=""/>
        <node rect="fill 0 50"><node name="Handle" rect="90 90"/></node></node>)");
    Slider& slider = *node.Get<Slider>();
    std::vector<float> values;
    slider.Changed.Subscribe(this, [&](float value) { values.push_back(value); });
    EXPECT_EQ(slider.Value(), 20);
    Tap({150, 300});  // the middle of its way
    EXPECT_THAT(std::exchange(values, {}), ElementsAre(15));
    // The handle stands at 0.5 and is taken at 0.6, so the grip is 0.1. The press itself sets 15
    // once more and tells nothing.
    Drag({150, 330}, {150, 1000});  // the handle is held off its middle, and stays so
    EXPECT_THAT(std::exchange(values, {}), ElementsAre(17, 19, 20));
    // Already 20, so nothing is told. Then 1.5 becomes 2 and is raised to 10, the new range lifts
    // that to 12 in silence, and 16.5 is rounded to 16.
    slider.SetValue(20);
    slider.SetValue(1.5f);
    slider.SetRange(12, 18);
    slider.SetValue(16.5f);
    EXPECT_THAT(values, ElementsAre(10, 16)) << "a new range keeps quiet, and halves go to the even side";
    slider.SetInteractable(false);
    Tap({150, 500});
    EXPECT_EQ(slider.Value(), 16);
}

TEST_F(WidgetTest, AProgressBarLetsStrokesBeginBelowIt) {
    // An empty handle leaves the slider without one, so it is only a bar. A quarter of 400 is 100,
    // and three quarters are 300.
    Node& node = Load(R"(<node rect="400 40"><Slider handle="" value="0.25"/><node name="Fill"/></node>)");
    loop.Step();
    EXPECT_FALSE(Pointer::IsOverUi({960, 540}));
    const Rectangle& fill = *Rectangle::Of(*node.FindChild("Fill"));
    EXPECT_EQ(fill.Size().x, 100);
    ValueTo(*node.Get<Slider>(), 0.75f, 0.5f);
    // A little longer than the half second of the animation, so that it has surely ended.
    loop.StepFor(0.6);
    EXPECT_EQ(fill.Size().x, 300);
}

TEST_F(WidgetTest, ATogglesMarkShowsWhatItIs) {
    Node& node = Load(R"(<node rect="100 100"><Toggle isOn="true"/><node name="Mark"/></node>)");
    Toggle& toggle = *node.Get<Toggle>();
    std::vector<bool> values;
    toggle.Changed.Subscribe(this, [&](bool on) { values.push_back(on); });
    EXPECT_TRUE(node.FindChild("Mark")->IsActive());
    Tap({960, 540});
    EXPECT_FALSE(node.FindChild("Mark")->IsActive());
    // Brings the toggle back on unheard; that is why two changes to false follow each other in the
    // record.
    toggle.SetSilently(true);
    toggle.Set(false);
    EXPECT_THAT(values, ElementsAre(false, false));
}

TEST_F(WidgetTest, TextIsTypedCutAndSelected) {
    Node& node = Load(R"(<node rect="600 100"><InputField characterLimit="9"/>
        <node name="Label"><Label size="40"/></node><node name="Placeholder"><Label text="JQ-C5KB27"/></node></node>)");
    InputField& field = *node.Get<InputField>();
    // Nothing has the focus yet, so the letters go nowhere.
    Type("ignored");
    EXPECT_EQ(field.GetText(), "");
    Tap({960, 540});
    EXPECT_TRUE(field.IsFocused());
    EXPECT_TRUE(field.Placeholder()->GetNode().IsActive());

    // A handler may shorten what was pasted before the limit cuts it.
    field.Changed.Subscribe(this, [&](const std::string& text) {
        if (text.find(' ') != std::string::npos) field.SetSilently(ReplaceAll(text, " ", ""));
    });
    // Seventeen characters with the blanks, nine without, which is just the limit. Were it cut
    // first, the end of the code would be lost.
    Type("J Q - C 5 K B 2 7");
    EXPECT_EQ(field.GetText(), "JQ-C5KB27");
    EXPECT_FALSE(field.Placeholder()->GetNode().IsActive());
    Type("x");
    EXPECT_EQ(field.GetText(), "JQ-C5KB27");

    constexpr int kBackspace = 8, kHome = 0x4000004A, kRight = 0x4000004F, kEnter = 13;
    // Control and A select everything, so what is typed next replaces the old text.
    Press('a', false, true);
    // Nine letters but thirteen bytes in UTF-8: the limit counts letters, and Backspace takes a
    // whole one.
    Type("žluťoučký");
    Press(kBackspace);
    Press(kHome);
    // Shift selects the first letter on the way, and the capital replaces it.
    Press(kRight, true);
    Type("Ž");
    EXPECT_EQ(field.GetText(), "Žluťoučk");

    std::string submitted;
    field.Submitted.Subscribe(this, [&](const std::string& text) { submitted = text; });
    Press(kEnter);
    EXPECT_EQ(submitted, "Žluťoučk");
    EXPECT_FALSE(field.IsFocused());
    field.Focus();
    // A tap outside the field takes the focus away, as Enter did before.
    Tap({100, 100});
    EXPECT_FALSE(field.IsFocused());
}

TEST_F(WidgetTest, WordsAreSelectedCopiedAndCut) {
    InputField& field = *Load(R"(<node rect="600 100"><InputField text="little red fox" placeholder=""/>
        <node name="Label"><Label align="Left"/></node></node>)")
                             .Get<InputField>();
    std::vector<std::string> copied;
    Devices::Current().copy = [&](const std::string& text) { copied.push_back(text); };
    constexpr int kLeft = 0x40000050, kBackspace = 8;
    Tap({1250, 540});  // behind the last letter
    // Nothing is selected yet, so nothing is copied; the record below begins with "fox".
    Press('c', false, true);
    // Control goes by words and shift selects: "fox" is cut, then Backspace with control takes
    // "red " as a whole.
    Press(kLeft, true, true);
    Press('x', false, true);
    Press(kBackspace, false, true);
    EXPECT_EQ(field.GetText(), "little ");
    // Two taps on one spot select the word there, here together with the blank behind it.
    Tap({662, 540});
    Tap({662, 540});
    Press('c', false, true);
    EXPECT_THAT(copied, ElementsAre("fox", "little "));
    // The function refers to a local vector, so it must not stay in the devices after the test.
    Devices::Current().copy = nullptr;
}

TEST_F(WidgetTest, TheCaretStandsBehindTheLastLetterInEveryScript) {
    Label& label = *Load(R"(<node rect="600 100"><Label/></node>)").Get<Label>();
    // From the caret before the first letter to the one behind the last. The difference drops out
    // where the line stands; it is negative when the text runs to the left.
    const auto widthOf = [&](const std::string& text) {
        label.SetText(text);
        return label.CaretAt(text.size()) - label.CaretAt(0);
    };
    // In the mixed text the last Arabic letter ends up right beside "room", so the caret stands
    // about where the Latin part ends.
    const float latin = widthOf("room"), arabic = widthOf("غرفة"), both = widthOf("roomغرفة");
    EXPECT_GT(latin, 50);
    EXPECT_LT(arabic, -50);
    EXPECT_NEAR(both, latin, 5) << "where the next Arabic letter pushes the others to the right";
}

TEST_F(WidgetTest, ADropdownOpensItsListOverEverything) {
    Node& node = Load(R"(<node rect="left bottom 300 80 100 500"><Dropdown rows=""/><Label/>
        <node name="Label"><Label/></node>
        <node name="List" rect="bottom 300 240 0 -240"><RowLayout vertical="true"/></node>
        <template name="Row" rect="300 80"><Button/><Label/></template></node>)");
    // Lies from 100 to 500, under the open list, which covers 260 to 500. A tap that went through
    // the list would show up in clicks.
    MakeButton("Below", "left bottom 300 400 100 100");
    Dropdown& dropdown = *node.Get<Dropdown>();
    std::vector<int> chosen;
    dropdown.Changed.Subscribe(this, [&](int index) { chosen.push_back(index); });
    dropdown.SetOptions({"Europe", "Asia", "Africa"});
    Tap({250, 540});
    loop.Step();
    // Rows are 80 high and the first has its middle at 460, so the third has it at 300.
    Tap({250, 460 - 160});  // the third row
    EXPECT_THAT(chosen, ElementsAre(2));
    EXPECT_EQ(node.FindChild("Label")->Get<Label>()->GetText(), "Africa");
    Tap({250, 540});
    loop.Step();
    Tap({1500, 100});  // elsewhere: it only closes
    // The same height as the third row: with the list closed, the button below gets the tap.
    Tap({200, 300});
    EXPECT_EQ(clicks, "Below ");
    EXPECT_THAT(chosen, ElementsAre(2));
}

// --- lists ---------------------------------------------------------------------------------------------------------

class ListTest : public WidgetTest {
protected:
    ListTest()
        : list(Load(R"(<node rect="left bottom 400 600"><ScrollView edge="#232B7A"/>
            <node name="Viewport"><node name="Content" rect="top wide 0 2000"/></node></node>)")),
          view(*list.Get<ScrollView>()),
          content(*view.Content()) {
        loop.Step();
    }
    // The content hangs from its top, so its anchored position is the distance scrolled; it is
    // negative beyond the upper end.
    float Offset() const { return content.AnchoredPosition().y; }

    // Initialised in this order: view is found on list, and content through view.
    Node& list;
    ScrollView& view;
    Rectangle& content;
};

TEST_F(ListTest, NobodyTapsATileThatIsCovered) {
    MakeButton("Tile", "top 400 600", &content.GetNode());
    MakeButton("Beside", "right 400 600");
    Node& cover = Make("Cover", "fill");
    cover.Add<Cover>();
    Tap({200, 500});
    Tap({1720, 540});
    EXPECT_EQ(clicks, "Beside ");
    EXPECT_FALSE(Pointer::IsOverUi({960, 540})) << "a stroke may start there";
    cover.SetActive(false);
    // Pressed while the tile was free and let go after the cover came; such a tap still counts.
    Touch(TouchPhase::Began, {200, 500});
    cover.SetActive(true);
    Touch(TouchPhase::Ended, {200, 500});
    EXPECT_EQ(clicks, "Beside Tile ") << "it came while the finger was down";
    // The cover is on again, yet the list beneath it can be dragged.
    Drag({200, 300}, {200, 400});
    EXPECT_GT(Offset(), 0);
}

TEST_F(ListTest, AButtonGivesItsDragToTheList) {
    MakeButton("Tile", "top 400 200", &content.GetNode());
    Drag({200, 500}, {200, 515});
    EXPECT_EQ(std::exchange(clicks, ""), "Tile ") << "a finger is never quite still";
    // TakesDrag refuses a sideways way in a list that is only vertical, so the button keeps its
    // press.
    Drag({200, 500}, {300, 500});
    EXPECT_EQ(std::exchange(clicks, ""), "Tile ") << "sideways there is nothing to scroll";
    Drag({200, 450}, {200, 550});
    EXPECT_EQ(clicks, "");
    EXPECT_GT(Offset(), 50);
}

TEST_F(ListTest, GlidesOnAndATouchStopsIt) {
    MakeButton("Tile", "fill", &content.GetNode());
    Drag({200, 100}, {200, 300}, 5);
    const float let = Offset();
    loop.StepFor(0.1);
    EXPECT_GT(Offset(), let + 50);
    // OnDragPressed finds the list faster than kFast, stops it and reports so. The second tap
    // finds it at rest and presses.
    Tap({200, 300});
    const float stopped = Offset();
    loop.StepFor(0.5);
    EXPECT_EQ(Offset(), stopped);
    EXPECT_EQ(clicks, "") << "the tap that stops it presses nothing";
    Tap({200, 300});
    EXPECT_EQ(clicks, "Tile ");
}

TEST_F(ListTest, FliesOnlyWhenItIsThrownHoweverLongTheFramesAre) {
    Devices::Current() = {};
    for (const std::vector<double>& frames : TimedFingers::AllFrames()) {
        const TimedFingers fingers{loop, frames};
        // Every set of frame lengths starts from the top again.
        view.SetVerticalPosition(1);
        fingers.Draw(0.6, {[](double t) {  // held still for a while, it rolls a little as it lifts
                         // Moves 60 units in 0.2 seconds, rests, and shifts by 2 just before the
                         // end. That is too slow at letting go to count as a throw.
                         return Vec2{200, 200 + 300 * static_cast<float>(std::min(t, 0.2)) + (t > 0.58 ? 2.0f : 0.0f)};
                     }});
        const float held = Offset();
        loop.StepFor(1);
        EXPECT_EQ(Offset(), held);

        // The finger itself moves 200 at 1000 units a second. A glide that keeps a tenth of its
        // speed each second adds about 1000 / ln 10 = 434, hence some 600 in all.
        fingers.Draw(0.2, {[](double t) { return Vec2{200, 200 + 1000 * static_cast<float>(t)}; }});
        loop.StepFor(2);
        EXPECT_NEAR(Offset(), held + 600, 150) << frames[0];
    }
}

TEST_F(ListTest, ItsEndsGiveWayAndSpringBack) {
    Touch(TouchPhase::Began, {200, 500});
    Touch(TouchPhase::Moved, {200, 400});
    // A full 400 past the end would show as (1 - 1 / (400 * 0.55 / 600 + 1)) * 600, about 161.
    Touch(TouchPhase::Moved, {200, 100});
    EXPECT_LT(Offset(), -50);
    EXPECT_GT(Offset(), -250) << "the content lags behind the finger";
    const float thrown = Offset();
    Touch(TouchPhase::Ended, {200, 100});
    EXPECT_GT(Offset(), thrown) << "and goes no farther by itself";
    loop.StepFor(1.5);
    EXPECT_EQ(Offset(), 0);
    // Stands at 0.7 * 1400 = 980, so the throw of 400 comes close to the end and the glide runs
    // past it.
    view.SetVerticalPosition(0.3f);
    Drag({200, 100}, {200, 500}, 3);
    float farthest = 0;
    // Long frames are the hard case, as one step could carry far. Glide stops at 1400 + 100 and
    // springs back within the same step, so 1500 itself is not seen.
    for (int i = 0; i < 20; ++i) loop.Step(0.06), farthest = std::max(farthest, Offset());
    EXPECT_GT(farthest, 1401);
    EXPECT_LT(farthest, 1500) << "nor does a hard throw";
    loop.StepFor(2);
    EXPECT_EQ(Offset(), 1400);
    EXPECT_EQ(view.VerticalPosition(), 0);
}

TEST_F(ListTest, KeepsItsPlaceWhenItsContentIsMadeAnew) {
    view.SetVerticalPosition(0.5f);
    loop.Step();
    // Empty for a moment between two frames. The list looks at its room once a frame, so it does
    // not notice and stays at 700.
    content.SetSizeDelta({0, 0});
    content.SetSizeDelta({0, 2600});
    loop.Step();
    EXPECT_EQ(Offset(), 700);
    // The room is now 1000 - 600 = 400, less than the 700 scrolled.
    content.SetSizeDelta({0, 1000});
    loop.Step();
    EXPECT_EQ(Offset(), 400) << "what has become shorter shows its end";
}

TEST_F(ListTest, BringsWhatIsOutOfSightIntoItsMiddle) {
    const auto tileAt = [this](const char* place) -> Rectangle& {
        return *Rectangle::Of(MakeButton("Tile", place, &content.GetNode()).GetNode());
    };
    // Each offset builds on the one before. The first tile is in view already; the second has its
    // middle at 950, less half the view gives 650; the third is in view from there; the last would
    // need 1650 and is held at 1400.
    const std::pair<const char*, float> tiles[] = {
        {"top 400 100 0 -400", 0}, {"top 400 100 0 -900", 650}, {"top 400 100 0 -1100", 650}, {"bottom 400 100", 1400}};
    for (const auto& [place, offset] : tiles) {
        view.Reveal(tileAt(place));
        loop.Step();
        EXPECT_EQ(Offset(), offset) << place;
    }
}

TEST_F(ListTest, ShowsItsEdgeOnlyWhileSomethingIsBeyondIt) {
    const Image& edge = *list.FindBelow("Edge")->Get<Image>();
    // At 1 the list is at its top and nothing is hidden above. At 0.5 it has gone 700, far beyond
    // the 24 units in which the edge appears.
    for (const auto& [position, alpha] : {std::pair{1.0f, 0.0f}, {0.5f, 1}, {0, 1}, {1, 0}}) {
        view.SetVerticalPosition(position);
        loop.Step();
        EXPECT_EQ(edge.GetColor(), kInk.WithAlpha(alpha)) << position;
    }
}

TEST_F(ListTest, WhatIsShorterMayStandInTheMiddle) {
    view.centred = true;
    // Half of what the view has left over: (600 - 200) / 2 = 200 and (600 - 300) / 2 = 150, both
    // downwards. Content as high as the view or higher begins at its top.
    for (const auto& [height, offset] : {std::pair{200.0f, -200.0f}, {600, 0}, {1000, 0}, {300, -150}}) {
        content.SetSizeDelta({0, height});
        loop.Step();
        EXPECT_EQ(Offset(), offset) << height;
    }
}

TEST_F(ListTest, TellsOfEveryWayOfScrolling) {
    int told = 0;
    float position = 1;
    view.Scrolled.Subscribe(this, [&](Vec2 at) { ++told, position = at.y; });
    // Sets the count back to zero, so that each check concerns only what came after the last.
    const auto isTold = [&] { return std::exchange(told, 0) > 0; };
    loop.StepFor(0.2);
    EXPECT_FALSE(isTold());
    view.SetVerticalPosition(0.5f);
    loop.Step();
    EXPECT_TRUE(isTold());
    EXPECT_EQ(position, 0.5f);
    // Moved behind the view's back: it compares the offset each frame and tells of this too.
    content.SetAnchoredPosition({0, 100});
    loop.Step();
    EXPECT_TRUE(isTold());
    Devices::Current().mouse = {.present = true, .position = {200, 300}, .scroll = -120};
    loop.Step();
    // Cleared, or the wheel would turn again in the next step.
    Devices::Current().mouse = {};
    EXPECT_TRUE(isTold());
    EXPECT_GT(Offset(), 200);
    Drag({200, 100}, {200, 200});
    EXPECT_TRUE(isTold());
    loop.Step();
    EXPECT_TRUE(isTold()) << "gliding";
}

}  // namespace
}  // namespace quenrel
