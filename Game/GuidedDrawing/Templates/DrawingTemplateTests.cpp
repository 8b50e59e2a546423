#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"

#include <gmock/gmock.h>

#include "Engine/Data/Json.h"
#include "Engine/Data/Resources.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationAuthoring.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"

namespace quenrel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

std::string Drawing(const std::string& content) {
    return R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 2000 1000">)" + content + "</svg>";
}
const std::string kTail = R"(<g id="tail"><path d="M1000 500 L1300 500" stroke="#FF0000"/></g>)";
const std::string kFur =
    R"(<g id="fur" data-hint="mesh"><path d="M1000 400 L1100 400 L1100 500 Z" fill="#00FF00"/></g>)";

TEST(DrawingTemplate, ReadsStepsWithTheirDefaultsInWorldUnits) {
    const DrawingTemplate drawing("Drawings/Cats/Tail", Drawing("<rect/>" + kTail + kFur));
    ASSERT_EQ(drawing.Steps().size(), 2u);
    const DrawingTemplate::Step& tail = drawing.Steps()[0];
    EXPECT_EQ(tail.settings.SortingLayerName(), "Layer19");
    EXPECT_FLOAT_EQ(tail.settings.lineWidth, 0.14f);
    EXPECT_EQ(tail.settings.color, (Color{1, 0, 0}));
    EXPECT_EQ(tail.splines[0].At(0), Vec3(0, 0));
    EXPECT_EQ(tail.splines[0].At(1), Vec3(3, 0));

    const DrawingTemplate::Step& fur = drawing.Steps()[1];
    EXPECT_EQ(fur.mode, UnifiedSplineHintMode::Mesh);
    EXPECT_EQ(fur.settings.SortingLayerName(), "Layer02");
    EXPECT_FLOAT_EQ(fur.settings.lineWidth, 0.35f);
    EXPECT_TRUE(fur.splines[0].IsClosed());
    EXPECT_EQ(fur.splines[0].Knots().size(), 3u);
    EXPECT_EQ(fur.splines[0].Knots()[0].position, Vec3(0, 1));  // y turns up
}

TEST(DrawingTemplate, ACurveIsTheSameHoweverItIsSpelt) {
    const auto path = [](const std::string& d, const std::string& transform = "") {
        return "<path stroke='red' d='" + d + "' transform='" + transform + "'/>";
    };
    const std::string corner = path("M100 100 L300 100 L300 200");
    const std::pair<std::string, std::string> cases[] = {
        {path("M100 100H300V200"), corner},
        {path("m100,100 200,0 v+1e2"), corner},
        {path("M0 0h2v1", "translate(100,100) scale(100)"), corner},
        {path("M100 100 V-100 H200", "rotate(90 100 100)"), corner},
        {path("M0 100 L200 100 L100 200", "skewX(45)"), corner},
        {"<g transform='matrix(0 2 2 0 100 100)'><title/>" + path("M0 -5 V95 H50", "translate(0 5)") + "</g>", corner},
        {path("m100 100c0 50 50 90 99 0s50-9 99 0"), path("M100 100 C100 150 150 190 199 100 C248 10 249 91 298 100")},
        {path("M0 0 q150 300 300 0 t300 0"), path("M0 0 C100 200 200 200 300 0 C400 -200 500 -200 600 0")},
        {path("M0 0 A100 100 0 0 1 100 100"), path("M0 0 C55.23 0 100 44.77 100 100")},
        {path("M0 0 a100 100 0 00100 100"), path("M0 0 C0 55.23 44.77 100 100 100")},
        {path("M0 0 A100 100 0 1 1 100 100"),
         path("M0 0 C0 -55.23 44.77 -100 100 -100 S200 -55.23 200 0 155.23 100 100 100")},
        {path("M0 0 A1 2 90 0 0 400 0"), path("M0 0 C0 55.23 89.54 100 200 100 S400 55.23 400 0")},
    };
    for (const auto& [spelt, plain] : cases) {
        const DrawingTemplate drawing("Cat", Drawing("<g id='a'>" + spelt + plain + "</g>"));
        const std::vector<Spline>& curves = drawing.Steps()[0].splines;
        for (const float share : {0.0f, 0.2f, 0.45f, 0.7f, 1.0f}) {
            EXPECT_LT(Distance(curves[0].At(share), curves[1].At(share)), 0.002f) << spelt << " at " << share;
        }
    }
}

