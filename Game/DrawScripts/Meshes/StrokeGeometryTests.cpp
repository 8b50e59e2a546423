#include <gtest/gtest.h>

#include "Engine/Base/Random.h"
#include "Engine/Scene/World.h"
#include "Game/DrawScripts/Drawers/StrokeCenterLine.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshGeometryBuffer.h"
#include "Game/DrawScripts/Meshes/MeshStampGeometryBuffer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/Testing/FakeLineTypes.h"

namespace quenrel {
namespace {

// A scribble with everything a hand does: loops, clumps, stops, sharp corners, exact about-faces.
std::vector<Vec2> Scribble(int points) {
    Random::Seed(7);
    std::vector<Vec2> scribble = {{0, 0}};
    for (int i = 1; i < points; ++i) {
        const float angle = i % 50 == 0 ? Random::Range(0.0f, 6.3f) : static_cast<float>(i) * 0.07f;
        const float step = i % 9 == 0 ? 0.003f : Random::Range(0.01f, 0.4f);
        scribble.push_back(i % 61 == 2 ? scribble[static_cast<size_t>(i) - 2]
                                       : scribble.back() + Vec2{std::cos(angle), std::sin(angle)} * step);
    }
    return scribble;
}

constexpr StrokeCenterLine::Steps kSteps{.curveStep = 0.045f,
                                         .maxSubdiv = 16,
                                         .minSampleDistance = 0.034f,
                                         .minDistance = 0.016f,
                                         .step = 0.045f,
                                         .tremor = 0.006f};

TEST(StrokeCenterLine, GrowingGivesTheSameLineToTheLastBit) {
    const std::vector<Vec2> control = Scribble(400);
    StrokeCenterLine growing;
    std::vector<Vec2> before;
    for (size_t n = 2; n <= control.size(); ++n) {
        const size_t unchanged = growing.Build({control.data(), n}, n - n % 2, kSteps);
        ASSERT_TRUE(
            std::equal(before.begin(), before.begin() + static_cast<ptrdiff_t>(unchanged), growing.Points().begin()));
        if (n > 10) ASSERT_LE(growing.Points().size() - unchanged, 45u) << "only the last stretch is made again";
        before.assign(growing.Points().begin(), growing.Points().end());
        StrokeCenterLine whole;
        whole.Build({control.data(), n}, n, kSteps);
        ASSERT_TRUE(std::ranges::equal(whole.Points(), growing.Points())) << n;
        ASSERT_EQ(growing.Points().back(), control[n - 1]) << "it ends under the pointer";
    }
}

class StrokeMeshTest : public testing::Test {
protected:
    static MeshStroke& NewStroke() { return Node::Create("Stroke").Add<MeshStroke>(); }
    static void ExpectSame(const Mesh& a, const Mesh& b) {
        ASSERT_TRUE(std::ranges::equal(a.Vertices(), b.Vertices()));
        ASSERT_EQ(a.SubmeshCount(), b.SubmeshCount());
        for (int i = 0; i < a.SubmeshCount(); ++i) ASSERT_TRUE(std::ranges::equal(a.Indices(i), b.Indices(i)));
        ASSERT_EQ(a.GetBounds(), b.GetBounds());
    }
    // Builds a growing line once by its end alone and once as a whole, and compares.
    template <class Upload>
    static void GrowAndCompare(int points, Upload upload) {
        const std::vector<Vec2> control = Scribble(points);
        StrokeCenterLine line;
        MeshStroke &growing = NewStroke(), &whole = NewStroke();
        for (size_t n = 2; n <= control.size(); ++n) {
            const size_t unchanged = line.Build({control.data(), n}, n, kSteps);
            upload(true, growing, line.Points(), unchanged);
            if (n % 7 != 0) continue;
            upload(false, whole, line.Points(), 0);
            ExpectSame(*growing.Mesh(), *whole.Mesh());
            if (HasFatalFailure()) FAIL() << "with " << n << " points";
        }
    }

