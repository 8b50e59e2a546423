// Thinning the strokes of a drawing before it is saved: 500 of 500 points, to half a brush width.
#include "Benchmarks/Figure.h"
#include "Benchmarks/Strokes.h"
#include "Game/GuidedDrawing/Polylines/PolySimplifier.h"

namespace quenrel {
namespace {

void Simplify() {
    std::vector<std::vector<Vec3>> strokes;
    for (uint32_t seed = 1; seed <= 500; ++seed) {
        const std::vector<Vec2> spiral = Spiral(500, seed);
        strokes.emplace_back(spiral.begin(), spiral.end());
    }
    std::vector<Vec3> stroke;
    Anchors::SayMilliseconds("simplify_500x500", [&] {
        for (const std::vector<Vec3>& original : strokes) {
            stroke = original;
            PolySimplifier::SimplifyWithCorners(stroke, 0.05f, 0.1f, 0, 100, 179, 2);
            benchmark::DoNotOptimize(stroke.data());
        }
    });
}
const Anchors kSimplify("simplify", Simplify);

}  // namespace
}  // namespace quenrel
