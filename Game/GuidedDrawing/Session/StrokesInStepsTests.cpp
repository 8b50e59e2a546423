// Real drawers in a real guided drawing.
#include "Engine/Data/Resources.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/Testing/DrawingFixture.h"
#include "Game/Testing/FakeLineTypes.h"

namespace quenrel {
namespace {

class StrokesInStepsTest : public DrawingFixture {
protected:
    // The first step is a line of this length, in hundredths of a world unit.
    void Begin(int length = 800, bool moderation = false) {
        Resources::Open("Resources");
        auto& drawer = Node::Create("Drawer").Add<LineMeshDrawer>();
        drawer.Initialize(&router, &camera);
        const std::string svg = "<svg viewBox='0 0 2000 1000'><g id='a'><path d='M0 500 L" + std::to_string(length) +
                                " 500' stroke='#232B7A'/></g>"
                                "<g id='b'><path d='M0 300 L800 300' stroke='#232B7A'/></g></svg>";
        session = &DrawingTemplate("Test", svg).Instantiate();
        session->Construct(&drawer, nullptr, &lineTypes, &Node::Create("Steps").Add<DrawnStepsContainer>(), moderation);
        session->BeginSession();
        loop.StepFor(1.1);
    }
    void HalfAStroke() {
        for (int i = 0; i < 20; ++i) Mouse({300.0f + 20 * i, 600}, true);
    }
    size_t LinesOfCurrentStep() const { return session->StepManager()->CurrentStep()->Lines.size(); }
    static size_t StrokesOnScreen() { return World::Current().FindAll<LineMeshRenderer>().size(); }

    FakeLineTypes lineTypes;
    GuidedDrawingSession* session = nullptr;
};

TEST_F(StrokesInStepsTest, NextAndBackFirstEndTheStroke) {
    Begin();
    HalfAStroke();
    session->TryMoveToNextStep();
    Mouse({900, 600}, false);
    ASSERT_EQ(session->StepManager()->CurrentStepIndex(), 1);
    EXPECT_EQ(session->StepManager()->GetCompletedSteps()[0]->Lines.size(), 1u);
    EXPECT_EQ(LinesOfCurrentStep(), 0u);

    HalfAStroke();
    EXPECT_TRUE(session->UndoLastDrawnLine());
    Mouse({900, 600}, false);
    EXPECT_EQ(session->StepManager()->CurrentStepIndex(), 1);
    EXPECT_EQ(StrokesOnScreen(), 1u);
}

TEST_F(StrokesInStepsTest, BackTakesOnlyTheStrokeUnderTheFingerHoweverBadItIs) {
    Begin(800, true);
    session->UpdateLineWidth(0.02f);
    const auto at = [&](float x, float y) { return camera.WorldToScreen({x, y}); };
    Stroke(at(-6, 0), at(-5, 0));  // a bit of the hint, which goes along y 0
    ASSERT_EQ(LinesOfCurrentStep(), 1u);
    // One would be rejected when it is lifted, the other would clear the whole step.
    for (const float beside : {0.5f, 0.15f}) {
        for (float x = -10; x < -2; x += 0.2f) Mouse(at(x, beside), true);
        EXPECT_TRUE(session->UndoLastDrawnLine());
        Mouse(at(-2, beside), false);
        EXPECT_EQ(LinesOfCurrentStep(), 1u) << beside;
        EXPECT_EQ(StrokesOnScreen(), 1u) << beside;
    }
}

// Also when it is so long that it is handed over in parts.
TEST_F(StrokesInStepsTest, WhatAnotherFingerChoosesIsForTheNextStroke) {
    Begin();
    const Color first = session->StepManager()->CurrentStep()->FirstColor;
    const auto path = [](float t) { return Vec2{960 + 800 * std::sin(31 * t), 540 + 450 * std::sin(24 * t)}; };
    for (int i = 0; i <= 300; ++i) {
        Mouse(path(static_cast<float>(i) / 300), i < 300);
        if (i == 20) session->UpdateLineColor({0, 1, 0});
    }
    ASSERT_GE(LinesOfCurrentStep(), 2u);
    for (const LineData& part : session->StepManager()->CurrentStep()->Lines) {
        EXPECT_EQ(part.DrawnLine->TryGetSceneComponent<LineMeshRenderer>()->StartColor(), first) << "seen";
        EXPECT_EQ(part.LineSettings->lineColor, first) << "saved";
    }
    Stroke({300, 600}, {700, 600});
    EXPECT_EQ(session->StepManager()->CurrentStep()->Lines.back().LineSettings->lineColor, Color(0, 1, 0));
}

TEST_F(StrokesInStepsTest, BackTakesOnlyTheLastPartOfALongScribble) {
    Begin();
    Stroke([](float t) { return Vec2{960 + 800 * std::sin(31 * t), 540 + 450 * std::sin(24 * t)}; }, 300);
    const size_t parts = LinesOfCurrentStep();
    ASSERT_GE(parts, 2u);
    session->UndoLastDrawnLine();
    EXPECT_EQ(LinesOfCurrentStep(), parts - 1);
    EXPECT_EQ(StrokesOnScreen(), parts - 1);
}

TEST_F(StrokesInStepsTest, AHintIsNeverTinyAndNeverFillsTheView) {
    for (const auto& [length, fill] : {std::pair{100, 0.35f}, {800, 9.2f / 17.778f}, {2000, 0.8f}}) {
        camera.orthographicSize = 5;
        Begin(length);
        const float padded = static_cast<float>(length) / 100 + 1.2f;
        EXPECT_NEAR(padded / (2 * camera.orthographicSize * camera.Aspect()), fill, 0.001f) << length;
    }
}

TEST_F(StrokesInStepsTest, AHintStaysInViewWhenTheWindowGetsNarrower) {
    Begin(2000);
    Screen::Set(960, 1050, {0, 0, 960, 1050});
    loop.StepFor(1.1);
    EXPECT_LT(20 / camera.WorldUnitsPerPixel(), 960);
}

TEST_F(StrokesInStepsTest, AStrokeIsKeptAsFarAsItHadComeWhenTheWindowChangesItsSize) {
    Begin();
    size_t kept = 0;
    for (const Vec2 size : {Vec2{960, 1050}, Vec2{1280, 720}}) {  // the first moves the camera, the second doesn't
        HalfAStroke();
        const Vec2 end = camera.ScreenToWorld(Devices::Current().mouse.position).XY();
        Screen::Set(static_cast<int>(size.x), static_cast<int>(size.y), {0, 0, size.x, size.y});
        Mouse({700, 600}, true);
        Mouse({720, 600}, false);
        ASSERT_EQ(LinesOfCurrentStep(), ++kept);
        const auto line = session->StepManager()->CurrentStep()->GetDrawnLines().back();
        EXPECT_LT(Distance(line->Points().back().XY(), end), 0.001f);
        loop.StepFor(1.1);
    }
}

}  // namespace
}  // namespace quenrel
