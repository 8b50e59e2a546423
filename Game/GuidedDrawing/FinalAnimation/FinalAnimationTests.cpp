// How a finished drawing comes alive, and that nothing is left of it afterwards.
#include <gtest/gtest.h>

#include "Engine/Base/Time.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlaybackService.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"

namespace quenrel {
namespace {

using Motion = FinalDrawingAnimationMotionPlan;
using Part = FinalDrawingAnimationPartPlan;

// Builds steps with one stroke each under a container and plays plans on them, frame by frame. The
// log is captured from the start, so that tests can count the warnings.
class FinalAnimationTests : public testing::Test {
protected:
    // A step with one stroke.
    Node& AddStep(int index, Vec3 place) {
        Node& root = *container.GetOrCreateStepRoot(index);
        root.SetLocalPosition(place);
        auto& stroke = Node::Create("Stroke", &root).Add<LineMeshRenderer>();
        stroke.SetMaterial(Material::Make(Shader::Neon));
        PropertyBlock shine;
        // A colour under another name than the tint's: fading has to keep it, while _BaseColor is
        // left unset so that a test can see it removed again.
        shine.SetColor("_EmissionColor", {5, 0, 5, 1});
        stroke.Stroke()->Renderer()->SetProperties(shine);
        return root;
    }
    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> Play(std::vector<Part> parts) {
        // The plan ends with this call while the handle plays on, so playback can't depend on it
        // staying alive.
        const FinalDrawingAnimationPlan plan{{}, {}, std::move(parts)};
        return FinalDrawingAnimationPlaybackService().TryStart(&container, &plan);
    }
    static Renderer& StrokeOf(const Node& step) { return *step.GetBelow<MeshRenderer>(); }

