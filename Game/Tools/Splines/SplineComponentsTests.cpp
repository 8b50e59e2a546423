/*
 * Tests the path import and the spline components on nodes in a test world, without drawing files.
 * Containers are filled from path data, so the y of each expected knot is the negative of the one
 * in the path. Misuse shows in the log and not as an exception, which is why the tests count log
 * lines.
 */
#include <gmock/gmock.h>

#include "Engine/Base/Log.h"
#include "Engine/Testing/TestWorld.h"
#include "Game/Tools/Splines/PathImport.h"
#include "Game/Tools/Splines/SVGToSplines.h"
#include "Game/Tools/Splines/SplineMatcher.h"
#include "Game/Tools/Splines/SplineMerger.h"
#include "Game/Tools/Splines/SplinePositionResetter.h"

namespace quenrel {
namespace {

using Places = std::vector<Vec3>;

Places PlacesOf(const Spline& spline) {
    Places places;
    for (const Knot& knot : spline.Knots()) places.push_back(knot.position);
    return places;
}

class SplineComponents : public TestWorld {
protected:
    // A node of its own for each container, at the pose that a new node has.
    static SplineContainer& Container(std::string_view path) {
        auto& container = Node::Create("Step").Add<SplineContainer>();
        container.splines = {ExtractCurvesFromPath(path)};
        return container;
    }
    const LogCapture log;
};

TEST_F(SplineComponents, ImportFollowsWhatItKnowsAndTellsWhatItSkips) {
    // The knots are those that remain after the import. In "M1-1l.5.5-2+1" the move goes to (1,
    // 1), the first relative line to (1.5, 0.5) and the second, by -2 and +1, to (-0.5, -0.5). The
    // closed case begins with its second point, since the first is merged into the last. Broken
    // commands are followed by good ones, to show that reading goes on.
    const struct {
        const char* path;
        Places knots;
        const char* complaint = nullptr;
    } cases[] = {
        {"M10 20 L30 40 Z", {{30, -40}, {10, -20}}},
        {"M10,20 h5 V5 v+1 H0", {{10, -20}, {15, -20}, {15, -5}, {15, -6}, {0, -6}}},
        {"m1 1 2 0 0 2 c1 0 2 0 3 0\n0 1 0 2 0 3", {{1, -1}, {3, -1}, {3, -3}, {6, -3}, {6, -6}}},
        {"M1-1l.5.5-2+1", {{1, 1}, {1.5f, 0.5f}, {-0.5f, -0.5f}}},
        {"M1 1", {}},
        {"M1 1 Q5 5 9 9 l1 0", {{1, -1}, {2, -1}}, "Unsupported SVG command: Q"},
        {"M0 0 L5 1e-3", {{0, 0}, {5, -1}}, "Unsupported SVG command: e"},
        {"M1 1 H h2", {{1, -1}, {3, -1}}, "Error processing command 'H': "},
        {"M1 1 M7 L2 2", {{1, -1}, {2, -2}}, "Invalid point data"},
        {"M1 1 M7 # L2 2", {{1, -1}, {2, -2}}, "Error parsing point: "},
    };
    for (const auto& [path, knots, complaint] : cases) {
        // A capture for each case, so that the lines of one aren't counted for the next.
        const LogCapture lines;
        const Spline spline = ExtractCurvesFromPath(path);
        EXPECT_EQ(PlacesOf(spline), knots) << path;
        EXPECT_EQ(spline.IsClosed(), std::string_view(path).ends_with('Z')) << path;
        EXPECT_EQ(lines.Count(complaint ? complaint : ""), complaint ? 1 : 0) << path;
    }
}

TEST_F(SplineComponents, ImportReplacesItsOwnChildrenAndTakesNoIdForAPath) {
    Node& node = Node::Create("Import");
    Node::Create("Other", &node);
    auto& import = node.Add<SVGToSplines>();
    import.svgContent = R"(<PATH D="M0 0 H1" id="first"/><path id='none'/><path d='M0 0 H2'/>)";
    import.ParseAndGenerateSplines();
    import.ParseAndGenerateSplines();
    // Two after two runs: the children of the first run are gone. The path without data made none,
    // although its id= ends in the letters that are searched for.
    const std::vector<SplineContainer*> made = node.GetAllBelow<SplineContainer>();
    ASSERT_EQ(made.size(), 2u);
    EXPECT_EQ(PlacesOf(made[0]->splines[0]), (Places{{0, 0}, {1, 0}}));
    // The third tag begins at offset 47: the first takes 30 characters and the second 17.
    EXPECT_THAT(made[1]->GetNode().Name(), testing::EndsWith("47"));

    import.svgContent = "<svg/>";
    import.ParseAndGenerateSplines();
    // "Other" has no container and so outlives every run.
    EXPECT_EQ(node.Children().size(), 1u);
    EXPECT_EQ(log.Count("No <path> tags found in the SVG content."), 1);
}

TEST_F(SplineComponents, MergerAddsToItsOwnAndRoundsHalvesToEven) {
    auto& merger = Node::Create("Merger").Add<SplineMerger>();
    merger.sourceContainers = {Container("M0 0 H1 V1 Z"), nullptr, Container("M0.25 0 C1 1 2 2 0.75 0")};
    merger.MergeSplinesAsSeparate();
    // Without a container on the merger's node the first merge changes nothing.
    EXPECT_EQ(log.Count("has no SplineContainer"), 1);

    // Added after the failed merge; the merger looks for its container anew at each call. The
    // reference sees all later changes.
    const std::vector<Spline>& splines = merger.GetNode().Add<SplineContainer>().splines;
    merger.MergeSplinesAsSeparate();
    merger.MergeAllIntoSingleSpline();
    // A step of zero must leave the knots as they are, or the results below would differ.
    merger.roundStep = 0;
    merger.RoundAllKnots();
    EXPECT_EQ(log.Count("roundStep must be > 0."), 1);
    merger.roundStep = 0.5f;
    merger.RoundAllKnots();
    // Two splines from the separate merge and one from the single merge. The empty source is
    // passed over in both.
    ASSERT_EQ(splines.size(), 3u);
    EXPECT_TRUE(splines[0].IsClosed());
    // The knot moved from 0.25 to 0, but its tangent is still (1, -1) less (0.25, 0).
    EXPECT_EQ(splines[1].Knots()[0].tangentOut, Vec3(0.75f, -1));
    // In steps of 0.5 the 0.25 is 0.5 steps and goes down to 0, while 0.75 is 1.5 steps and goes
    // up to 1. The first three knots are the closed triangle's, with its start last.
    EXPECT_EQ(PlacesOf(splines[2]), (Places{{1, 0}, {1, -1}, {0, 0}, {0, 0}, {1, 0}}));
    EXPECT_FALSE(splines[2].IsClosed());
}

TEST_F(SplineComponents, MatcherMakesNothingOfOneKnot) {
    auto& matcher = Node::Create("Matcher").Add<SplineMatcher>();
    // The Z draws back to the start, and Finish merges the two equal knots into one, which is too
    // few for a spline.
    matcher.splineContainers = {Container("M1 1 Z")};
    matcher.CreateCombinedSpline();
    EXPECT_EQ(log.Count("Недостаточно точек"), 1);
    EXPECT_TRUE(matcher.GetNode().Children().empty());
}

TEST_F(SplineComponents, ResetterLeavesTheCurveInTheWorldUnderAnyPose) {
    SplineContainer& container = Container("M0 0 C1 2 3 2 4 0");
    Node& node = container.GetNode();
    // The parent is moved and turned, so the node's local position can't simply become zero. The
    // uneven scale shows whether tangents are carried over as well as positions.
    node.SetParent(&Node::Create("Parent"));
    node.Parent()->SetLocalPose({1, 1}, Quat::AboutZ(10));
    node.SetLocalPose({5, -2}, Quat::AboutZ(40), {2, 3, 1});
    const Vec3 before = node.WorldPoint(container.splines[0].At(0.3f));
    // Adding the component enables it, and that does the reset.
    node.Add<SplinePositionResetter>();
    EXPECT_LT(node.Position().Length(), 1e-4f);
    EXPECT_LT(Distance(node.WorldPoint(container.splines[0].At(0.3f)), before), 1e-3f);
}

}  // namespace
}  // namespace quenrel
