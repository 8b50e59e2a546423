/*
 * Checks both comparers and the sample cache with made-up rectangles and lines whose scores can be
 * worked out independently. The fixture provides one cache at 15 points a unit and makes strokes
 * from lists of points. Random scribbles are scored by MeshComparer, which remembers earlier
 * strokes, and by a plain count over everything, and the two have to agree at each step. The other
 * tests use small fixed cases at the limits: thresholds, point counts, slivers and shapes without
 * area.
 */
#include <gmock/gmock.h>

#include "Engine/Base/Random.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Scoring/LineComparer.h"
#include "Game/GuidedDrawing/Scoring/MeshComparer.h"

namespace quenrel {
namespace {

using Lines = std::vector<std::shared_ptr<DrawnLine>>;

// Each rectangle is a mesh of its own, made of two triangles that share a diagonal. Meshes and id
// can be changed between calls to play a changed shape or another step.
class FakeShape : public IMeshReferenceSource {
public:
    ReferenceMeshes meshes;
    // Must not be 0, for which the cache builds nothing.
    int id = 7;

    FakeShape(std::initializer_list<std::pair<Vec2, Vec2>> rectangles) {
        for (const auto& [min, max] : rectangles) {
            auto mesh = std::make_shared<HintMesh>();
            for (const Vec2 corner : {min, Vec2{max.x, min.y}, max, Vec2{min.x, max.y}}) {
                mesh->vertices.push_back({Vec3(corner), {}, {}, {}});
            }
            mesh->indices = {0, 1, 2, 2, 3, 0};
            meshes.push_back(mesh);
        }
    }
    int ReferenceId() const override { return id; }
    HintReferenceKind ReferenceKind() const override { return HintReferenceKind::Mesh; }
    bool IsReferenceReady() const override { return true; }
    Mat4 LocalToWorldMatrix() const override { return {}; }
    ReferenceMeshes GetReferenceMeshes() override { return meshes; }
};

class FakeCurves : public ILineReferenceSource {
public:
    SplineContainer container;
    int ReferenceId() const override { return 7; }
    HintReferenceKind ReferenceKind() const override { return HintReferenceKind::Line; }
    bool IsReferenceReady() const override { return true; }
    Mat4 LocalToWorldMatrix() const override { return {}; }
    const SplineContainer* GetReferenceSplines() const override { return &container; }
};

class Scorers : public testing::Test {
protected:
    FrameLoop loop;
    ReferenceCache cache{15};

