/*
 * Writes small XML files to a temporary folder, makes nodes from them and checks fields, layers,
 * searches and log lines. Lamp, BrightLamp and Screen are the components that the XML names, and
 * the fixture registers them before each test. Make writes, loads and instantiates in one go,
 * while Write leaves the loading to the test. Styles have to be written before the first template
 * that uses them is read, since they are kept from then on.
 */
#include "Engine/Scene/Template.h"

#include <gmock/gmock.h>

#include "Engine/Base/Log.h"
#include "Engine/Data/Resources.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Scene/ComponentTypes.h"
#include "Engine/Testing/TestWorld.h"

namespace quenrel {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Lamp : public Component {
public:
    enum class Kind { Desk, Wall };
    Kind kind = Kind::Desk;
    Color color;
    std::vector<int> steps;
    FIELDS(kind, color, steps, _power)
    float Power() const { return _power; }

private:
    float _power = 1;
};

// Has no fields of its own: power comes from Lamp's list, and whoever asks for a Lamp accepts it
// as well.
class BrightLamp : public Lamp {};

class Screen : public Component {
public:
    std::string title = "none";
    FIELDS(title, _nextLamp, _box, _tabs, _row, _missing)

    void OnCreated() override { sawLampOnCreated = _nextLamp && _nextLamp->Power() == 5; }

    // True needs both the link to NextLamp and that lamp's own power of 5 to be in place when
    // OnCreated runs, so linking after waking would show here.
    bool sawLampOnCreated = false;
    Ref<Lamp> _nextLamp;
    Ref<Node> _box;
    std::vector<Ref<Lamp>> _tabs;
    TemplateRef _row;
    // None of the templates here has a node called Missing, so this stays none unless an attribute
    // names another node.
    Ref<Node> _missing;
};

class TemplateTest : public TestWorld {
protected:
    TemplateTest() {
        ComponentTypes::Add<Lamp>("Lamp");
        ComponentTypes::Add<BrightLamp>("BrightLamp");
        ComponentTypes::Add<Screen>("Screen");
    }
    void Write(const std::string& key, const std::string& xml) {
        Files::WriteAtomically(_folder / (key + ".xml"), xml, Survives::Kill);
        Resources::Open(_folder);
    }
    Node& Make(const std::string& xml, Node* parent = nullptr) {
        // A new key each time, since a known key would be answered from the cache. The count
        // starts at 0 in each test, so messages can be expected to name Made0.xml.
        const std::string key = "Made" + std::to_string(_made++);
        Write(key, xml);
        return Template::Load(key)->Instantiate(parent);
    }