    World world;
};

TEST_F(StrokeMeshTest, ARibbonGrowsToTheSameTriangles) {
    MeshGeometryBuffer growing, whole;
    GrowAndCompare(400, [&](bool grows, MeshStroke& stroke, std::span<const Vec2> line, size_t unchanged) {
        (grows ? growing : whole).Upload(&stroke, line, {.z = 10, .halfWidth = 0.07f}, {}, unchanged);
    });
}

TEST_F(StrokeMeshTest, HoweverALineWasChangedItHasTheTrianglesOfANewOne) {
    const std::vector<Vec2> scribble = Scribble(100);
    const auto dress = [](LineMeshRenderer& line, LineDrawnType brush) {
        FakeLineTypes types;
        if (brush == LineDrawnType::StampWatercolor) {
            types.layers = {BrushStampLayerSettings::WatercolorBaseDefault,
                            BrushStampLayerSettings::WatercolorPigmentDefault};
        }
        line.ApplySettings(*types.CreateRuntime(brush, kBlack, 0.3f, LineAnimationType::None), 0);
    };
    const LineDrawnType brushes[] = {LineDrawnType::Contour, LineDrawnType::StampCrayon,
                                     LineDrawnType::StampWatercolor};
    for (size_t round = 0; round < 600; ++round) {
        auto& changed = NewStroke().GetNode().Add<LineMeshRenderer>();
        LineDrawnType brush = brushes[round % 3];
        dress(changed, brush);
        std::vector<Vec3> points;
        for (int change = 0; change < 4; ++change) {
            const size_t count = static_cast<size_t>(Random::Range(3.0f, 99.0f));
            const float way = change == 0 ? 0 : Random::Range(0.0f, 5.0f);
            if (way < 2) {
                points.clear();
                for (size_t i = 0; i < count; ++i) points.emplace_back(scribble[i], 0);
                way < 1 ? changed.SetPositions(points) : changed.SetCenter({scribble.data(), count});
            } else if (way < 3) {
                points.resize(count);
                changed.SetPositionCount(static_cast<int>(count));
            } else if (way < 4) {
                const size_t index = count % points.size();
                changed.SetPosition(static_cast<int>(index), points[index] += Vec3(0.1f, 0.2f));
            } else {
                dress(changed, brush = brushes[count % 3]);
            }
            if (Random::Range(0.0f, 1.0f) < 0.7f) changed.Rebuild();
        }
        changed.Rebuild();
        auto& fresh = NewStroke().GetNode().Add<LineMeshRenderer>();
        dress(fresh, brush);
        fresh.SetPositions(points);
        fresh.Rebuild();
        ASSERT_NO_FATAL_FAILURE(ExpectSame(*changed.Stroke()->Mesh(), *fresh.Stroke()->Mesh())) << round;
    }
}

TEST_F(StrokeMeshTest, ACalmRibbonHasFewPairsAndStaysOnItsLine) {
    constexpr float kRadius = 3, kStep = 0.04f, kHalfWidth = 0.07f;
    std::vector<Vec2> arc;
    for (int i = 0; i < 400; ++i) {
        const float angle = static_cast<float>(i) * kStep / kRadius;
        arc.push_back(Vec2{std::cos(angle), std::sin(angle)} * kRadius);
    }
    MeshStroke& stroke = NewStroke();
    MeshGeometryBuffer().Upload(&stroke, arc, {.z = 10, .halfWidth = kHalfWidth});
    std::vector<Vec2> outerEdge;
    for (const Vertex& vertex : stroke.Mesh()->Vertices()) {
        if (vertex.rim.side < 0) outerEdge.push_back(vertex.position.XY());
    }
    EXPECT_LT(outerEdge.size(), arc.size() / 3);
    for (size_t i = 1; i < outerEdge.size(); ++i) {
        ASSERT_NEAR(Lerp(outerEdge[i - 1], outerEdge[i], 0.5f).Length(), kRadius + kHalfWidth, kStep / 25) << i;
    }
}

TEST_F(StrokeMeshTest, StampsStayWhereTheyAreUntilTheyRunOut) {
    MeshStampGeometryBuffer growing, whole;
    BrushStampLayerSettings layers[] = {BrushStampLayerSettings::WatercolorBaseDefault,
                                        BrushStampLayerSettings::WatercolorPigmentDefault};
    const MeshStampGeometryBuffer::Look look{10, 0.14f, kBlack, LineDrawnType::StampWatercolor,
                                             StampMeshBuildQuality::LiveHigh};
    bool wentOn = false, ranOut = false;
    GrowAndCompare(400, [&](bool grows, MeshStroke& stroke, std::span<const Vec2> line, size_t unchanged) {
        (grows ? growing : whole).UploadLayers(&stroke, line, look, layers, {}, unchanged);
        if (grows) (growing.CanGoOn(stroke) ? wentOn : ranOut) = true;
        ASSERT_LE(stroke.Mesh()->Indices(0).size(), 1100u * 6);
    });
    EXPECT_TRUE(wentOn && ranOut);
}

TEST_F(StrokeMeshTest, StampsStandAtEvenSteps) {
    MeshStampGeometryBuffer buffer;
    MeshStroke& stroke = NewStroke();
    const MeshStampGeometryBuffer::Look look{10, 1, kBlack, LineDrawnType::StampPencil, StampMeshBuildQuality::Final};
    const Vec2 line[] = {{0, 0}, {4, 0}, {10, 0}};
    buffer.Upload(&stroke, line, look, BrushStampSettings::SafeDefault);
    const auto center = [&](size_t i) {
        const auto corners = stroke.Mesh()->Vertices().subspan(4 * i, 4);
        return (corners[0].position + corners[2].position).x / 2;
    };
    ASSERT_EQ(stroke.Mesh()->Vertices().size(), 4 * 37u);
    EXPECT_NEAR(center(35), 9.8f, 1e-4f);
    EXPECT_NEAR(center(36), 10, 1e-4f) << "one more at the end";

    buffer.Upload(&stroke, {line, 1}, look, BrushStampSettings::SafeDefault);
    EXPECT_EQ(stroke.Mesh()->Vertices().size(), 4u) << "a dot is one stamp";
}

// Whatever is thrown at it, every place on the line lies inside a triangle of the ribbon.
TEST_F(StrokeMeshTest, ARibbonHasNoGap) {
    const std::vector<Vec2> lines[] = {
        {{0, 0}, {1, 0}},
        {{0, 0}, {1, 0}, {0, 0}},                                  // back the same way
        {{0, 0}, {1, 0}, {1, 0}, {1, 0}, {1, 1}},                  // standing still
        {{0, 0}, {1, 0}, {0.2f, 0.1f}, {1, 0.2f}},                 // zigzag
        {{0, 0}, {0.01f, 0}, {0.01f, 0.01f}, {0, 0.01f}, {0, 0}},  // smaller than the brush
        Scribble(200),
    };
    for (const std::vector<Vec2>& line : lines) {
        MeshGeometryBuffer buffer;
        MeshStroke& stroke = NewStroke();
        buffer.Upload(&stroke, line, {.z = 10, .halfWidth = 0.07f});
        const auto vertices = stroke.Mesh()->Vertices();
        const auto indices = stroke.Mesh()->Indices();
        for (const Vertex& vertex : vertices) ASSERT_TRUE(IsFinite(vertex.position));
        const auto isCovered = [&](Vec2 p) {
            for (size_t i = 0; i < indices.size(); i += 3) {
                const Vec2 a = vertices[indices[i]].position.XY(), b = vertices[indices[i + 1]].position.XY(),
                           c = vertices[indices[i + 2]].position.XY();
                const float ab = Cross(b - a, p - a), bc = Cross(c - b, p - b), ca = Cross(a - c, p - c);
                constexpr float kEdge = 1e-6f;
                if ((ab >= -kEdge && bc >= -kEdge && ca >= -kEdge) || (ab <= kEdge && bc <= kEdge && ca <= kEdge)) {
                    return true;
                }
            }
            return false;
        };
        // Also at the sides, almost as far out as the brush reaches.
        for (size_t i = 1; i < line.size(); ++i) {
            const Vec2 side = (line[i] - line[i - 1]).Normalized().Perpendicular() * 0.06f;
            for (const float t : {0.0f, 0.3f, 0.6f, 1.0f}) {
                for (const Vec2 offset : {Vec2{}, side, -side}) {
                    EXPECT_TRUE(isCovered(Lerp(line[i - 1], line[i], t) + offset)) << i << " at " << t;
                }
            }
        }
    }
}

}  // namespace
}  // namespace quenrel
