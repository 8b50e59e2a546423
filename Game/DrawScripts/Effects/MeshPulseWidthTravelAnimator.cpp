/*
 * Sends a bulge along a stroke again and again. Binding splits the line finely and stores each
 * point's place as a share of the whole length, from 0 to 1. Each update moves the bulge's centre
 * in the same shares, works out a width factor for every point and rebuilds the line. Updates do
 * nothing until a line of at least two points is bound.
 */
#include "Game/DrawScripts/Effects/MeshPulseWidthTravelAnimator.h"

#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Effects/StrokeShape.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"

namespace quenrel {

namespace {

constexpr float kPeakMultiplier = 3;
constexpr float kPulseLength = 0.7f;
constexpr float kPulseSpeed = 4;
constexpr float kRoomForPulse = 3 * kPulseLength;  // on a shorter stroke it is smaller in every way
constexpr float kMaxSegmentSize = 0.03f;

// So many points that the bulge has a round shape.
std::vector<Vec3> Densified(std::span<const Vec3> points) {
    std::vector<Vec3> dense;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        // Points 0.1 apart get 4 parts of 0.025. Coinciding points still make one part, so none is
        // lost.
        const int parts =
            std::max(static_cast<int>(std::ceil(Distance(points[i], points[i + 1]) / kMaxSegmentSize)), 1);
        for (int k = 0; k < parts; ++k) {
            dense.push_back(Lerp(points[i], points[i + 1], static_cast<float>(k) / static_cast<float>(parts)));
        }
    }
    dense.push_back(points.back());
    return dense;
}

}  // namespace

void MeshPulseWidthTravelAnimator::Rebind() {
    _line = GetNode().Get<LineMeshRenderer>();
    if (!_line || _line->PositionCount() < 2) return;
    ShowPoints(*_line, Densified(_line->Positions()));
    const std::span<const Vec3> points = _line->Positions();
    _shares.assign(points.size(), 0);
    for (size_t i = 1; i < points.size(); ++i) _shares[i] = _shares[i - 1] + Distance(points[i - 1], points[i]);
    _totalLength = std::max(_shares.back(), 1e-4f);
    for (float& share : _shares) share /= _totalLength;
}

void MeshPulseWidthTravelAnimator::OnUpdate() {
    if (!_line || _shares.size() < 2) return;
    // A stroke 1.05 long gives 0.5: the bulge is half as long and half as fast, and its peak is 2
    // instead of 3.
    const float size = std::min(_totalLength / kRoomForPulse, 1.0f);
    _center01 += size * kPulseSpeed / _totalLength * Time::Delta();
    _center01 -= std::floor(_center01);
    const float half = 0.5f * size * kPulseLength / _totalLength;
    _widthMul.resize(_shares.size());
    for (size_t i = 0; i < _shares.size(); ++i) {
        // From a centre at 0.05 a point at 0.95 is 0.9 away, which becomes -0.1.
        float distance = _shares[i] - _center01;  // the short way round: what leaves at the end comes in at the start
        distance -= std::round(distance);
        _widthMul[i] = 1 + size * (kPeakMultiplier - 1) * std::exp(-distance * distance / (2 * half * half));
    }
    const bool autoRebuild = std::exchange(_line->autoRebuild, false);
    _line->SetWidthProfile(_widthMul);
    _line->Rebuild();
    _line->autoRebuild = autoRebuild;
}

}  // namespace quenrel