    TemporaryFolder _folder;
    int _made = 0;
};

TEST_F(TemplateTest, FieldsAreFilledBeforeAnythingWakes) {
    Node& root = Make(R"(<node name="HUD"><Screen title="Hello"/>
        <node name="Deep"><node name="NextLamp" position="1 2" rotation="90" scale="2"><Lamp power="5" kind="Wall"
            color="#FF0000" steps="1, 2,3"/></node></node>
        <node name="Tabs"><node><Lamp power="1"/></node><node/><node><BrightLamp power="2"/></node></node>
        <node name="Box" active="false"/>
    </node>)");
    const Screen& screen = *root.Get<Screen>();
    EXPECT_EQ(screen.title, "Hello");
    EXPECT_TRUE(screen.sawLampOnCreated);
    EXPECT_EQ(screen._nextLamp->kind, Lamp::Kind::Wall);
    EXPECT_EQ(screen._nextLamp->color, (Color{1, 0, 0, 1}));
    EXPECT_THAT(screen._nextLamp->steps, ElementsAre(1, 2, 3));
    // (1, 0, 0) is doubled to (2, 0, 0), turned by 90 to (0, 2, 0) and moved by (1, 2) to (1, 4),
    // so position, rotation and scale all have to arrive.
    EXPECT_NEAR(screen._nextLamp->GetNode().WorldPoint({1, 0, 0}).y, 4, 1e-5);
    EXPECT_FALSE(screen._box->IsActive());
    // Tabs has three children, but the middle one has no Lamp and is left out; the BrightLamp
    // counts as one.
    ASSERT_EQ(screen._tabs.size(), 2u);
    EXPECT_EQ(screen._tabs[1]->Power(), 2);
    EXPECT_FALSE(screen._missing);
}

TEST_F(TemplateTest, TheNearestNodeOfTheNameIsMeant) {
    Node& root = Make(R"(<node name="Root"><node name="Box"/><node name="Other"/>
        <node name="Panel"><Screen missing="Other"/><node name="Inner"><node name="Box"/></node></node>
        <node name="Beside"><Screen box=""/></node>
        <node name="Plain"><Screen/></node>
    </node>)");
    const Screen& panel = *root.FindChild("Panel")->Get<Screen>();
    EXPECT_EQ(panel._box->Parent()->Name(), "Inner") << "below comes first";
    EXPECT_EQ(panel._missing->Name(), "Other");
    EXPECT_FALSE(root.FindChild("Beside")->Get<Screen>()->_box) << "none on purpose";
    // There is no Box below Plain, so the search goes on below Root, where the Box on the first
    // level comes before the one within Inner.
    EXPECT_EQ(root.FindChild("Plain")->Get<Screen>()->_box->Parent(), &root);
}

TEST_F(TemplateTest, StylesAndTemplatesAreLaidOverEachOther) {
    Write("UI/Styles", R"(<styles>
        <style name="Base" scale="3"><Lamp power="1" kind="Wall"/><node name="Glass"><Lamp power="1"/></node></style>
        <style name="Strong" style="Base"><Lamp power="2"/></style>
        <style name="Red"><Lamp color="#F00"/></style>
    </styles>)");
    Write("Parts/Slider", R"(<node name="Slider" style="Strong"><Screen/><node name="Handle"><Lamp power="7"/></node>
        <node name="Dot"/><node name="Dot"/></node>)");
    Node& root = Make(R"(<node><node name="Volume" template="Parts/Slider" style="Red"><Lamp power="9"/>
        <node name="Handle"><Lamp color="#00F"/></node><node name="Extra"/></node></node>)");

    const Node& volume = *root.FindChild("Volume");
    EXPECT_EQ(volume.LocalScale(), Vec3(3, 3, 3));
    EXPECT_EQ(volume.Components().size(), 2u);
    const Lamp& lamp = *volume.Get<Lamp>();
    // Power is given by Base (1), Strong (2) and the node itself (9), and the last one wins. The
    // kind comes from Base and the colour from Red, as a layer changes just the fields it gives.
    EXPECT_EQ(lamp.Power(), 9);
    EXPECT_EQ(lamp.kind, Lamp::Kind::Wall);
    EXPECT_EQ(lamp.color, (Color{1, 0, 0, 1}));
    std::vector<std::string> names;
    for (const Node* child : volume.Children()) names.push_back(child->Name());
    // Children stand in the order in which the layers first name them: Glass from Base, the
    // slider's three, then Extra. Two Dots in one file stay two, while Handle from two layers is
    // one, with its power from the slider and its colour from the node.
    EXPECT_THAT(names, ElementsAre("Glass", "Handle", "Dot", "Dot", "Extra"));
    EXPECT_EQ(volume.FindChild("Handle")->Get<Lamp>()->Power(), 7);
    EXPECT_EQ(volume.FindChild("Handle")->Get<Lamp>()->color, (Color{0, 0, 1, 1}));
}

TEST_F(TemplateTest, RowsAreMadeAsOftenAsNeeded) {
    Node& root = Make(R"(<node><Screen/><node name="List">
        <template name="Row"><BrightLamp power="4"/><Screen title="row"/><node name="Box"/></template></node></node>)");
    const TemplateRef row = root.Get<Screen>()->_row;
    Node* list = root.FindChild("List");
    EXPECT_TRUE(list->Children().empty());
    EXPECT_TRUE(row->Has<Lamp>());
    EXPECT_FALSE(row->Has<World>());
    for (int i = 0; i < 2; ++i) EXPECT_EQ(row->Instantiate<Lamp>(list)->Power(), 4);
    ASSERT_EQ(list->Children().size(), 2u);
    EXPECT_EQ(list->Children()[1]->Name(), "Row");
    // Links stay within a copy: the second row has its own Box, not the first row's.
    EXPECT_EQ(list->Children()[1]->Get<Screen>()->_box->Parent(), list->Children()[1]);
}

TEST_F(TemplateTest, MistakesNameFileAndLineAndTheRestIsMade) {
    LogCapture log;
    Node& root = Make(R"(<node name="Root" colour="red">
        <Lamp power="much" kind="Table" watts="3"/>
        <Lump/>
        <node scale="big" style="Unknown" template="Parts/Unknown"><Lamp power="3"/></node></node>)");
    EXPECT_EQ(root.Children()[0]->Get<Lamp>()->Power(), 3);
    EXPECT_EQ(root.Get<Lamp>()->Power(), 1);
    for (const char* line :
         {"Made0.xml:1: a node has no attribute colour", "Made0.xml:2: Lamp: power can't be \"much\"",
          "Made0.xml:2: Lamp: kind can't be \"Table\"", "Made0.xml:2: Lamp has no field watts",
          "Made0.xml:3: there is no component Lump", "Made0.xml:4: scale can't be \"big\"",
          "Made0.xml:4: there is no style Unknown", "Made0.xml:4: there is no template Parts/Unknown"}) {
        EXPECT_EQ(log.Count(line), 1) << line;
    }
    EXPECT_EQ(log.Lines().size(), 8u);

    Write("Broken", "<node>\n<node></nod>\n</node>");
    EXPECT_EQ(Template::Load("Broken"), nullptr);
    // The second try finds the null entry in the cache, so the damage is logged once. Nowhere, a
    // missing file, adds no line at all, which makes nine with the eight from above.
    EXPECT_EQ(Template::Load("Broken"), nullptr);
    EXPECT_EQ(log.Count("Resources/Broken.xml:2"), 1);
    EXPECT_EQ(Template::Load("Nowhere"), nullptr);
    EXPECT_EQ(log.Lines().size(), 9u);
}

TEST_F(TemplateTest, ATemplateThatContainsItselfEnds) {
    LogCapture log;
    Write("Loop", R"(<node><node template="Loop"/><Lamp power="2"/></node>)");
    EXPECT_EQ(Template::Load("Loop")->Instantiate<Lamp>()->Power(), 2);
    // Each Loop holds one further Loop, so the depth limit is reached in one place and reported
    // once; the root's Lamp is made all the same.
    EXPECT_EQ(log.Count("does one contain itself?"), 1);
    Write("Rows", R"(<node><Screen row="Rows"/><Lamp power="3"/></node>)");
    EXPECT_EQ(Template::Load("Rows")->Instantiate<Lamp>()->Power(), 3);
    // While Rows is being read its cache entry is null, so the field's text leads to no template
    // and counts as a mistake instead of starting the reading anew.
    EXPECT_EQ(log.Count("row can't be \"Rows\""), 1);
}

TEST_F(TemplateTest, CheckFindsFieldsLeftEmpty) {
    Write("Screen", R"(<node><Screen missing="" title="x"/>
        <node name="NextLamp"/><node name="Tabs"><node/></node><template name="Row"/></node>)");
    // Box is missed while reading, the other two while linking the copy: NextLamp and Tabs exist
    // but offer no Lamp. The field missing is silent because its text is empty, row because the
    // nested template is found.
    EXPECT_THAT(Template::Check("Screen"),
                testing::UnorderedElementsAre(HasSubstr("Screen.xml:1: Screen finds no Box for its field box"),
                                              HasSubstr("nothing of the right kind on NextLamp"),
                                              HasSubstr("nothing of the right kind on Tabs")));
    EXPECT_THAT(world.Roots(), IsEmpty());
}

TEST_F(TemplateTest, OtherFoldersAddAttributes) {
    ComponentTypes::AddNodeAttribute("layerName", [](std::string_view text) -> ComponentTypes::NodeChange {
        // Accepting the empty text is what gives nodes without the attribute layer 1. The
        // attribute stays registered for tests that run later in the same process.
        if (text != "" && text != "Neon") return nullptr;
        return [layer = text == "Neon" ? 2 : 1](Node& node) { node.SetRenderLayer(layer); };
    });
    LogCapture log;
    Node& root = Make(R"(<node layerName="Neon"><node/><node layerName="bad"/></node>)");
    EXPECT_EQ(root.RenderLayer(), 2);
    EXPECT_EQ(root.Children()[0]->RenderLayer(), 1);
    EXPECT_EQ(root.Children()[1]->RenderLayer(), 2) << "the parent's";
    EXPECT_EQ(log.Count("layerName can't be \"bad\""), 1);
}

TEST_F(TemplateTest, ScenesAreTemplates) {
    Write("Scenes/MainMenu", R"(<node name="MainMenu"><Lamp/></node>)");
    const Task<> load = world.LoadScene("MainMenu");
    // A scene without a file fails at once, while an existing one is done after a frame.
    EXPECT_TRUE(world.LoadScene("Nowhere").IsFaulted());
    Frame();
    EXPECT_TRUE(load.IsDone());
    EXPECT_TRUE(world.Find<Lamp>());
}

TEST_F(TemplateTest, ColoursHaveNames) {
    Files::WriteAtomically(_folder / "UI/Colors.json", R"({"Sun": "#FFC933", "Pink": "#FF8FBF"})", Survives::Kill);
    Resources::Open(_folder);
    Color color;
    EXPECT_TRUE(FromText("Sun", color));
    EXPECT_EQ(color, *ParseColor("#FFC933"));
    // A number after the name sets the alpha; a word there, as in "Sun bright" below, makes the
    // whole text fail.
    EXPECT_TRUE(FromText("Pink 0.5", color));
    EXPECT_EQ(color, ParseColor("#FF8FBF")->WithAlpha(0.5f)) << "ours, not the one that everybody knows";
    EXPECT_FALSE(FromText("Moon", color));
    EXPECT_FALSE(FromText("Sun bright", color));
}

}  // namespace
}  // namespace quenrel
