/*
 * Turns a closed spline into two meshes for a hint. The spline is sampled once, and both the
 * filled area and the band along the edge are built from those same points, so they follow the
 * same edge. The meshes are new for each call, and no state is kept between calls.
 */
#include "Game/GuidedDrawing/HintShape.h"

#include "Engine/Spline/Tessellator.h"

namespace quenrel {

namespace {

constexpr float kSegmentLength = 0.035f;

// Once around, without coming back to the first point.
std::vector<Vec3> SampleContour(const Spline& spline) {
    // A length of 1 gives 28.6, so 29 segments. Short shapes still get 24, and very long ones stop
    // at 2048, with longer segments instead.
    const int segments = static_cast<int>(std::clamp(std::ceil(spline.Length() / kSegmentLength), 24.0f, 2048.0f));
    std::vector<Vec3> contour;
    for (int i = 0; i < segments; ++i) {
        contour.emplace_back(spline.At(static_cast<float>(i) / static_cast<float>(segments)).XY());
    }
    return contour;
}

std::shared_ptr<HintMesh> BuildFill(const std::vector<Vec3>& contour) {
    Triangles triangles = Tessellate(contour);
    // Without triangles there is no area, and the null tells Of to give up on the outline as well.
    if (triangles.indices.empty()) return nullptr;
    auto mesh = std::make_shared<HintMesh>();
    for (const Vec3 vertex : triangles.vertices) mesh->vertices.push_back({vertex, {}, {}, {}});
    mesh->indices = std::move(triangles.indices);
    return mesh;
}

// A piece for each segment. Along it, u is the way from the first point in world units, and v is 0 and 1 at the rims.
std::shared_ptr<HintMesh> BuildOutline(const std::vector<Vec3>& contour, float thickness) {
    auto mesh = std::make_shared<HintMesh>();
    float along = 0;
    for (size_t i = 0; i < contour.size(); ++i) {
        const Vec3 a = contour[i], b = contour[(i + 1) % contour.size()];
        const float length = Distance(a, b);
        // Points that coincide have no direction, and the division by their distance below would
        // fail.
        if (length < 1e-5f) continue;
        const Vec2 normal = (b - a).XY().Perpendicular() / length;
        const Vec3 side(normal * (thickness / 2));
        // Every segment has four vertices of its own, sharing none with its neighbours, since the
        // normal differs from one to the next.
        const auto first = static_cast<uint32_t>(mesh->vertices.size());
        mesh->vertices.push_back({a - side, {along, 0}, {}, Rim::Right(normal)});
        mesh->vertices.push_back({a + side, {along, 1}, {}, Rim::Left(normal)});
        // Raised between the two pairs, so u grows across the piece and the next one goes on from
        // there: two segments of 0.03 run from 0 to 0.03 and from 0.03 to 0.06.
        along += length;
        mesh->vertices.push_back({b - side, {along, 0}, {}, Rim::Right(normal)});
        mesh->vertices.push_back({b + side, {along, 1}, {}, Rim::Left(normal)});
        // Vertices 0 and 1 are the two rims at a, 2 and 3 those at b. The two triangles share the
        // diagonal from 1 to 2 and wind the same way.
        for (const uint32_t corner : {0u, 2u, 1u, 2u, 3u, 1u}) mesh->indices.push_back(first + corner);
    }
    return mesh;
}

}  // namespace

HintShape HintShape::Of(const Spline& spline, float outlineThickness) {
    const std::vector<Vec3> contour = SampleContour(spline);
    std::shared_ptr<HintMesh> fill = BuildFill(contour);
    if (!fill) return {};
    return {std::move(fill), BuildOutline(contour, outlineThickness)};
}

}  // namespace quenrel
