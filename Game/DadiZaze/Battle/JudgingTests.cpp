// From the pointer to the verdict on a stroke.
#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Renderer.h"
#include "Game/DadiZaze/Battle/DadiZazeFigureController.h"
#include "Game/DadiZaze/Battle/LineWobbleAnimator.h"
#include "Game/DadiZaze/Battle/SimpleLineInput.h"
#include "Game/DadiZaze/Rules/DotCoverageEvaluator.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"
#include "Game/Testing/NewPlayer.h"

namespace quenrel {
namespace {

// The figure is a straight line at y = 1 whose 21 dots lie at x = 0, 1 ... 20.
class JudgingTest : public NewPlayer {
protected:
    JudgingTest() {
        input.inputRouter = router;
        input.Init(&camera);
        input.GetNode().Wake();
        Node& hint = Node::Create("Hint");
        hint.SetPosition({0, 1, 0});
        hint.Add<SplineContainer>().splines = {Spline({{.position = {0, 0, 0}}, {.position = {20, 0, 0}}}, false)};
        judge.SetCurrentHint(&hint.Add<SplineStepHost>());
        judge.FigureCompleted.Subscribe(&judge, [this](const SpellStroke& figure, float) { judged.push_back(figure); });
        judge.FigureFailed.Subscribe(&judge, [this](const SpellStroke& figure) { judged.push_back(figure); });
    }
    Vec2 Dot(int index) const { return camera.WorldToScreen(Vec3(static_cast<float>(index), 1, 0)); }
    void PutDownAndCover(int dots) {
        router.PrimaryDown.Raise(Dot(0));
        for (int i = 0; i < dots; ++i) router.PrimaryMove.Raise(Dot(i));
    }
    void Cover(int dots, double seconds = 0) {
        PutDownAndCover(dots);
        loop.StepFor(seconds);
        router.PrimaryUp.Raise(Dot(dots - 1));
    }
    size_t StrokesOnSheet() const { return input.GetNode().Children().size(); }

    Camera& camera = Node::Create("Camera").Add<Camera>();
    InputRouter& router = Node::Create("Router").Add<InputRouter>();
    SimpleLineInput& input = Node::Create("Input").AddAsleep<SimpleLineInput>();
    DotCoverageEvaluator evaluator{0.25f};
    DadiZazeFigureController judge{&input, evaluator, nullptr, 0.4f, 0.8f, 0.08f};
    std::vector<SpellStroke> judged;
};

TEST_F(JudgingTest, AQuickStrokeCountsWhereTheMachineTookFewPointsOfIt) {
    router.PrimaryDown.Raise(Dot(0));
    router.PrimaryMove.Raise(Dot(12));
    router.PrimaryUp.Raise(Dot(20));
    ASSERT_EQ(judged.size(), 1u);
    EXPECT_EQ(judged[0].Accuracy, 1);
}

TEST_F(JudgingTest, AScribbleThatCrossesTheWholeFigureCompletesNothing) {
    router.PrimaryDown.Raise(Dot(0));
    for (int i = 0; i <= 20; ++i) router.PrimaryMove.Raise((Dot(i) + Dot(i + 1)) / 2 + Vec2(0, i % 2 ? 200 : -200));
    router.PrimaryUp.Raise(Dot(20));
    EXPECT_TRUE(judged.empty());
}

TEST_F(JudgingTest, TheDotsCoveredDecide) {
    struct Case {
        int dots;
        std::optional<bool> isValid;
        float accuracy = 0;
    };
    for (const Case& c : {Case{1, {}},
                          {4, false},
                          {5, {}},
                          {8, {}},
                          {9, true, 0.0519f},
                          {18, true, 0.8312f},
                          {19, true, 0.9177f},
                          {20, true, 1}}) {
        SCOPED_TRACE(c.dots);
        judged.clear();
        Cover(c.dots);
        ASSERT_EQ(judged.size(), c.isValid ? 1u : 0u);
        if (!c.isValid) continue;
        EXPECT_EQ(judged[0].IsValid, c.isValid);
        EXPECT_NEAR(judged[0].Accuracy, c.accuracy, 1e-4);
        EXPECT_EQ(judged[0].lines[0].Points.size(), static_cast<size_t>(c.dots));  // none twice
    }
}

TEST_F(JudgingTest, APauseCountsFromTheLastStrokeButNotFromATap) {
    loop.StepFor(3);
    Cover(6);
    loop.StepFor(0.5);
    Cover(1);
    loop.StepFor(0.5);
    Cover(3, 0.5);
    ASSERT_EQ(judged.size(), 1u);
    EXPECT_EQ(judged[0].lines[0].PauseBeforeMs, 1000);
    EXPECT_NEAR(judged[0].lines[0].DurationSec, 0.5, 1e-3);
    loop.StepFor(1.5);
    EXPECT_EQ(StrokesOnSheet(), 0u);
}

TEST_F(JudgingTest, AStrokeThatIsGivenUpLeavesNothing) {
    PutDownAndCover(21);
    router.PrimaryCancelled.Raise();
    EXPECT_EQ(StrokesOnSheet(), 0u);
    PutDownAndCover(21);
    input.Enable(false);
    Cover(21);
    EXPECT_EQ(StrokesOnSheet(), 0u);
    EXPECT_TRUE(judged.empty());
}

TEST_F(JudgingTest, AWobblingLineSwaysAlongItsDirectionOnly) {
    auto& line = Node::Create("Line").Add<LineRenderer>();
    line.SetPositions({{0, 0, 0}, {5, 0, 0}});
    line.GetNode().Add<LineWobbleAnimator>();
    loop.StepFor(0.5);
    ASSERT_EQ(line.PositionCount(), 6);
    EXPECT_NEAR(line.Position(5).x, 5, 1e-4);
    EXPECT_NE(line.Position(5).y, 0);
    EXPECT_LE(std::abs(line.Position(5).y), 0.16f);
}

}  // namespace
}  // namespace quenrel
