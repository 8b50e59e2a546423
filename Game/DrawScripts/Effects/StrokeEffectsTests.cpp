/*
 * Checks the stroke effects and the removal animators by running the fixture's loop and looking at
 * the mesh, the tint or the node afterwards. Stroke builds a sine-shaped line and attaches the
 * wanted effect, so the tests differ mainly in effect, length and time. A change of the mesh's
 * version serves as the sign that a stroke moves, and the red of its tint tells whether it is
 * dark.
 */
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Game/DrawScripts/Effects/MeshLineAnimatorFactory.h"
#include "Game/DrawScripts/Effects/MeshLineRemovalAnimator.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/Testing/DrawingFixture.h"

namespace quenrel {
namespace {

class StrokeEffectsTest : public DrawingFixture {
protected:
    // A fixed seed makes the random effects run the same way each time, so exact expectations such
    // as the two dark strokes hold.
    StrokeEffectsTest() { Random::Seed(3); }

    static LineMeshRenderer& Stroke(LineAnimationType effect = LineAnimationType::None, float length = 4) {
        auto& line = Node::Create("Stroke").Add<LineMeshRenderer>();
        LineRuntimeSettings settings;
        settings.lineMaterial = Material::Make(Shader::Ink);
        settings.lineColor = kWhite;
        settings.lineWidth = 0.1f;
        settings.animationType = effect;
        line.ApplySettings(settings, 0);
        std::vector<Vec3> points;
        // About 80 points. With length 4 they run from (-2, sin(-2)) towards (2, sin(2)).
        for (float x = 0; x <= 1; x += 0.0125f) points.push_back({(x - 0.5f) * length, std::sin((x - 0.5f) * length)});
        line.SetPositions(points);
        MeshLineAnimatorFactory::Attach(line.Stroke(), settings);
        return line;
    }
};

TEST_F(StrokeEffectsTest, AStrokeMovesAroundWhereItWasDrawn) {
    using enum LineAnimationType;
    for (const LineAnimationType effect : {PulseWidth, WobbleForm, WaveAnimator, LightningForkLine}) {
        LineMeshRenderer& line = Stroke(effect);
        const Mesh& mesh = *line.Stroke()->Mesh();
        Bounds seen;
        int changes = 0;
        for (int i = 0; i < 90; ++i) {
            const uint64_t version = mesh.Version();
            loop.Step();
            changes += mesh.Version() != version;
            for (const Vertex& vertex : mesh.Vertices()) ASSERT_TRUE(IsFinite(vertex.position));
            if (!mesh.Vertices().empty()) seen.Add(mesh.GetBounds());
        }
        EXPECT_GT(changes, 30) << static_cast<int>(effect);
        // The drawn points span -2 .. 2 in x and reach 1 in y, which leaves 0.6 for displacement
        // and width.
        EXPECT_TRUE(seen.min.x > -2.6f && seen.max.x < 2.6f && seen.max.y < 1.6f) << static_cast<int>(effect);
        // Saved while it moves, it is what was drawn. (The pulse only changes the width.)
        const auto record = DrawnLine::FromLineMeshRenderer(&line);
        // A wave may shift the first point by its amplitude of 0.15, hence 0.2; for the others the
        // drawn point must come back almost exactly.
        EXPECT_NEAR(record->GetPoint(0).y, std::sin(-2.0f), effect == WaveAnimator ? 0.2f : 1e-4f);
        line.GetNode().Destroy();
    }
}

TEST_F(StrokeEffectsTest, AStrokeStillMovesWhenTheGameHasRunForMonths) {
    // Ten million seconds are about 116 days. A float of that size counts whole seconds only, so
    // noise sampled at such a time would stand still during the 0.2 s below.
    Time::BeginFrame(1e7f, 1e7f);
    const Mesh& mesh = *Stroke(LineAnimationType::WobbleForm).Stroke()->Mesh();
    loop.StepFor(1);
    const Bounds before = mesh.GetBounds();
    loop.StepFor(0.2);
    EXPECT_GT(Distance(mesh.GetBounds().min, before.min), 0.001f);
}

TEST_F(StrokeEffectsTest, AnEffectShrinksWithAShortStroke) {
    using enum LineAnimationType;
    // The tiny wave gets an amplitude of 0.15 * 0.001 / 2 = 0.000075, which is lost in a width of
    // 0.1, so its ratio stays 1.
    const struct {
        LineAnimationType effect;
        float length, fattest;  // the latter in widths of the stroke
    } cases[] = {{PulseWidth, 0.001f, 1}, {PulseWidth, 1.05f, 2}, {PulseWidth, 4, 3}, {WaveAnimator, 0.001f, 1}};
    for (const auto& c : cases) {
        // Starts without an effect, so that the resting width can be measured before one is
        // attached.
        LineMeshRenderer& line = Stroke();
        line.SetPositions(std::vector<Vec3>{{0, 0}, {c.length, 0}});
        // The line is horizontal, so the height of its bounds is the stroke's width.
        const auto width = [&] { return line.Stroke()->Mesh()->GetBounds().Size().y; };
        const float still = width();
        MeshLineAnimatorFactory::Attach(line.Stroke(), {.animationType = c.effect});
        float most = 0;
        for (int i = 0; i < 90; ++i) {
            loop.Step();
            most = std::max(most, width());
        }
        EXPECT_NEAR(most / still, c.fattest, 0.05f) << c.length;
    }
}

TEST_F(StrokeEffectsTest, WhatIsDrawnWhenEnoughInkMovesRestsUntilSomeIsTakenAway) {
    const auto moves = [&](const LineMeshRenderer& line) {
        const uint64_t version = line.Stroke()->Mesh()->Version();
        loop.StepFor(0.1);
        return line.Stroke()->Mesh()->Version() != version;
    };
    const LineMeshRenderer& outline = Stroke(LineAnimationType::WaveAnimator, 40);
    std::vector<LineMeshRenderer*> scribbles;
    // The sine makes a stroke about a fifth longer than its span: the outline counts for some 48
    // and a scribble for some 36. Ten scribbles bring the sum past the 400 of MovingInk, so index
    // 9 is the last that moves.
    for (int i = 0; i < 40; ++i) scribbles.push_back(&Stroke(LineAnimationType::WaveAnimator, 30));
    EXPECT_TRUE(moves(outline));
    EXPECT_TRUE(moves(*scribbles[9]));
    EXPECT_FALSE(moves(*scribbles[20]));
    EXPECT_FALSE(moves(*scribbles[39]));

    // Without this scribble the sum falls to about 372, below the limit. A new stroke may move
    // then, but one that already rests isn't woken.
    scribbles[9]->GetNode().Add<MeshLineRemovalAnimator>();
    EXPECT_TRUE(moves(Stroke(LineAnimationType::WaveAnimator))) << "at once, though the other still dissolves";
    EXPECT_FALSE(moves(*scribbles[39]));
}

TEST_F(StrokeEffectsTest, AtMostTwoStrokesAreDarkAtATime) {
    std::vector<Renderer*> strokes;
    for (int i = 0; i < 12; ++i) strokes.push_back(Stroke(LineAnimationType::Flicker).Stroke()->Renderer());
    long most = 0;
    for (int i = 0; i < 1200; ++i) {
        loop.Step();
        most = std::max(most, std::ranges::count_if(strokes, [](const Renderer* stroke) {
                            // The colour is read without a check, so a flickering stroke must have
                            // set its own _BaseColor.
                            return stroke->Properties().GetColor("_BaseColor")->r < 0.5f;
                        }));
    }
    // Equality shows both that the limit is kept and that it is reached within the 1200 frames.
    EXPECT_EQ(most, 2);
}

TEST_F(StrokeEffectsTest, AStrokeThatIsHiddenWhileDarkComesBackBright) {
    Renderer& stroke = *Stroke(LineAnimationType::Flicker).Stroke()->Renderer();
    const auto brightness = [&] { return stroke.Properties().GetColor("_BaseColor")->r; };
    // Waits up to 600 frames for a dark moment; the assertion below fails if none came.
    for (int i = 0; i < 600 && brightness() > 0.5f; ++i) loop.Step();
    ASSERT_LT(brightness(), 0.5f);
    // No frame runs between these calls and the check, so switching the node off and on must
    // itself restore the brightness.
    stroke.GetNode().SetActive(false);
    stroke.GetNode().SetActive(true);
    EXPECT_GT(brightness(), 0.8f);
}

TEST_F(StrokeEffectsTest, ARemovedStrokeDissolvesAndIsGone) {
    const Ref<Node> stroke = Stroke().GetNode();
    stroke->Add<MeshLineRemovalAnimator>();
    // Half of the one-second dissolve, so alpha should be near 0.5.
    loop.StepFor(0.5);
    ASSERT_TRUE(stroke);
    EXPECT_NEAR(stroke->Get<LineMeshRenderer>()->StartColor().a, 0.5f, 0.05f);
    loop.StepFor(0.6);
    EXPECT_FALSE(stroke);

    const Ref<Node> dot = Stroke().GetNode();
    dot->Get<LineMeshRenderer>()->SetPositionCount(1);
    // No frame follows: the node must be gone as soon as the animator is added.
    dot->Add<MeshLineRemovalAnimator>();
    EXPECT_FALSE(dot) << "nothing is left of a single point";

    const Ref<Node> line = Node::Create("Line");
    line->Add<LineRenderer>().SetPositions({{0, 0}, {1, 0}});
    // The plain LineRenderer has a removal animator of its own, held to the same second.
    line->Add<LineRemovalAnimator>();
    loop.StepFor(1.1);
    EXPECT_FALSE(line);
}

}  // namespace
}  // namespace quenrel
