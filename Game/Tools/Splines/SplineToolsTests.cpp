/*
 * Runs the spline tools as whole commands on files in the test's folder, and looks at the exit
 * code, the output and the drawing that was written. Curves are compared by their distance and not
 * by their text, since the same curve can be written in several ways. The expected ones come from
 * the game's own path reader, so the importer isn't measured against itself. One test goes on to
 * play an imported drawing in the game.
 */
#include <fmt/format.h>

#include "Engine/Data/Resources.h"
#include "Game/App/GameApp.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/Robot/Tracing/Tracer.h"
#include "Game/Testing/RunningTool.h"
#include "Game/Testing/TestNetwork.h"

namespace quenrel {
namespace {

using testing::HasSubstr;

// Comes back to its start by itself, so the Z adds no length. It mixes absolute, smooth and
// relative curves.
constexpr const char* kHeart =
    "M750 400 C650 200 380 330 480 540 S700 740 750 820 c50 -80 170 -70 270 -280 "
    "C1120 330 850 200 750 400 Z";
// Ends at (1260, 760), so the z still has to draw a straight line of 60 units to the start.
constexpr const char* kLeaf = "M1200 760 C1130 500 1300 280 1560 240 c40 260 -60 480 -300 520 z";

// The farthest that one strays from the other.
float Gap(const Spline& a, const Spline& b) {
    float gap = 0;
    // Measured both ways: a curve that covers just part of the other lies on it everywhere, and
    // only the way back shows what is missing.
    for (const auto& [one, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
        const std::vector<Vec3> way = other->Flatten(1e-4f);
        for (const Vec3 point : one->Flatten(1e-4f)) {
            // Stays this large when the other curve has no segments, so a missing curve can't pass
            // for a near one.
            float nearest = 1e9f;
            for (size_t i = 1; i < way.size(); ++i) {
                nearest = std::min(nearest, SquaredDistanceToSegment(point, way[i - 1], way[i]));
            }
            gap = std::max(gap, std::sqrt(nearest));
        }
    }
    return gap;
}

class SplineTools : public RunningTool {
protected:
    void Import(Words options = {}) {
        // The rect in the comment and the one in the defs must not be reported, while the circle
        // with its prefix and the text must be.
        const Path svg = Write("any.svg", fmt::format(R"(<svg><!-- <rect/> --><path d="{}" id="a"/><path d="{}"/>
                                                         <defs><rect/></defs><g><s:circle r="9"/></g><text/></svg>)",
                                                      kHeart, kLeaf));
        options.insert(options.begin(), {"import-svg", svg, drawing});
        ASSERT_EQ(Run(options), 0) << complaints;
    }
    // The transform takes x to 100 + 2x and y to 50 + 2y, so "top" runs from (700, 450) to (1100,
    // 450) on the page. One step has its colour on the group and the other on the path, and the
    // metadata is there to be kept.
    void WriteTwoHalves() {
        Write("drawing.svg", R"svg(<svg viewBox="0 0 2000 1000"><title>Eye</title>
            <g id="top" transform="translate(100 50) scale(2)" stroke="#FF0000"><path d="M300 200 Q400 100 500 200"/></g>
            <g id="low"><path d="M1093 507 L905 611 L707 507" stroke="#00FF00"/></g>
            <metadata><part name="Lid" steps="top"/></metadata></svg>)svg");
    }
    std::vector<DrawingTemplate::Step> Steps() const { return DrawingTemplate("", Files::Read(drawing)).Steps(); }
    static void ExpectOn(const Spline& spline, const char* path, const char* transform = "") {
        // In world units, so a tenth of a unit of the drawing.
        EXPECT_LT(Gap(spline, SplineFromSvgPath(path, ReadSvgTransform(transform))), 1e-3f) << path;
    }

    const Path drawing = folder / "drawing.svg";
};

TEST_F(SplineTools, TwoClosedCurvesBecomeTwoStepsThatLieOnThem) {
    Import();
    // The second import needs --replace, because the first has made the file. The log holds both,
    // so the counts below are for two imports.
    Import({"--replace", "--scale", "0.5", "--position", "200 100"});
    const auto steps = Steps();
    ASSERT_EQ(steps.size(), 2u);
    for (const auto& [step, path] : {std::pair(steps[0], kHeart), std::pair(steps[1], kLeaf)}) {
        EXPECT_TRUE(step.splines.at(0).IsClosed());
        // The options of the second import, written as an SVG transform.
        ExpectOn(step.splines[0], path, "translate(200 100) scale(0.5)");
    }
    EXPECT_EQ(log.Count("Processing path: M"), 4);
    EXPECT_EQ(log.Count("Left out, as they are no paths: circle, text."), 2);
}

TEST_F(SplineTools, TheRobotTracesAnImportInTheGame) {
    Import();
    const Path resources = folder / "Resources";
    // A copy of all resources, in which one drawing can be swapped without touching the real ones.
    std::filesystem::copy(Resources::Folder(), resources, std::filesystem::copy_options::recursive);
    Files::CopyOver(drawing, resources / "Drawings/Animals/Ladybird.svg");

    TestServer server;
    GameApp game(OpenOffscreen(960, 540), [&](Container& services) {
        services.Single<INetwork>([&](Container&) { return std::make_unique<TestNetwork>(server); });
    });
    Resources::Open(resources);
    Robot robot(game.loop);
    // The pictures go next to the test program, found by way of Linux's /proc.
    robot.shotFolder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "shots";
    robot.AddCommand("trace", [&](const Robot::Words&) { Trace(robot); });
    // The drawing has two steps. Tracing fills the coverage to 1, the next button takes it back to
    // 0 for the second step, and no error may build up on the way.
    robot.Play(R"(tap GroupView_Animals
                  tap PreviewItem_Ladybird
                  wait NextButton
                  trace
                  expect CoverageFill value 1
                  tap NextButton
                  expect CoverageFill value 0
                  trace
                  expect CoverageFill value 1
                  expect ErrorFill value 0
                  shot imported-splines.png)");
}

TEST_F(SplineTools, MergingAndCombiningAddAStepAndKeepTheRest) {
    WriteTwoHalves();
    ASSERT_EQ(Run({"merge-splines", drawing, "top", "--into", "low"}), 0) << complaints;
    // The step's own line with its 3 knots comes first, and the merged curve with its 2 is added
    // behind it.
    EXPECT_THAT(printed, HasSubstr("Step low: open with 3 knots, open with 2 knots"));
    ExpectOn(Steps()[1].splines.at(1), "M700 450 Q900 250 1100 450");

    // Written afresh, as the merge has changed "low".
    WriteTwoHalves();
    ASSERT_EQ(Run({"combine-splines", drawing, "top", "low", "--mesh", "--color", "#0000FF"}), 0) << complaints;
    // The third step, since a new one is drawn last.
    const auto combined = Steps().at(2);
    EXPECT_EQ(combined.mode, UnifiedSplineHintMode::Mesh);
    EXPECT_EQ(combined.settings.color, (Color{0, 0, 1}));
    // The knots of "top" and then of "low", joined by a straight line from (1100, 450) to (1093,
    // 507) and closed by another back to the start.
    ExpectOn(combined.splines.at(0), "M700 450 Q900 250 1100 450 L1093 507 L905 611 L707 507 Z");
    // The part in the metadata outlives the edit.
    EXPECT_EQ(DrawingTemplate("", Files::Read(drawing)).Parts().size(), 1u);
}

TEST_F(SplineTools, RoundingKeepsLinesStraightAndResettingKeepsCurvesInPlace) {
    WriteTwoHalves();
    ASSERT_EQ(Run({"round-knots", drawing, "low"}), 0) << complaints;
    // The default step of 0.2 world units is 20 units of the drawing, so 1093 goes to 1100, 611 to
    // 620 and 507 to 500. The empty tangents stay empty, which is why the lines are still written
    // as L.
    EXPECT_THAT(Files::Read(drawing), HasSubstr("M1100 500 L900 620 L700 500"));

    // No step is named, so both are reset. The curve of "top" must lie where its transform had put
    // it, now without one.
    ASSERT_EQ(Run({"reset-position", drawing}), 0) << complaints;
    EXPECT_THAT(Files::Read(drawing), testing::Not(HasSubstr("transform")));
    ExpectOn(Steps()[0].splines.at(0), "M700 450 Q900 250 1100 450");
    EXPECT_EQ(Steps()[0].settings.color, (Color{1, 0, 0}));
}

TEST_F(SplineTools, WhatFailsLeavesTheFileAlone) {
    WriteTwoHalves();
    const std::string before = Files::Read(drawing);
    // Between them they fail at different points: on a step that is missing, a name that is taken,
    // a step of zero, an SVG that is its own target, a drawing that is there already, and when
    // saving an open mesh or a drawing without steps.
    const std::vector<Words> failures = {{"merge-splines", drawing, "top", "--mesh"},  // it isn't closed
                                         {"merge-splines", drawing, "nose"},
                                         {"combine-splines", drawing, "top", "--name", "low"},
                                         {"round-knots", drawing, "--round-step", "0"},
                                         {"import-svg", drawing, drawing, "--replace"},
                                         {"import-svg", Write("line.svg", R"(<path d="M0 0 H99"/>)"), drawing},
                                         {"import-svg", Write("empty.svg", "<svg/>"), drawing, "--replace"}};
    for (const Words& words : failures) {
        EXPECT_EQ(Run(words), 1) << testing::PrintToString(words);
        EXPECT_EQ(Files::Read(drawing), before);
    }
}

TEST_F(SplineTools, TheSquareIsTwoTrianglesAndHalfSeeThrough) {
    // The two inner points lie on opposite sides of the square's middle and of either diagonal, so
    // a missing triangle would show whichever way it is cut. Half of red over white gives FF7F7F,
    // and the corner of the window stays white.
    Play({"tessellation", "--color", "#FF0000", "--size", "300x300"},
         "expect 110,180 color FF7F7F\nexpect 190,120 color FF7F7F\nexpect 5,5 color FFFFFF");
    EXPECT_EQ(log.Count("Треугольник "), 2);
}

}  // namespace
}  // namespace quenrel
