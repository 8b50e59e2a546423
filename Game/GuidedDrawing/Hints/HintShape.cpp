#include "Game/GuidedDrawing/Hints/HintShape.h"

#include "Engine/Spline/Tessellator.h"

namespace quenrel {

namespace {

constexpr float kSegmentLength = 0.035f;
constexpr float kHairsBreadth = 0.005f;  // shapes that come this close to each other touch

struct Contour {
    std::vector<Vec3> points;   // once around, without coming back to the first one
    std::vector<Vec2> sides;    // to the left of each point, so long that bands of one width meet there
    std::vector<bool> touches;  // of each point, whether another shape lies just beyond it
    bool isClockwise = false;

    Vec2 Outward(size_t i) const { return sides[i].Normalized() * (isClockwise ? 1.0f : -1.0f); }
    bool IsSeam(size_t i) const { return touches[i] && touches[(i + 1) % touches.size()]; }  // up to the next point
};

Contour SampleContour(const Spline& spline) {
    const int segments = static_cast<int>(std::clamp(std::ceil(spline.Length() / kSegmentLength), 24.0f, 2048.0f));
    Contour contour;
    for (int i = 0; i < segments; ++i) {
        const Vec3 point(spline.At(static_cast<float>(i) / static_cast<float>(segments)).XY());
        if (contour.points.empty() || Distance(point, contour.points.back()) > 1e-5f) contour.points.push_back(point);
    }
    const size_t count = contour.points.size();
    float area = 0;
    for (size_t i = 0; i < count; ++i) {
        const Vec2 before = contour.points[(i + count - 1) % count].XY(), here = contour.points[i].XY();
        const Vec2 left = (here - before).Normalized().Perpendicular();
        const Vec2 middle =
            (left + (contour.points[(i + 1) % count].XY() - here).Normalized().Perpendicular()).Normalized();
        contour.sides.push_back(middle / std::max(Dot(middle, left), 0.5f));
        area += Cross(before, here);
    }
    contour.touches.resize(count);
    contour.isClockwise = area <= 0;
    return contour;
}

// By the same rule as the triangles: the edge winds around the place.
bool Encloses(const std::vector<Vec3>& closedEdge, Vec2 place) {
    int winding = 0;
    for (size_t i = 1; i < closedEdge.size(); ++i) {
        const Vec2 a = closedEdge[i - 1].XY() - place, b = closedEdge[i].XY() - place;
        if (a.y <= 0 && b.y > 0 && Cross(a, b) > 0) ++winding;
        if (a.y > 0 && b.y <= 0 && Cross(a, b) < 0) --winding;
    }
    return winding != 0;
}

void MarkSeams(Contour& contour, const Spline& neighbour) {
    const std::vector<Vec3> edge = neighbour.Flatten(kHairsBreadth / 2);
    for (size_t i = 0; i < contour.points.size(); ++i) {
        if (Encloses(edge, contour.points[i].XY() + contour.Outward(i) * kHairsBreadth)) contour.touches[i] = true;
    }
}

// The area, and a strip of no width around it, in which its edge fades.
std::shared_ptr<HintMesh> BuildFill(const Contour& contour) {
    Triangles triangles = Tessellate(contour.points);
    if (triangles.indices.empty()) return nullptr;
    auto mesh = std::make_shared<HintMesh>();
    for (const Vec3 vertex : triangles.vertices) mesh->vertices.push_back({vertex, {}, {}, {}});
    mesh->indices = std::move(triangles.indices);

    const size_t count = contour.points.size();
    const auto first = static_cast<uint32_t>(mesh->vertices.size());
    for (size_t i = 0; i < count; ++i) {
        mesh->vertices.push_back({contour.points[i], {}, {}, {}});
        mesh->vertices.push_back({contour.points[i], {}, {}, Rim::Feather(contour.Outward(i))});
        if (contour.IsSeam(i)) continue;
        const uint32_t here = first + 2 * static_cast<uint32_t>(i),
                       next = first + 2 * static_cast<uint32_t>((i + 1) % count);
        mesh->indices.insert(mesh->indices.end(), {here, next, here + 1, next, next + 1, here + 1});
    }
    return mesh;
}

// A piece for each segment. Along it, u is the way from the first point in world units, and v is 0 and 1 at the rims.
std::shared_ptr<HintMesh> BuildOutline(const Contour& contour, float thickness) {
    auto mesh = std::make_shared<HintMesh>();
    float along = 0;
    const auto addPair = [&](size_t i) {
        const Vec3 side(contour.sides[i] * (thickness / 2));
        const Vec2 normal = contour.sides[i].Normalized();
        mesh->vertices.push_back({contour.points[i] - side, {along, 0}, {}, Rim::Right(normal)});
        mesh->vertices.push_back({contour.points[i] + side, {along, 1}, {}, Rim::Left(normal)});
    };
    for (size_t i = 0; i < contour.points.size(); ++i) {
        const size_t next = (i + 1) % contour.points.size();
        const auto first = static_cast<uint32_t>(mesh->vertices.size());
        addPair(i);
        along += Distance(contour.points[i], contour.points[next]);
        addPair(next);
        if (contour.IsSeam(i)) continue;
        for (const uint32_t corner : {0u, 2u, 1u, 2u, 3u, 1u}) mesh->indices.push_back(first + corner);
    }
    return mesh;
}

}  // namespace

HintShape HintShape::Of(const Spline& spline, float outlineThickness, std::span<const Spline> allShapes) {
    Contour contour = SampleContour(spline);
    for (const Spline& other : allShapes) {
        if (&other != &spline) MarkSeams(contour, other);
    }
    std::shared_ptr<HintMesh> fill = BuildFill(contour);
    if (!fill) return {};
    return {std::move(fill), BuildOutline(contour, outlineThickness)};
}

}  // namespace quenrel
