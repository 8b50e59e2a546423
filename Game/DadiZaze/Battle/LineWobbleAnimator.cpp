#include "Game/DadiZaze/Battle/LineWobbleAnimator.h"

#include "Engine/Base/Noise.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

// Catmull-Rom; each stretch brings both its ends.
std::vector<Vec3> CurveThrough(const std::vector<Vec3>& points, int subdivisions) {
    std::vector<Vec3> curve;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vec3 p0 = points[i > 0 ? i - 1 : 0], p1 = points[i], p2 = points[i + 1],
                   p3 = points[std::min(i + 2, points.size() - 1)];
        const Vec3 a = p2 - p0, b = p0 * 2 - p1 * 5 + p2 * 4 - p3, c = p1 * 3 - p0 - p2 * 3 + p3;
        for (int j = 0; j <= subdivisions; ++j) {
            const float s = static_cast<float>(j) / static_cast<float>(subdivisions);
            curve.push_back(p1 + (a + (b + c * s) * s) * (s / 2));
        }
    }
    return curve;
}

}  // namespace

void LineWobbleAnimator::OnCreated() {
    _line = GetNode().Get<LineRenderer>();
    if (!_line) return;
    _control = _currentCtrl = _line->Positions();
    _noiseSeed.resize(_control.size());
    for (float& seed : _noiseSeed) seed = Random::Range(0.0f, 1000.0f);
}

void LineWobbleAnimator::OnUpdate() {
    if (!_line) return;
    const Vec3 sway = direction.Normalized() * (2 * amplitude);
    for (size_t i = 0; i < _control.size(); ++i) {
        const float noise = NoiseOverTime(_noiseSeed[i], Time::Now() * frequency);
        const Vec3 target = _control[i] + sway * (noise - 0.5f);
        _currentCtrl[i] = Lerp(_currentCtrl[i], target, Clamp01(followSpeed * Time::Delta()));
    }
    _line->SetPositions(CurveThrough(_currentCtrl, std::max(subdivisions, 1)));
}

}  // namespace quenrel
