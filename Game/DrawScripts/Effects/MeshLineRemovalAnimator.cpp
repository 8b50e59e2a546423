/*
 * Animates a stroke's disappearance over one second and then destroys its node, in one routine for
 * mesh strokes and another for LineRenderer strokes. Both first copy the points and give each a
 * random drift, then work out every frame from that copy, so the jitter of one frame doesn't carry
 * into the next. Lines of fewer than two points are destroyed without animation.
 */
#include "Game/DrawScripts/Effects/MeshLineRemovalAnimator.h"

#include "Engine/Base/Noise.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Effects/MovingInk.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"

namespace quenrel {

namespace {

constexpr float kDuration = 1;
constexpr float kScatter = 0.2f;
constexpr float kJitter = 0.01f;
constexpr float kWobble = 0.06f, kWobbleFrequency = 6;
constexpr size_t kMaxPoints = 2200;

// Away from the middle of the world, each point a little differently.
Vec3 Drift(Vec3 point) { return (Random::InsideUnitSphere() + point.Normalized()) * kScatter; }

// The place a point starts from, the way it is carried, and a seed that gives it a wobble of its
// own.
struct Scattered {
    Vec3 base, drift;
    float seed;
};
std::vector<Scattered> Scatter(std::span<const Vec3> points) {
    std::vector<Scattered> scattered;
    for (const Vec3 point : points) scattered.push_back({point, Drift(point), Random::Range(0.0f, 1000.0f)});
    return scattered;
}

}  // namespace

void MeshLineRemovalAnimator::OnEnabled() {
    auto* line = GetNode().Get<LineMeshRenderer>();
    if (!line) return;
    if (line->PositionCount() < 2) return GetNode().Destroy();
    if (auto* ink = GetNode().Get<MovingInk>()) ink->Destroy();  // what is drawn meanwhile may take its place
    StartRoutine(Remove(*line));
}

Routine MeshLineRemovalAnimator::Remove(LineMeshRenderer& line) {
    const std::span<const Vec3> points = line.Positions();
    // The points are only a view of the line's own, which the loop replaces. A line of more than
    // 2200 points goes on with the first 2200.
    const std::vector<Scattered> scattered = Scatter(points.first(std::min(points.size(), kMaxPoints)));
    std::vector<Vec3> moved(scattered.size());
    const float width = line.StartWidth();
    const Color color = line.StartColor();
    line.autoRebuild = false;
    for (float t = 0; t < kDuration;) {
        // While time stands still nothing is moved, so the jitter rests too.
        if (Time::Delta() > 0) {
            t += Time::Delta();
            const float gone = Clamp01(t / kDuration), left = 1 - gone;
            const double noiseTime = Time::Now() * kWobbleFrequency;
            for (size_t i = 0; i < moved.size(); ++i) {
                const auto& [base, drift, seed] = scattered[i];
                // The offset makes x and y read different noise; with the same noise a point would
                // only wobble along a diagonal.
                const Vec3 wobble(NoiseOverTime(seed, noiseTime) - 0.5f,
                                  NoiseOverTime(seed + 13.37f, noiseTime) - 0.5f);
                // Half way through, the drift is at a quarter, while wobble and jitter are down to
                // half: the line loosens slowly, then flies apart.
                moved[i] = base + drift * (gone * gone) + wobble * (2 * kWobble * left) +
                           Random::InsideUnitSphere() * (kJitter * left);
            }
            line.SetStartWidth(width * left);
            line.SetStartColor(color.WithAlpha(color.a * left));
            line.SetPositions(moved);
            line.Rebuild();
        }
        co_await NextFrame{};
    }
    GetNode().Destroy();
}

void LineRemovalAnimator::OnStarted() { StartRoutine(Remove()); }

Routine LineRemovalAnimator::Remove() {
    auto* line = GetNode().Get<LineRenderer>();
    if (!line) co_return;
    if (line->PositionCount() >= 2) {
        const std::vector<Scattered> scattered = Scatter(line->Positions());
        const float width = line->StartWidth();
        const Color color = line->StartColor();
        for (float elapsed = 0; elapsed < kDuration;) {
            elapsed += Time::Delta();
            const float gone = Clamp01(elapsed / kDuration), left = 1 - gone;
            line->SetWidth(width * left, width * left);
            line->SetColor(color.WithAlpha(left), color.WithAlpha(left));
            // There is one scattered entry for each point at the start, so the line must not gain
            // points meanwhile.
            for (int i = 0; i < line->PositionCount(); ++i) {
                const Scattered& point = scattered[static_cast<size_t>(i)];
                line->SetPosition(
                    i, point.base + point.drift * (gone * gone) + Random::InsideUnitSphere() * (kJitter * left));
            }
            co_await NextFrame{};
        }
    }
    GetNode().Destroy();
}

}  // namespace quenrel
