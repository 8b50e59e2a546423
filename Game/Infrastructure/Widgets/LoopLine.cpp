#include "Game/Infrastructure/Widgets/LoopLine.h"

#include "Engine/Spline/Spline.h"

namespace quenrel {

namespace {
constexpr float kStride = 8;  // short enough to look round
}

void LoopLine::Fill(UiMesh& mesh, float) {
    if (way.size() < 4) return;
    std::vector<Knot> knots;
    for (size_t i = 0; i < way.size(); i += 3) {
        const Vec2 handleIn = i > 0 ? way[i - 1] : way[i], handleOut = i + 1 < way.size() ? way[i + 1] : way[i];
        knots.push_back({Vec3(way[i]), Vec3(handleIn - way[i]), Vec3(handleOut - way[i])});
    }
    const Spline line(std::move(knots), false);
    const int steps = static_cast<int>(std::ceil(line.Length() / kStride));
    for (int i = 0; i <= steps; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(steps);
        const Vec2 middle = Area().Min() + line.At(share).XY(), ahead = line.TangentAt(share).XY();
        const Vec2 aside{-ahead.y, ahead.x};
        mesh.vertices.push_back({middle + aside * (width / 2), {}, {}, Rim::Left(aside)});
        mesh.vertices.push_back({middle - aside * (width / 2), {}, {}, Rim::Right(aside)});
        const uint32_t b = 2 * static_cast<uint32_t>(i), a = b - 2;
        if (i > 0) mesh.indices.insert(mesh.indices.end(), {a, b, a + 1, a + 1, b, b + 1});
    }
}

}  // namespace quenrel