    FrameLoop loop;
    DrawnStepsContainer& container = Node::Create("DrawnStepsRoot").Add<DrawnStepsContainer>();
    LogCapture log;
};

TEST_F(FinalAnimationTests, MovesPartsWithinPartsAndPutsEverythingBack) {
    Node &body = AddStep(0, {1, 0}), &arm = AddStep(1, {2, 0});
    const Motion turn{.MotionType = FinalMotionType::Rotate, .To = {0, 0, 90}, .Duration = 1, .Loops = 1};
    const auto handle =
        Play({{.PartName = "Body", .StepIndices = {0}, .Motions = {turn}},
              {.PartName = "Arm", .ParentPartIndex = 0, .StepIndices = {1}, .PivotLocalPosition = {2, 0}}});
    // Just short of the end: at 1 the endless sequence starts again at 0 degrees.
    loop.StepFor(0.999);
    // A quarter turn about the origin takes (1, 0) to (0, 1), and the arm, two out, to (0, 2).
    EXPECT_LT(Distance(body.Position(), Vec3(0, 1)), 0.02f);
    EXPECT_LT(Distance(arm.Position(), Vec3(0, 2)), 0.02f) << "it hangs on the body";

    handle->Stop();
    handle->Stop();
    loop.Step();
    // Stopping must hang the steps directly under the container again, with no turn left over.
    for (Node* step : {&body, &arm}) {
        EXPECT_EQ(step->Parent(), &container.GetNode());
        EXPECT_EQ(step->LocalRotation(), Quat());
    }
    EXPECT_EQ(arm.LocalPosition(), Vec3(2, 0));
    EXPECT_EQ(World::Current().FindNode("FinalDrawingRigRoot"), nullptr);
}

TEST_F(FinalAnimationTests, PlaysTheMotionsOfAGroupInTheirOrder) {
    Node& step = AddStep(0, {});
    const auto append = FinalMotionComposeMode::Append;
    const Motion move{.MotionType = FinalMotionType::Move,
                      .ComposeMode = append,
                      .To = {1, 0, 0},
                      .Duration = 1,
                      .Loops = 1,
                      .Ease = Easing::Linear};
    // Not appended, so it starts along with the move and, after its delay, runs from 0.5 to 1.5.
    const Motion turn{.MotionType = FinalMotionType::Rotate,
                      .To = {0, 0, 10},
                      .Duration = 1,
                      .Delay = 0.5f,
                      .Loops = 0,
                      .Ease = Easing::Linear};
    // Comes after the turn, from 1.5 to 3.5, where the group begins again; so 4 looks like 0.5.
    const Motion pause{.MotionType = FinalMotionType::Interval, .Duration = 2};
    const auto handle = Play({{.StepIndices = {0}, .Motions = {move, turn, pause}}});
    struct {
        double time;
        float x, degrees;
    } moments[] = {{0.5, 0.5f, 0}, {1, 1, 5}, {1.5, 1, 10}, {3.4, 1, 10}, {4, 0.5f, 0}};
    // The small allowance keeps rounding in the summed frame times from adding a frame.
    for (const auto& moment : moments) {
        while (Time::Now() < moment.time - 1e-6) loop.Step();
        EXPECT_NEAR(step.Position().x, moment.x, 0.02f) << moment.time;
        // An angle near 0 may come back as almost 360; the remainder makes it small again.
        EXPECT_NEAR(std::remainder(step.Rotation().ToEuler().z, 360.0f), moment.degrees, 0.2f) << moment.time;
    }
}

TEST_F(FinalAnimationTests, FadesTheTintAloneAndGivesTheGlowBack) {
    Renderer& stroke = StrokeOf(AddStep(0, {}));
    // Compared below to show that fading leaves the mesh alone.
    const uint64_t mesh = dynamic_cast<MeshRenderer&>(stroke).mesh->Version();
    // Reaches beyond both ends: the start is clamped to 1, and halfway the alpha is 0.5.
    const Motion fade{.MotionType = FinalMotionType::Alpha,
                      .From = {1.5f, 0, 0},
                      .To = {-0.5f, 0, 0},
                      .Duration = 1,
                      .Loops = 1,
                      .Ease = Easing::Linear};
    const auto handle = Play({{.StepIndices = {0}, .Motions = {fade}}});
    EXPECT_FLOAT_EQ(stroke.Properties().GetColor("_BaseColor")->a, 1);
    loop.StepFor(0.5);
    EXPECT_NEAR(stroke.Properties().GetColor("_BaseColor")->a, 0.25f, 0.03f) << "half of the ink, and half of its tint";
    EXPECT_EQ(stroke.Properties().GetColor("_EmissionColor"), (Color{5, 0, 5, 1}));
    EXPECT_EQ(dynamic_cast<MeshRenderer&>(stroke).mesh->Version(), mesh);

    handle->Stop();
    // The whole block comes back, so a tint that was not set before is unset again, not merely
    // opaque.
    EXPECT_EQ(stroke.Properties().GetColor("_BaseColor"), std::nullopt);
    EXPECT_EQ(stroke.Properties().GetColor("_EmissionColor"), (Color{5, 0, 5, 1}));
}

TEST_F(FinalAnimationTests, CopesWithPlansThatMakeNoSense) {
    const float nan = std::numeric_limits<float>::quiet_NaN();
    const Motion wild{.MotionType = FinalMotionType::Move, .To = {nan, 0, 0}, .Duration = 1};
    const Motion unknown{.MotionType = static_cast<FinalMotionType>(99), .Ease = static_cast<Easing>(-5)};
    Node& step = AddStep(0, {1, 2});
    // A part that is its own parent, a negative step, two parts that are each other's parents, a
    // pivot that is no number, parent 4 where the last is 3, and a rotation of length 0.
    const auto handle =
        Play({{.PartName = "Own parent", .ParentPartIndex = 0, .StepIndices = {-3, 0}, .Motions = {wild, unknown}},
              {.PartName = "Circle", .Optional = true, .ParentPartIndex = 2},
              {.PartName = "Circle", .Optional = true, .ParentPartIndex = 1, .PivotLocalPosition = {nan, 0}},
              {.PartName = "Lost", .ParentPartIndex = 4, .StepIndices = {7, 7}, .PivotLocalRotation = {0, 0, 0, 0}}});
    ASSERT_NE(handle, nullptr);
    loop.StepFor(1);
    EXPECT_EQ(step.Position(), Vec3(1, 2));
    EXPECT_EQ(log.Count("Invalid parent index 4 for part 3"), 1);
    EXPECT_EQ(log.Count("Step root for index 7 is missing in part 'Lost'"), 1);
    EXPECT_EQ(log.Count("Unsupported motion type: 99"), 1);
    // Just those three are reported, step 7 once though it is listed twice; the circle and the own
    // parent pass without a word.
    EXPECT_EQ(log.Lines().size(), 3u);
}

}  // namespace
}  // namespace quenrel
