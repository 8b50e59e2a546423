/*
 * Builds one mesh around an opening in the middle of the area: a ring of paint, rays over it,
 * confetti, and last the inked frame that covers the ring's inner edge. Fill keeps to that order,
 * since later triangles lie over earlier ones. It also notes the opening it drew, and
 * LooksDifferent compares that with the present one.
 */
#include "Game/SoloDrawing/Result/PictureRoom.h"

namespace quenrel {

namespace {

constexpr float kUneven = 1.18f;  // corners as if cut by hand
constexpr int kStepsInRay = 8;

// Where the way from the middle leaves a rectangle with round corners.
Vec2 EdgeOf(Vec2 half, float radius, Vec2 way) {
    const Vec2 side{std::abs(way.x), std::abs(way.y)};
    const float toSide = std::min(half.x / std::max(side.x, 1e-6f), half.y / std::max(side.y, 1e-6f));
    const Vec2 corner = half - Vec2{radius, radius};
    if (side.x * toSide <= corner.x || side.y * toSide <= corner.y) return way * toSide;
    // Here the way meets the corner's arc. `way` must have length 1, for this is the farther root
    // of |way * t - corner| = radius. With half {100, 100}, radius 20 and a diagonal way, toSide
    // is 141.4 and along 113.1, and the edge lies 133.1 from the middle.
    const float along = Dot(side, corner);
    return way * (along + std::sqrt(std::max(0.0f, along * along - corner.LengthSquared() + radius * radius)));
}

// --- confetti -----------------------------------------------------------------------------------------------------

constexpr Vec2 kConfettiCell{196, 178};  // one piece in each
constexpr float kConfettiLine = 13, kConfettiGap = 46;
constexpr std::array<uint32_t, 6> kConfettiPaints = {0xFFC933, 0x4FCB7B, 0xFF8FBF, 0xB9A2FF, 0xFFFFFF, 0xFF7A66};

// The same piece is the same in every party.
float Chance(int piece, int what) {
    // The factor 7 keeps the numbers of neighbouring pieces apart as long as `what` is below 7; 0
    // and 1 shift a piece, 2 turns it.
    const float wild = std::sin(static_cast<float>(piece * 7 + what) * 12.9898f) * 43758.5453f;
    return wild - std::floor(wild);
}

// A dash, a bow or a wave, about the origin.
Vec2 PointOfPiece(int kind, float share) {
    const float along = 2 * share - 1;
    if (kind == 0) return {17 * along, 0};
    if (kind == 1) return {17 * std::sin(1.5f * along), 17 * std::cos(1.5f * along) - 9};
    return {32 * along, -11 * std::sin(kPi * along)};
}

void AddPiece(UiMesh& mesh, int piece, Vec2 place, float size) {
    constexpr int kSteps = 12;
    const int kind = piece % 3;
    const float turn = 2 * kPi * Chance(piece, 2), half = kConfettiLine / 2 * size;
    const Color color = FromHex(kConfettiPaints[static_cast<size_t>(piece) % kConfettiPaints.size()]);
    const auto at = [&](float share) {
        const Vec2 p = PointOfPiece(kind, share) * size;
        return place + Vec2{p.x * std::cos(turn) - p.y * std::sin(turn), p.x * std::sin(turn) + p.y * std::cos(turn)};
    };
    for (int i = 0; i <= kSteps; ++i) {
        const float share = static_cast<float>(i) / kSteps;
        // The direction comes from two points close by, which works for every kind; at the ends
        // one of them lies just outside 0..1, where the curves simply go on.
        const Vec2 left = (at(share + 0.01f) - at(share - 0.01f)).Normalized().Perpendicular();
        const auto next = static_cast<uint32_t>(mesh.vertices.size());
        mesh.vertices.push_back({at(share) + left * half, {}, Rgba8::From(color), Rim::Left(left)});
        mesh.vertices.push_back({at(share) - left * half, {}, Rgba8::From(color), Rim::Right(left)});
        if (i > 0) mesh.indices.insert(mesh.indices.end(), {next - 2, next - 1, next, next, next - 1, next + 1});
    }
    for (const Vec2 end : {at(0), at(1)}) {
        // A square as wide as the line, with corners of half that width, is a disc: it rounds the
        // piece's ends.
        mesh.AddRounded({end.x - half, end.y - half, 2 * half, 2 * half}, {half}, color);
    }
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
        mesh.vertices.push_back({Area().Center() + EdgeOf(inside, radius * kUneven, way), {}, Rgba8::From(color), rim});
        mesh.vertices.push_back({Area().Center() + way * far, {}, Rgba8::From(color), rim});
        if (i > 0) mesh.indices.insert(mesh.indices.end(), {at - 2, at - 1, at, at, at - 1, at + 1});
    }
}

// It keeps off the picture, and comes up where the room has closed.
void PictureRoom::AddConfetti(UiMesh& mesh) const {
    const Vec2 half = Area().Size() * 0.5f;
    const int columns = static_cast<int>(half.x / kConfettiCell.x) + 1,
              rows = static_cast<int>(half.y / kConfettiCell.y) + 1;
    int piece = 0;
    for (int row = -rows; row <= rows; ++row) {
        for (int column = -columns; column <= columns; ++column) {
            // Counted for skipped cells too, so a piece keeps its shape, colour and place while
            // the opening changes.
            ++piece;
            const Vec2 cell{static_cast<float>(column) + 0.7f * Chance(piece, 0) - 0.35f,
                            static_cast<float>(row) + 0.7f * Chance(piece, 1) - 0.35f};
            const Vec2 place = cell * kConfettiCell;
            const float beside = std::max(std::abs(place.x) - opening.x / 2, std::abs(place.y) - opening.y / 2);
            // Grows from nothing to full size between 46 and 66 units beside the opening: at 50 it
            // is 0.2.
            const float size = Clamp01((beside - kConfettiGap) / 20);
            if (size > 0) AddPiece(mesh, piece, Area().Center() + place, size);
        }
    }
}

void PictureRoom::Fill(UiMesh& mesh, float) {
    // Noted before the early return, or LooksDifferent would go on reporting a change while the
    // opening fills the area.
    _filledOpening = opening;
    const Rect area = Area();
    if (opening.x >= area.width && opening.y >= area.height) return;
    // The same angle for each step as in a ray: with 13 rays, 2 * 13 * 8 = 208 steps for the
    // circle and 8 for a 26th of it. So the inner edges of both run through the same points. There
    // must be at least one ray.
    AddSector(mesh, 0, 2 * kPi, 2 * rays * kStepsInRay, paint, false);
    const float turn = kPi / static_cast<float>(rays);
    for (int i = 0; i < rays; ++i) {
        const float from = turn * (2 * static_cast<float>(i) + 0.5f);
        AddSector(mesh, from, from + turn, kStepsInRay, ray, true);
    }
    AddConfetti(mesh);
    const Vec2 corner = area.Center() - opening * 0.5f;
    const Rect frame{corner.x, corner.y, opening.x, opening.y};
    // The pool thickens the frame on the side of lower y only: an opening of 860 by 740 gets an
    // outer frame of 876 by 770.
    const Rect outer{frame.x - line, frame.y - line - pool, frame.width + 2 * line, frame.height + 2 * line + pool};
    mesh.AddFrame(outer, {radius + line, kUneven}, frame, {radius, kUneven}, kInk, true);
}

}  // namespace quenrel
