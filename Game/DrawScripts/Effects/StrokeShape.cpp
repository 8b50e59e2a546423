/*
 * Keeps a stroke's drawn shape and turns displaced points back into a clean line. Capture copies
 * the points and derives a normal and a share of the length for each. Effects then change current,
 * and Show lays a curve through it, picks as many evenly spaced points as there were and passes
 * them to ShowPoints. Show needs a Capture that returned true.
 */
#include "Game/DrawScripts/Effects/StrokeShape.h"

#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"

namespace quenrel {

namespace {

// A curve through the points with `steps` samples between each two; fewer when they would be too many.
void SampleCurve(std::span<const Vec3> points, int steps, size_t maxSamples, std::vector<Vec3>& samples) {
    // Needs at least two points; with none, the subtraction would wrap around.
    const size_t segments = points.size() - 1;
    auto between = static_cast<size_t>(std::max(steps, 1));
    if (points.size() + segments * between > maxSamples) {
        // 500 points with 3 steps and a limit of 1600 would need 1997, so affordable is 1599 / 499
        // = 3 and between becomes 2. One per segment is the least, so no point is dropped.
        const size_t affordable = (maxSamples - 1) / segments;
        between = std::min(between, affordable > 2 ? affordable - 1 : 1);
    }
    samples.clear();
    for (size_t i = 0; i < segments; ++i) {
        // A Catmull-Rom spline, which passes through the points themselves. At the ends, the
        // missing neighbour is replaced by the end point.
        const Vec3 p0 = points[i > 0 ? i - 1 : 0], p1 = points[i], p2 = points[i + 1],
                   p3 = points[std::min(i + 2, segments)];
        const Vec3 a = p2 - p0, b = p0 * 2 - p1 * 5 + p2 * 4 - p3, c = p1 * 3 - p0 - p2 * 3 + p3;
        // Stops short of p2, which is the next segment's first sample; the very last point is
        // added after the loop.
        for (size_t k = 0; k < between; ++k) {
            const float t = static_cast<float>(k) / static_cast<float>(between);
            samples.push_back((p1 * 2 + (a + (b + c * t) * t) * t) * 0.5f);
        }
    }
    samples.push_back(points.back());
}

void SpaceEvenly(std::span<const Vec3> source, std::span<Vec3> even) {
    float total = 0;
    for (size_t i = 1; i < source.size(); ++i) total += Distance(source[i - 1], source[i]);
    even.front() = source.front();
    even.back() = source.back();
    size_t segment = 0;
    float walked = 0, length = Distance(source[0], source[1]);
    for (size_t j = 1; j + 1 < even.size(); ++j) {
        const float wanted = total * static_cast<float>(j) / static_cast<float>(even.size() - 1);
        // Stays on the last segment even if rounding puts the wanted distance beyond it. With
        // segments of 1 and 3 and three even points, the middle one wants 2, so it lies (2 - 1) /
        // 3 along the second.
        while (walked + length < wanted && segment + 2 < source.size()) {
            walked += length;
            ++segment;
            length = Distance(source[segment], source[segment + 1]);
        }
        even[j] = Lerp(source[segment], source[segment + 1], length > 1e-6f ? Clamp01((wanted - walked) / length) : 0);
    }
}

}  // namespace

bool StrokeShape::Capture(const LineMeshRenderer& line) {
    const std::span<const Vec3> points = line.Positions();
    base.assign(points.begin(), points.end());
    current = base;
    // base and current are filled by now, but normals and shares are not, so they must not be used
    // after false.
    if (points.size() < 2) return false;
    normals.resize(points.size());
    shares.resize(points.size());
    for (size_t i = 0; i < points.size(); ++i) {
        // The direction from the previous to the next point, one-sided at the ends. Where these
        // coincide, the normal points up.
        const Vec2 way = (points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0]).XY();
        normals[i] = way.LengthSquared() < 1e-10f ? Vec3(0, 1) : Vec3(way.Perpendicular() / way.Length());
        shares[i] = i > 0 ? shares[i - 1] + Distance(points[i - 1], points[i]) : 0;
    }
    // The minimum keeps the division finite when all points coincide.
    length = std::max(shares.back(), 1e-5f);
    for (float& share : shares) share /= length;
    return true;
}

void StrokeShape::Show(LineMeshRenderer& line, int subdivisions, size_t maxSamples) {
    SampleCurve(current, subdivisions, maxSamples, _samples);
    _even.resize(current.size());
    SpaceEvenly(_samples, _even);
    ShowPoints(line, _even);
}

void ShowPoints(LineMeshRenderer& line, std::span<const Vec3> points) {
    // Off while the points are written, so the explicit Rebuild does the work once; the line's own
    // setting is put back afterwards.
    const bool autoRebuild = std::exchange(line.autoRebuild, false);
    line.SetPositions(points);
    line.Rebuild();
    line.autoRebuild = autoRebuild;
}

}  // namespace quenrel
