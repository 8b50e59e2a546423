/*
 * Paints a room around an opening in the middle of its area, so that what lies behind shows
 * through. Fill lays the wall down first, then the rays over it and the ink frame last, which
 * hides where the wall begins. Wall and rays are both built by AddSector, whose inner border
 * follows the rounded opening through EdgeOf.
 */
#include "Game/SoloDrawing/PictureRoom.h"

namespace quenrel {

namespace {

constexpr float kUneven = 1.18f;  // corners as if cut by hand
constexpr int kStepsInRay = 8;

// Where the way from the middle leaves a rectangle with round corners.
Vec2 EdgeOf(Vec2 half, float radius, Vec2 way) {
    const Vec2 side{std::abs(way.x), std::abs(way.y)};
    const float toSide = std::min(half.x / std::max(side.x, 1e-6f), half.y / std::max(side.y, 1e-6f));
    const Vec2 corner = half - Vec2{radius, radius};
    // The way meets a straight side unless the point lies beyond the corner's centre on both axes.
    if (side.x * toSide <= corner.x || side.y * toSide <= corner.y) return way * toSide;
    const float along = Dot(side, corner);
    // Solves for the far meeting with the corner's circle; way must have length 1. With half {5,
    // 5} and radius 5 the corner is {0, 0}, and the result is way * 5, a plain circle.
    return way * (along + std::sqrt(std::max(0.0f, along * along - corner.LengthSquared() + radius * radius)));
}

}  // namespace

// A part of the room between two angles, from the opening on; a ray has smooth edges.
void PictureRoom::AddSector(UiMesh& mesh, float from, float to, int steps, Color color, bool isRay) const {
    const Vec2 inside = (opening + Vec2{line, line}) * 0.5f;  // begins under the ink
    const float far = Area().Size().Length() / 2;
    for (int i = 0; i <= steps; ++i) {
        const float angle = Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps));
        const Vec2 way{std::cos(angle), std::sin(angle)}, back{way.y, -way.x};
        const Rim rim = !isRay ? Rim{} : i == 0 ? Rim::Left(back) : i == steps ? Rim::Right(back) : Rim{};
        const auto at = static_cast<uint32_t>(mesh.vertices.size());
        mesh.vertices.push_back({Area().Center() + EdgeOf(inside, radius, way), {}, Rgba8::From(color), rim});
        mesh.vertices.push_back({Area().Center() + way * far, {}, Rgba8::From(color), rim});
        // Joins this pair of points to the pair before with two triangles; the first pair has none
        // before it.
        if (i > 0) mesh.indices.insert(mesh.indices.end(), {at - 2, at - 1, at, at, at - 1, at + 1});
    }
}

void PictureRoom::Fill(UiMesh& mesh, float) {
    _filledOpening = opening;
    const Rect area = Area();
    if (opening.x >= area.width && opening.y >= area.height) return;
    AddSector(mesh, 0, 2 * kPi, 2 * rays * kStepsInRay, paint, false);
    const float turn = kPi / static_cast<float>(rays);
    for (int i = 0; i < rays; ++i) {
        // With 4 rays a turn is 45°: the first ray runs from 22.5° to 67.5°, the next from 112.5°.
        // The half turn is four steps of the wall, so the points of both fall on the same angles.
        const float from = turn * (2 * static_cast<float>(i) + 0.5f);
        AddSector(mesh, from, from + turn, kStepsInRay, ray, true);
    }
    const Vec2 corner = area.Center() - opening * 0.5f;
    const Rect frame{corner.x, corner.y, opening.x, opening.y};
    // The ink is line wide all round and deeper by pool at the lower edge.
    const Rect outer{frame.x - line, frame.y - line - pool, frame.width + 2 * line, frame.height + 2 * line + pool};
    mesh.AddFrame(outer, {radius + line, kUneven}, frame, {radius, kUneven}, kInk, true);
}

}  // namespace quenrel