TEST(DrawingTemplate, ReadsWhatADrawingProgramSaves) {
    const DrawingTemplate drawing("Cat", Drawing(R"svg(
        <g id="fur" data-hint="mesh" transform="translate(100,-100)" style="display:inline;fill:#00ff00">
          <path d="m 1000,500 h 100 v 100 z" style="stroke:#000000;fill-opacity:1"/></g>
        <g id="tail"><path d="m 0,0 9,9" stroke="#00FF00" style="fill:#0000ff; stroke: #ff0000;stroke-width:20"/></g>
        <metadata id="metadata1"><rdf:RDF/><part id="part1" steps="tail"/></metadata>)svg"));
    EXPECT_EQ(drawing.Steps()[0].splines[0].At(0), Vec3(1, 1));
    EXPECT_EQ(drawing.Steps()[0].settings.color, (Color{0, 1, 0}));
    EXPECT_EQ(drawing.Steps()[1].settings.color, (Color{1, 0, 0}));
    EXPECT_EQ(drawing.Parts().size(), 1u);
}

TEST(DrawingTemplate, KeepsHowTheDrawingComesAlive) {
    const DrawingTemplate drawing("Tail", Drawing(kTail + kFur + R"(<metadata>
        <part name="All" type="Body" steps="fur tail fur" pivot="1100 400">
          <part name=" " type="LeftArm" optional="true">
            <motion type="Spin" enabled="false"/>
            <motion type="Rotate" to="0 0 9" duration="1.2" ease="InOutExpo" loopMode="Restart"/>
          </part>
        </part></metadata>)"));
    ASSERT_EQ(drawing.Parts().size(), 2u);
    EXPECT_THAT(drawing.Parts()[0].StepIndices, ElementsAre(1, 0));
    EXPECT_EQ(drawing.Parts()[0].PivotLocalPosition, Vec3(1, 1));
    const FinalDrawingAnimationPartPlan& arm = drawing.Parts()[1];
    EXPECT_EQ(arm.PartName, "LeftArm");
    EXPECT_EQ(arm.ParentPartIndex, 0);
    EXPECT_TRUE(arm.Optional);
    ASSERT_EQ(arm.Motions.size(), 1u);
    EXPECT_EQ(arm.Motions[0].Ease, Easing::InOutExpo);
    EXPECT_EQ(arm.Motions[0].LoopMode, FinalMotionLoopMode::Restart);
    EXPECT_EQ(arm.Motions[0].Loops, -1);
}

TEST(DrawingTemplate, SaysWhatIsWrongWithAStep) {
    const auto step = [](const std::string& attributes, const std::string& content) {
        return Drawing("<g " + attributes + ">" + content + "</g>");
    };
    const std::string path = R"(<path d="M0 0 L9 9" stroke="#000"/>)";
    const std::pair<std::string, const char*> mistakes[] = {
        {"<svg><g></svg>", "line 1"},
        {"<svg/>", "viewBox"},
        {Drawing(""), "no steps"},
        {step("", path), "step 1: it needs an id"},
        {Drawing(kTail + kTail), "step 'tail': there are two"},
        {step("id='a' data-hint='dots'", path), "step 'a': a hint is a line or a mesh"},
        {step("id='a' data-hint='mesh'", path), "step 'a': a shape to colour in has to be closed"},
        {step("id='a' data-widht='0.1'", path), "no such attribute as data-widht"},
        {step("id='a' data-width='0.142'", path), "widths go"},
        {step("id='a' data-line-type='Pencil'", path), "data-line-type=\"Pencil\" makes no sense"},
        {step("id='a' data-layer='Layer36'", path), "Layer01 to Layer35"},
        {step("id='a'", ""), "it has no path"},
        {step("id='a'", "<circle r='4'/>"), "a step has paths"},
        {step("id='a'", "<path d='M0 0 L9 9'/>"), "no paint"},
        {step("id='a'", "<path d='M0 0 B9 9'/>"), "no command B"},
        {step("id='a'", "<path d='M0 0 L9 9 m1 1 2 2'/>"), "with one M"},
        {step("id='a'", "<path d='M0 0 L9 9' style='stroke:url(#rainbow)'/>"), "one colour like #FFA23F, not url"},
        {step("id='a' style='opacity:0.5'", path), "its opacity is 0.5"},
        {step("id='a' opacity='.5'", "<path d='M0 0 L9 9' style='opacity:1;stroke:#000'/>"), "its opacity is .5"},
        {step("id='a' stroke-opacity='1e-1'", path), "its stroke-opacity is 1e-1"},
        {step("id='a' data-hint='mesh' data-line-type='Pixel'", "<path d='M1025 500 h60 v60 h-60 z' fill='#000'/>"),
         "step 'a': its corner at 1025 500 lies between the cells"},
        {step("id='a' style='display:none'", path), "step 'a': it is hidden"},
        {step("id='a' clip-path='url(#b)'", path), "no clip-path"},
        {step("id='a' transform='rotate(1 2)'", path), "step 'a': its transform makes no sense"},
        {step("id='a' transform='scale(0)'", path), "leaves nothing"},
        {Drawing("<defs><style>path { stroke: red }</style></defs>" + kTail), "not in a <style>"},
        {Drawing(kTail + "<use href='#tail' transform='translate(9)'/>"), "step 'tail': the <use>"},
        {step("id='a'", "<path d='M0 0 C1 1 2 2 3'/>"), "a number is missing"},
        {step("id='a'", "<path d='M0 0 Z'/>"), "at least two points"},
        {step("id='a'", "<path d='M0 0 L9 9 Z M1 1'/>"), "nothing comes after its Z"},
        {Drawing(kTail + "<metadata><part name='Paw' steps='paw'/></metadata>"), "part 'Paw': there is no step paw"},
        {Drawing(kTail + "<metadata><part name='Paw'><motion type='Jump'/></part></metadata>"), "type=\"Jump\""},
    };
    for (const auto& [svg, reason] : mistakes) {
        try {
            DrawingTemplate("Cat", svg);
            ADD_FAILURE() << "not noticed: " << reason;
        } catch (const DrawingError& error) {
            EXPECT_THAT(error.what(), HasSubstr(reason));
        }
    }
}

// Whoever draws gets everything that is wrong at once.
TEST(Drawings, AllLoadAndAreInTheCatalogue) {
    Resources::Open("Resources");
    std::set<std::string> listed;
    const auto groups = FromJson<PreviewGroupsConfig>(*Resources::ReadText("Configs/PreviewGroupsConfig", {".json"}));
    for (const PreviewGroupConfig& group : groups.groups) {
        for (const PreviewItemConfig& item : group.previewItems) {
            listed.insert("Drawings/" + group.groupId + "/" + item.drawingId);
        }
    }
    const auto shared =
        FromJson<MultiplayerDrawingsConfig>(*Resources::ReadText("Configs/MultiplayerDrawingsConfig", {".json"}));
    for (const MultiplayerDrawingConfig& drawing : shared.drawings) {
        for (int part = 0; part < drawing.totalParts; ++part) {
            const std::string& id = drawing.drawingId;
            listed.insert("MultiplayerDrawings/" + id + "/" + id + " " + std::to_string(part));
        }
    }

    std::set<std::string> there;
    for (const char* folder : {"Drawings", "MultiplayerDrawings"}) {
        for (const std::string& key : Resources::KeysBelow(folder, ".svg")) {
            there.insert(key);
            try {
                const DrawingTemplate drawing(key, *Resources::ReadText(key, {".svg"}));
                EXPECT_FALSE(drawing.Parts().empty()) << key << " does not come alive";
            } catch (const DrawingError& error) {
                ADD_FAILURE() << key << ".svg: " << error.what();
            }
        }
    }
    EXPECT_EQ(there, listed);
}

TEST(Drawings, BecomeASessionWithAHostForEachStep) {
    FrameLoop loop;
    Resources::Open("Resources");
    const auto drawing = DrawingTemplate::Load("Drawings/Cats/GingerCat");
    ASSERT_TRUE(drawing);
    const GuidedDrawingSession& session = drawing->Instantiate();
    EXPECT_EQ(session.GetNode().Name(), "GingerCat");
    EXPECT_EQ(session.renderables.size(), drawing->Steps().size());
    EXPECT_TRUE(session.GetNode().Get<FinalDrawingAnimationAuthoring>());

    const LogCapture log;
    EXPECT_FALSE(DrawingTemplate::Load("Drawings/Cats/../../Configs/Missing"));
    EXPECT_EQ(log.Lines().size(), 0u);
}

}  // namespace
}  // namespace quenrel
