/*
 * Scores strokes against a triangle mesh by counting how many of its sample places they cover and
 * how many of their own points lie inside it. Calculate gets the shape from the cache and keeps a
 * list of scored strokes with running totals, which Add raises and RemoveLast lowers by the same
 * amounts. The moderation check leaves these totals alone: it walks along one stroke and counts
 * the places that are inside the shape or near it.
 */
#include "Game/GuidedDrawing/Scoring/MeshComparer.h"

#include "Engine/Base/Log.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"

namespace quenrel {

namespace {

constexpr float kBaseCoverageThreshold = 0.2f;
constexpr float kBaseLineWidth = 0.2f;
constexpr float kCellRim = 0.05f;  // a shape's dashed edge counts to it, and stands out a little
constexpr size_t kMostModerationSamples = 384;

// How far from its middle a stroke covers the shape: wider ones farther, but thin ones are not useless.
float CoverageReach(float width) {
    // Width 0.2 gives a factor of 1 and a reach of 0.2. Width 0.05 gives 0.44, raised to 0.55, so
    // 0.11; width 1 gives 2.63, cut to 1.65, so 0.33. The floor of 1e-4 keeps a negative width
    // from turning the power into NaN.
    const float factor = std::pow(std::max(width / kBaseLineWidth, 1e-4f), 0.6f);
    return kBaseCoverageThreshold * std::clamp(factor, 0.55f, 1.65f);
}

// The corners of a large painted cell lie beyond that reach, and are covered all the same. 0 for strokes of ink.
float CellReach(const DrawnLine& line) {
    const TileMap* map = line.AsTileLine().first;
    // Half the way to the next cell, plus the rim: cells one unit apart reach 0.55 from their
    // middle.
    return map ? Distance(map->CellToWorld({1, 0}), map->CellToWorld({0, 0})) / 2 + kCellRim : 0;
}

std::span<const Vec2, 3> CornersOf(const TriMeshEntry& shape, int triangle) {
    return std::span<const Vec2, 3>(shape.TriVerts.data() + 3 * triangle, 3);
}

std::array<float, 3> SidesOf(Vec2 p, std::span<const Vec2, 3> corners) {
    const auto side = [p](Vec2 q, Vec2 r) { return Cross(p - r, q - r); };
    return {side(corners[0], corners[1]), side(corners[1], corners[2]), side(corners[2], corners[0])};
}

bool IsInside(const TriMeshEntry& shape, Vec2 p) {
    return shape.Triangles.Any(p, 0, [&](int triangle) {
        const auto [ab, bc, ca] = SidesOf(p, CornersOf(shape, triangle));
        // The signs have to agree but may be either, so the winding of a triangle does not matter.
        return (ab < 0) == (bc < 0) && (bc < 0) == (ca < 0);
    });
}

bool IsInsideOrNear(const TriMeshEntry& shape, Vec2 p, float distance) {
    return shape.Triangles.Any(p, distance, [&](int triangle) {
        const std::span<const Vec2, 3> corners = CornersOf(shape, triangle);
        const std::array<float, 3> sides = SidesOf(p, corners);
        const auto [least, most] = std::minmax_element(sides.begin(), sides.end());
        // Outside means clearly negative for one edge and clearly positive for another. Anything
        // less is inside or on an edge, give or take rounding.
        if (!(*least < -1e-6f && *most > 1e-6f)) return true;
        for (size_t i = 0; i < 3 && distance > 0; ++i) {
            if (SquaredDistanceToSegment(p, corners[i], corners[(i + 1) % 3]) <= distance * distance) return true;
        }
        return false;
    });
}

// Places along the whole stroke, so that one of few but long segments is judged by its way and not by its points.
std::vector<Vec2> BuildModerationSamples(std::span<const Vec2> points, float maxStep) {
    // Needs at least one point. In return there is at least one place, so the caller can divide by
    // their number.
    std::vector<Vec2> samples{points.front()};
    for (size_t i = 1; i < points.size(); ++i) {
        const Vec2 from = points[i - 1], to = points[i];
        const float length = Distance(from, to);
        if (length <= 1e-5f) continue;
        // With steps of 0.05625 a segment of length 1 is cut into 18 pieces. One of length 6 would
        // need 107 and gets 32 longer ones.
        const int pieces = static_cast<int>(std::clamp(std::ceil(length / maxStep), 1.0f, 32.0f));
        for (int piece = 1; piece <= pieces; ++piece) {
            if (samples.size() >= kMostModerationSamples) return samples;
            samples.push_back(Lerp(from, to, static_cast<float>(piece) / static_cast<float>(pieces)));
        }
    }
    return samples;
}

}  // namespace

SimilarityMetrics MeshComparer::Calculate(const std::vector<std::shared_ptr<DrawnLine>>& drawnLines,
                                          IHintReferenceSource* referenceSource) {
    auto* source = dynamic_cast<IMeshReferenceSource*>(referenceSource);
    if (!source) {
        LogError("MeshComparer: referenceSource must implement IMeshReferenceSource.");
        return {};
    }
    const std::shared_ptr<const TriMeshEntry> shape = _refCache->TryGetTriMesh(source);
    if (!shape) return {};
    // A changed shape comes from the cache as a new object. Holding on to the old one here keeps
    // its address from being used again, so comparing pointers is enough. The sample numbers in
    // the scored strokes mean nothing for another shape, so everything goes.
    if (shape != _shape) {
        _scored.clear();
        _strokesOver.assign(shape->SamplePoints.size(), 0);
        _coveredSamples = _points = _pointsInside = 0;
        _shape = shape;
    }

    // Strokes come and go at the end; whatever else changed, all from there on is scored anew.
    size_t same = 0;
    while (same < _scored.size() && same < drawnLines.size() && _scored[same].line == drawnLines[same]) ++same;
    while (_scored.size() > same) RemoveLast();
    for (size_t i = same; i < drawnLines.size(); ++i) Add(drawnLines[i]);

    const auto sampleCount = static_cast<float>(shape->SamplePoints.size());
    // Without any points, inside is 0 and density 1, which makes the error 1.
    const float inside = _points > 0 ? static_cast<float>(_pointsInside) / static_cast<float>(_points) : 0;
    // A few points beside the shape are no great error while there is little else.
    const float density = _points > 0 ? std::min(static_cast<float>(_points) / sampleCount, 1.0f) : 1;
    // With 10 points, 4 of them inside, and 100 samples, the error is 0.6 * 0.1 = 0.06. From 100
    // points on it would be the full 0.6.
    return {static_cast<float>(_coveredSamples) / sampleCount, std::max((1 - inside) * density, 0.0f)};
}

void MeshComparer::Add(const std::shared_ptr<DrawnLine>& line) {
    const std::span<const Vec2> points = _sampler.GetLinePoints2D(*line);
    ScoredStroke& stroke = _scored.emplace_back(ScoredStroke{line, static_cast<int>(points.size()), 0, {}});
    const float reach = CoverageReach(line->Width()), cellReach = CellReach(*line);
    for (size_t i = 0; i < points.size(); ++i) {
        if (IsInside(*_shape, points[i])) ++stroke.insideCount;
        // The first point makes a segment with itself, so that a dot covers something too.
        const Vec2 from = points[i > 0 ? i - 1 : 0], to = points[i];
        // The circle around the middle of the segment has to hold all that the test below may
        // accept. Half the length gets it to either end; twice the cell reach is more than the
        // 1.42 times at which the corners of the square lie.
        _shape->Samples.Any(
            (from + to) * 0.5f, std::max(reach, 2 * cellReach) + Distance(from, to) * 0.5f, [&](int sample) {
                const Vec2 place = _shape->SamplePoints[static_cast<size_t>(sample)];
                const bool isInCell = std::max(std::abs(place.x - to.x), std::abs(place.y - to.y)) <= cellReach;
                if (isInCell || SquaredDistanceToSegment(place, from, to) <= reach * reach)
                    stroke.samples.push_back(sample);
                // Never satisfied, so that the search goes through all the candidates.
                return false;
            });
    }
    // Neighbouring segments reach the same samples. Each may be listed once per stroke, or the
    // counts below would no longer tell how many strokes lie over it.
    std::sort(stroke.samples.begin(), stroke.samples.end());
    stroke.samples.erase(std::unique(stroke.samples.begin(), stroke.samples.end()), stroke.samples.end());

    // A sample counts as covered when its first stroke arrives, and RemoveLast takes it back when
    // the last one leaves.
    for (const int sample : stroke.samples) _coveredSamples += _strokesOver[static_cast<size_t>(sample)]++ == 0;
    _points += stroke.pointCount;
    _pointsInside += stroke.insideCount;
}

void MeshComparer::RemoveLast() {
    const ScoredStroke& stroke = _scored.back();
    for (const int sample : stroke.samples) _coveredSamples -= --_strokesOver[static_cast<size_t>(sample)] == 0;
    _points -= stroke.pointCount;
    _pointsInside -= stroke.insideCount;
    _scored.pop_back();
}

bool MeshComparer::IsLineAcceptableByPoints(const DrawnLine& line, IHintReferenceSource* referenceSource,
                                            int minPointCount, float distanceThreshold, float coverageFractionNeeded) {
    auto* source = dynamic_cast<IMeshReferenceSource*>(referenceSource);
    if (!source || line.PointCount() == 0 || line.PointCount() < minPointCount) return true;
    const std::shared_ptr<const TriMeshEntry> shape = _refCache->TryGetTriMesh(source);
    if (!shape) return true;
    // Steps a little shorter than the distance allowed. The least of 0.01 keeps a distance of 0
    // from dividing by zero.
    const std::vector<Vec2> samples =
        BuildModerationSamples(_sampler.GetLinePoints2D(line), std::max(distanceThreshold * 0.75f, 0.01f));
    const auto fitting = std::count_if(samples.begin(), samples.end(),
                                       [&](Vec2 p) { return IsInsideOrNear(*shape, p, distanceThreshold); });
    return static_cast<float>(fitting) / static_cast<float>(samples.size()) >= coverageFractionNeeded;
}

}  // namespace quenrel