    std::shared_ptr<DrawnLine> Stroke(const std::vector<Vec3>& points, float width) {
        auto line = DrawnLine::FromMeshStroke(&Node::Create("Stroke").Add<MeshStroke>());
        line->SetSnapshotFromPoints(points, width, kBlack, {});
        return line;
    }
    // Starts in or around the shape and wanders in small steps, so that points fall on both sides
    // of its rim. It may also be a single point.
    std::shared_ptr<DrawnLine> Scribble() {
        std::vector<Vec3> points{{Random::Range(-1.0f, 5.0f), Random::Range(-1.0f, 5.0f)}};
        for (int i = Random::Range(0, 60); i > 0; --i) {
            points.push_back(points.back() + Vec3(Random::Range(-0.3f, 0.3f), Random::Range(-0.3f, 0.3f)));
        }
        return Stroke(points, Random::Range(0.01f, 0.5f));
    }
};

// As the rules say it, without any short cut.
SimilarityMetrics ScoreAllOver(const TriMeshEntry& shape, const Lines& lines) {
    const auto distance = [](Vec2 p, Vec2 a, Vec2 b) {
        const float length2 = (b - a).LengthSquared();
        const float t = length2 < 1e-12f ? 0 : std::clamp(Dot(p - a, b - a) / length2, 0.0f, 1.0f);
        return Distance(p, a + (b - a) * t);
    };
    int covered = 0, inside = 0, points = 0;
    for (const Vec2 sample : shape.SamplePoints) {
        covered += std::any_of(lines.begin(), lines.end(), [&](const auto& line) {
            // The numbers of CoverageReach, written out again so that a change there shows up
            // here.
            const float reach = 0.2f * std::clamp(std::pow(line->Width() / 0.2f, 0.6f), 0.55f, 1.65f);
            for (int i = 0; i < line->PointCount(); ++i) {
                // The first point is paired with itself, as in MeshComparer::Add.
                const Vec2 from = line->GetPoint(std::max(i - 1, 0)).XY();
                if (distance(sample, from, line->GetPoint(i).XY()) <= reach) return true;
            }
            return false;
        });
    }
    for (const auto& line : lines) {
        for (const Vec3 point : line->Points()) {
            ++points;
            for (size_t t = 0; t < shape.TriVerts.size(); t += 3) {
                const Vec2 p = point.XY(), *c = &shape.TriVerts[t];
                const bool ab = Cross(p - c[1], c[0] - c[1]) < 0, bc = Cross(p - c[2], c[1] - c[2]) < 0;
                // Goes on to the next triangle unless all three signs agree.
                if (ab != bc || bc != (Cross(p - c[0], c[2] - c[0]) < 0)) continue;
                ++inside;
                // The rectangles in the test overlap, and a point in both may count only once.
                break;
            }
        }
    }
    const auto samples = static_cast<float>(shape.SamplePoints.size());
    if (points == 0) return {0, 1};
    const float outside = 1 - static_cast<float>(inside) / static_cast<float>(points);
    return {static_cast<float>(covered) / samples, outside * std::min(static_cast<float>(points) / samples, 1.0f)};
}

TEST_F(Scorers, RememberWhatStrokesCoverWithoutChangingTheScore) {
    FakeShape shape{{{0, 0}, {4, 4}}, {{3, 3}, {4.5f, 4.5f}}};
    MeshComparer comparer(&cache);
    Random::Seed(5);
    Lines lines;
    for (int i = 0; i < 45; ++i) {
        // At i = 6 there are six strokes; three go and one is added. The comparer takes strokes
        // off its end and keeps the first three.
        if (i % 7 == 6) lines.resize(lines.size() / 2);  // undo
        // Now no stroke is where it was, so all of them are scored again.
        if (i % 11 == 10) lines.erase(lines.begin());
        // The meshes stay the same, but a new id gives another seed and other samples. The
        // comparer has to drop all it remembers.
        if (i == 40) shape.id = 8;  // another step
        lines.push_back(Scribble());
        const SimilarityMetrics score = comparer.Calculate(lines, &shape);
        const SimilarityMetrics expected = ScoreAllOver(*cache.TryGetTriMesh(&shape), lines);
        ASSERT_FLOAT_EQ(score.Coverage, expected.Coverage) << i;
        ASSERT_FLOAT_EQ(score.Error, expected.Error) << i;
    }
    // Empties the comparer stroke by stroke. With no points left the error is 1, not 0.
    EXPECT_EQ(comparer.Calculate({}, &shape), (SimilarityMetrics{0, 1}));
}

TEST_F(Scorers, TurnAwayStrokesByTheirWayAndNotByTheirPoints) {
    FakeShape shape{{{0, 0}, {2, 2}}};
    MeshComparer comparer(&cache);
    const auto accepts = [&](const std::vector<Vec3>& points) {
        // Judged from nine points on; 0.15 of the places along the stroke have to be within 0.075
        // of the shape.
        return comparer.IsLineAcceptableByPoints(*Stroke(points, 0.1f), &shape, 9, 0.075f, 0.15f);
    };
    std::vector<Vec3> outside(9, Vec3(5, 5));
    for (size_t i = 0; i < outside.size(); ++i) outside[i].x += static_cast<float>(i) * 0.1f;
    EXPECT_FALSE(accepts(outside));
    EXPECT_TRUE(accepts({outside.begin(), outside.end() - 1}));  // eight points are never judged
    outside.emplace_back(1, 1);                                  // one long way in
    // Of 72 places now 31 fit, about 0.43: 8 at the end of the long way in, which is cut into 32
    // pieces, and all 23 of this last segment.
    outside.emplace_back(1.9f, 0.1f);
    EXPECT_TRUE(accepts(outside));
}

TEST_F(Scorers, CompareLinesOfAnyLengthAndPlace) {
    FakeCurves curves;
    // One line is 7 units long, the other half a unit, yet each makes up half of the coverage.
    curves.container.splines.emplace_back(std::vector<Knot>{{{-8, -3}, {}, {}}, {{-1, -3}, {}, {}}}, false);
    curves.container.splines.emplace_back(std::vector<Knot>{{{2, 2}, {}, {}}, {{2.5f, 2}, {}, {}}}, false);
    LineComparer comparer;
    // Without strokes LineComparer gives 0 for both values, unlike MeshComparer, whose error is 1.
    EXPECT_EQ(comparer.Calculate({}, &curves), SimilarityMetrics());
    // As far off as still counts: 0.075 and half the stroke's width.
    EXPECT_EQ(comparer.Calculate({Stroke({{-8, -3.1249f}, {-1, -3.1249f}}, 0.1f)}, &curves),
              (SimilarityMetrics{0.5f, 0}));
    // Just beyond 0.125, nothing is covered and each point of the stroke is an error.
    EXPECT_EQ(comparer.Calculate({Stroke({{-8, -3.1251f}, {-1, -3.1251f}}, 0.1f)}, &curves), (SimilarityMetrics{0, 1}));
    const SimilarityMetrics tap = comparer.Calculate({Stroke({{2.25f, 2}}, 0)}, &curves);
    // Two knots give 11 points, and three of them are within 0.075 of the tap. The other line adds
    // nothing, hence the half.
    EXPECT_FLOAT_EQ(tap.Coverage, 3.0f / 11 / 2);
    EXPECT_FLOAT_EQ(tap.Error, 0);
}

TEST_F(Scorers, SpreadSamplesEvenlyAndTheSameEveryTime) {
    FakeShape square{{{0, 0}, {3, 3}}};
    const auto samples = cache.TryGetTriMesh(&square)->SamplePoints;
    EXPECT_NEAR(static_cast<double>(samples.size()), 9 * 15 * 15 * 0.55, 90);
    // The step comes out above 0.08, so this is a little less than the real inset and leaves room
    // for rounding.
    const float inset = 0.18f * 0.08f;
    for (const Vec2 p : samples) {
        EXPECT_TRUE(p.x > inset && p.y > inset && p.x < 3 - inset && p.y < 3 - inset);
    }
    // A fresh cache has nothing to reuse, so equal samples show that they depend on shape and id
    // alone.
    ReferenceCache again(15);
    EXPECT_EQ(again.TryGetTriMesh(&square)->SamplePoints, samples);
    square.meshes = FakeShape{{{0, 0}, {1, 1}}}.meshes;  // the shape has changed
    // The id is the same, so the new meshes alone must cause the rebuild. An area of 1 aims at 124
    // samples instead of 1114.
    EXPECT_LT(cache.TryGetTriMesh(&square)->SamplePoints.size(), samples.size() / 5);
}

TEST_F(Scorers, ForgetNoPartOfAShapeHoweverSmall) {
    // The sliver is 0.001 wide, less than the inset on either side, so no place of the lattice can
    // be in it.
    FakeShape withCrack{{{0, 0}, {3, 3}}, {{5, 0}, {5.001f, 3}}};
    const auto samples = cache.TryGetTriMesh(&withCrack)->SamplePoints;
    // The one sample is the centre that SampleMissedIslands adds.
    EXPECT_EQ(std::count_if(samples.begin(), samples.end(), [](Vec2 p) { return p.x > 4; }), 1);

    withCrack.id = 8;
    withCrack.meshes = FakeShape{{{0, 0}, {0.01f, 0.01f}}}.meshes;
    // By its area this square would get a single sample; kFewestSamples raises that to 12.
    EXPECT_GE(cache.TryGetTriMesh(&withCrack)->SamplePoints.size(), 12u);
    withCrack.id = 9;
    withCrack.meshes = FakeShape{{{0, 0}, {3, 0}}}.meshes;
    // Without height both triangles have no area and are dropped, so there is nothing to build.
    EXPECT_EQ(cache.TryGetTriMesh(&withCrack), nullptr);
}

}  // namespace
}  // namespace quenrel
