/*
 * Turns the meshes of a reference into triangles in world space and evenly spread sample places,
 * and keeps the result by reference id. EnsureBuilt compares meshes and matrix with those of the
 * last build and starts a new one if they differ; TryGetTriMesh goes through it and then takes the
 * result. The builder gathers triangles first, then lays a lattice over them, fills in small
 * meshes that it missed, thins out what is too much and indexes the rest. Chance comes from hashes
 * of the id alone, so equal input gives equal samples.
 */
#include "Game/GuidedDrawing/Scoring/ReferenceCache.h"

namespace quenrel {

namespace {

constexpr double kDensityFactor = 0.55;  // samples a square unit, times the points a unit squared
constexpr int kFewestSamples = 12;
constexpr int kMostSamples = 12000;
constexpr float kEdgeInsetFractionOfStep = 0.18f;
const float kRowHeight = std::sqrt(3.0f) / 2;  // of a lattice of equal triangles, in steps

// 0..1, the same for the same value everywhere.
float Hash(uint32_t v) {
    v ^= v >> 13;
    v *= 1274126177u;
    // The shifted part has at most 16 bits, so the result stays within 24 and the quotient within
    // 0..1, both ends included.
    return static_cast<float>((v & 0xFFFFFF) ^ (v >> 16)) / 16777215.0f;
}

// Holds for triangles of any winding and for points on their edges, however thin they are.
bool PointInTriangleRobust(Vec2 p, Vec2 a, Vec2 b, Vec2 c) {
    struct Vec {
        double x, y;
        explicit Vec(Vec2 v) : x(v.x), y(v.y) {}
        Vec(double x, double y) : x(x), y(y) {}
        Vec operator-(Vec o) const { return {x - o.x, y - o.y}; }
        double Dot(Vec o) const { return x * o.x + y * o.y; }
        double Cross(Vec o) const { return x * o.y - y * o.x; }
    };
    const Vec P(p), A(a), B(b), C(c);
    const double d1 = (B - A).Cross(P - A), d2 = (C - B).Cross(P - B), d3 = (A - C).Cross(P - C);
    // The cross products grow with the square of the size, and so must the tolerance.
    const double epsilon = std::max({(B - A).Dot(B - A), (C - B).Dot(C - B), (A - C).Dot(A - C)}) * 1e-14;
    // Clearly on different sides of two edges means outside, whatever the winding.
    if (std::max({d1, d2, d3}) > epsilon && std::min({d1, d2, d3}) < -epsilon) return false;
    // No edge is near and the signs do not conflict, so the point is inside. Only points close to
    // the line of an edge need the costlier test below.
    if (std::min({std::abs(d1), std::abs(d2), std::abs(d3)}) >= 8 * epsilon) return true;

    const Vec v0 = C - A, v1 = B - A, v2 = P - A;
    const double d00 = v0.Dot(v0), d01 = v1.Dot(v0), d11 = v1.Dot(v1), d02 = v2.Dot(v0), d12 = v2.Dot(v1);
    const double den = d11 * d00 - d01 * d01;
    // The corners are as good as on one line, and the weights cannot be worked out.
    if (std::abs(den) < 1e-30) return false;
    // The weights of B and C; A has what is left of 1. None may be negative beyond rounding.
    const double u = (d12 * d00 - d01 * d02) / den, v = (d11 * d02 - d12 * d01) / den;
    return 1 - u - v >= -1e-12 && v >= -1e-12 && u >= -1e-12;
}

// For each triangle, which of its edges (bits 1, 2, 4) no other triangle of the mesh has.
std::vector<uint8_t> BoundaryMasks(const std::vector<uint32_t>& indices) {
    struct Edge {
        uint64_t key;
        uint32_t triangle;
        uint8_t bit;
    };
    std::vector<Edge> edges;
    edges.reserve(indices.size());
    for (uint32_t i = 0; i + 2 < indices.size(); i += 3) {
        for (uint32_t corner = 0; corner < 3; ++corner) {
            const uint64_t from = indices[i + corner], to = indices[i + (corner + 1) % 3];
            // The smaller index goes into the upper half, so that an edge has one key in both
            // directions. For 0, 1, 2, 2, 3, 0 the edge between 0 and 2 turns up twice, and both
            // triangles end with mask 3. Edges match by index, not by position: doubled vertices
            // make a rim.
            edges.push_back({std::min(from, to) << 32 | std::max(from, to), i / 3, static_cast<uint8_t>(1 << corner)});
        }
    }
    std::sort(edges.begin(), edges.end(), [](const Edge& a, const Edge& b) { return a.key < b.key; });
    std::vector<uint8_t> masks(indices.size() / 3);
    for (size_t i = 0; i < edges.size(); ++i) {
        // After sorting, equal keys are side by side, so looking at both neighbours is enough.
        const bool isShared =
            (i > 0 && edges[i - 1].key == edges[i].key) || (i + 1 < edges.size() && edges[i + 1].key == edges[i].key);
        if (!isShared) masks[edges[i].triangle] |= edges[i].bit;
    }
    return masks;
}

// Good for one build: the constructor gathers the triangles, Build fills in the rest of the entry
// and hands it out. Triangles are numbered across all meshes.
class TriMeshBuilder {
public:
    TriMeshBuilder(const ReferenceMeshes& meshes, const Mat4& toWorld, int pointsPerUnit, uint32_t seed);
    std::shared_ptr<const TriMeshEntry> Build();

private:
    // A mesh with area: each is to have a sample, be it ever so small.
    struct IslandRep {
        size_t mesh;
        int largestTriangle;
    };

    void AddMesh(const HintMesh& mesh, const Mat4& toWorld, size_t index);
    void GenerateHexSamples(float step, float inset);
    void SampleMissedIslands(float step);
    void DownsampleDeterministic();
    int FindContainingTriangle(Vec2 p, float inset) const;
    bool IsNearRim(Vec2 p, int triangle, float inset) const;
    Vec2 Corner(int triangle, int corner) const { return _entry->TriVerts[static_cast<size_t>(triangle * 3 + corner)]; }
    float AreaOf(int triangle) const {
        return std::abs(Cross(Corner(triangle, 1) - Corner(triangle, 0), Corner(triangle, 2) - Corner(triangle, 0))) /
               2;
    }
    Vec2 CentreOf(int triangle) const { return (Corner(triangle, 0) + Corner(triangle, 1) + Corner(triangle, 2)) / 3; }

    std::shared_ptr<TriMeshEntry> _entry = std::make_shared<TriMeshEntry>();
    std::vector<size_t> _meshOf;  // of each triangle, like the next
    std::vector<uint8_t> _rims;
    std::vector<IslandRep> _islands;
    std::vector<bool> _hasSample;  // of each mesh
    Bounds _bounds;
    float _area = 0;
    int _largestTriangle = -1;
    // The most samples that may remain in the end; the lattice may give up to twice as many.
    size_t _cap = 0;
    int _pointsPerUnit;
    uint32_t _seed;
};

TriMeshBuilder::TriMeshBuilder(const ReferenceMeshes& meshes, const Mat4& toWorld, int pointsPerUnit, uint32_t seed)
    : _hasSample(meshes.size()), _pointsPerUnit(pointsPerUnit), _seed(seed) {
    for (size_t i = 0; i < meshes.size(); ++i) AddMesh(*meshes[i], toWorld, i);
}

void TriMeshBuilder::AddMesh(const HintMesh& mesh, const Mat4& toWorld, size_t index) {
    const std::vector<uint8_t> rims = BoundaryMasks(mesh.indices);
    int largest = -1;
    for (size_t i = 0; i < rims.size(); ++i) {
        std::array<Vec2, 3> corners;
        for (size_t c = 0; c < 3; ++c) corners[c] = toWorld.Point(mesh.vertices[mesh.indices[3 * i + c]].position).XY();
        const float area = std::abs(Cross(corners[1] - corners[0], corners[2] - corners[0])) / 2;
        // Triangles without area are left out, so from here on numbers differ from those in the
        // mesh. That is why mesh and rim are stored anew for each one kept.
        if (area < 1e-14f) continue;
        const int triangle = static_cast<int>(_meshOf.size());
        _entry->TriVerts.insert(_entry->TriVerts.end(), corners.begin(), corners.end());
        _meshOf.push_back(index);
        _rims.push_back(rims[i]);
        for (const Vec2 corner : corners) _bounds.Add(Vec3(corner));
        _area += area;
        if (largest < 0 || area > AreaOf(largest)) largest = triangle;
    }
    // A mesh with no area at all needs no sample.
    if (largest < 0) return;
    _islands.push_back({index, largest});
    if (_largestTriangle < 0 || AreaOf(largest) > AreaOf(_largestTriangle)) _largestTriangle = largest;
}

std::shared_ptr<const TriMeshEntry> TriMeshBuilder::Build() {
    const Vec3 size = _bounds.Size();
    // The seed is the reference id, and 0 is no valid id.
    if (_meshOf.empty() || size.x <= 1e-10f || size.y <= 1e-10f || _seed == 0) return nullptr;

    // An area of 9 at 15 points a unit gives 9 * 225 * 0.55 = 1113.75, so 1114 samples.
    const double target = std::ceil(static_cast<double>(_area) * _pointsPerUnit * _pointsPerUnit * kDensityFactor);
    _cap = static_cast<size_t>(std::clamp(target, double{kFewestSamples}, double{kMostSamples}));
    // Each place of the lattice stands for an area of step * step * kRowHeight. For those 1114
    // samples that makes 0.097, and 0.091 after the factor, which makes up for places lost along
    // the rim.
    float step = std::max(std::sqrt(_area / (static_cast<float>(_cap) * kRowHeight)), 1e-4f) * 0.94f;
    // At least six steps fit into the shorter side, so small or narrow shapes are not stepped
    // over.
    step = std::max(std::min(step, std::min(size.x, size.y) / 6), 1e-4f);

    // Has to be filled before any sampling, since FindContainingTriangle searches it.
    _entry->Triangles = CellIndex<int>(std::max(2.25f * step, 1e-4f));
    for (int i = 0; i < static_cast<int>(_meshOf.size()); ++i) {
        _entry->Triangles.Add(Corner(i, 0), Corner(i, 1), Corner(i, 2), i);
    }

    // How many places of the lattice fall into the shape shows only afterwards: one more try comes closer.
    std::vector<Vec2>& samples = _entry->SamplePoints;
    for (int pass = 0; pass < 2; ++pass) {
        GenerateHexSamples(step, kEdgeInsetFractionOfStep * step);
        const auto share = static_cast<float>(samples.size()) / static_cast<float>(_cap);
        if (share >= 0.92f && share <= 1.12f) break;
        // A share of 0.8 shortens the step to 0.92 of itself. That gives about 1.18 times the
        // places, and so a share near 0.95.
        step = std::max(step * (share < 1 ? 0.92f : 1.08f), 1e-4f);
    }
    // In a narrow shape the inset may leave no room, so it is dropped.
    if (samples.empty()) GenerateHexSamples(step, 0);
    SampleMissedIslands(step);
    // From here on there is at least one sample, and MeshComparer divides by their number.
    if (samples.empty()) samples.push_back(CentreOf(_largestTriangle));
    if (samples.size() > _cap) DownsampleDeterministic();
    // Must come before the index below, which stores positions in this list.
    std::sort(samples.begin(), samples.end(), [](Vec2 a, Vec2 b) { return a.y != b.y ? a.y < b.y : a.x < b.x; });

    _entry->Samples = CellIndex<int>(std::max(2 * step, 0.05f));
    for (size_t i = 0; i < samples.size(); ++i) {
        _entry->Samples.Add(samples[i], samples[i], samples[i], static_cast<int>(i));
    }
    return _entry;
}

// Equal triangles of places, turned into rows, beginning somewhere that only the seed decides.
void TriMeshBuilder::GenerateHexSamples(float step, float inset) {
    std::vector<Vec2>& samples = _entry->SamplePoints;
    // The second try starts from nothing, and so does the record of which meshes were hit.
    samples.clear();
    _hasSample.assign(_hasSample.size(), false);
    const float height = step * kRowHeight;
    float y = _bounds.min.y + 0.5f * height + Hash(_seed ^ 0x9F0DEA46u) * height;
    const float left = _bounds.min.x + 0.5f * step + Hash(_seed ^ 0x476A84C0u) * step;
    for (int row = 0; y <= _bounds.max.y + height; ++row, y += height) {
        // Every other row is shifted by half a step, which makes the triangles equal.
        for (float x = row % 2 ? left + 0.5f * step : left; x <= _bounds.max.x + step; x += step) {
            const int triangle = FindContainingTriangle({x, y}, inset);
            if (triangle < 0) continue;
            samples.push_back({x, y});
            _hasSample[_meshOf[static_cast<size_t>(triangle)]] = true;
            // Limits the work for a step that is far too small; Build sees a share of 2 and
            // lengthens it.
            if (samples.size() >= 2 * _cap) return;
        }
    }
}

// A crack narrower than the lattice, or than its inset, may have no place in it. It gets the
// centre of its largest triangle, unless a sample is already within 0.35 steps of that.
void TriMeshBuilder::SampleMissedIslands(float step) {
    std::vector<Vec2>& samples = _entry->SamplePoints;
    const float reach = std::max(0.35f * step, 1e-4f);
    for (const IslandRep& island : _islands) {
        if (_hasSample[island.mesh]) continue;
        const Vec2 place = CentreOf(island.largestTriangle);
        const bool isTaken = std::any_of(samples.begin(), samples.end(), [&](Vec2 sample) {
            return (sample - place).LengthSquared() <= reach * reach;
        });
        if (!isTaken && FindContainingTriangle(place, 0) >= 0) samples.push_back(place);
    }
}

int TriMeshBuilder::FindContainingTriangle(Vec2 p, float inset) const {
    int found = -1;
    _entry->Triangles.Any(p, 0, [&](int triangle) {
        if (!PointInTriangleRobust(p, Corner(triangle, 0), Corner(triangle, 1), Corner(triangle, 2))) return false;
        // Looks on rather than giving up: another triangle that holds the point may have no rim
        // there.
        if (IsNearRim(p, triangle, inset)) return false;
        found = triangle;
        return true;
    });
    return found;
}

bool TriMeshBuilder::IsNearRim(Vec2 p, int triangle, float inset) const {
    if (inset <= 1e-8f) return false;
    for (int edge = 0; edge < 3; ++edge) {
        // Edges inside the mesh do not count, so samples may lie right on a seam between
        // triangles.
        if (!(_rims[static_cast<size_t>(triangle)] & 1 << edge)) continue;
        if (SquaredDistanceToSegment(p, Corner(triangle, edge), Corner(triangle, (edge + 1) % 3)) < inset * inset)
            return true;
    }
    return false;
}

// Takes the samples with the smallest hashes, which thins the shape all over instead of cutting
// off its end. Needs at least _cap samples, and leaves them in mixed order for Build to sort.
void TriMeshBuilder::DownsampleDeterministic() {
    std::vector<Vec2>& samples = _entry->SamplePoints;
    std::vector<std::pair<float, Vec2>> keyed;
    for (uint32_t i = 0; i < samples.size(); ++i) {
        keyed.emplace_back(Hash((i * 374761393u) ^ _seed ^ 0x78A9832Fu), samples[i]);
    }
    std::sort(keyed.begin(), keyed.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    samples.resize(_cap);
    for (size_t i = 0; i < _cap; ++i) samples[i] = keyed[i].second;
}

}  // namespace

bool ReferenceCache::EnsureBuilt(IHintReferenceSource* reference) {
    auto* source = dynamic_cast<IMeshReferenceSource*>(reference);
    if (!source || source->ReferenceId() == 0) return false;
    Entry now{source->GetReferenceMeshes(), source->LocalToWorldMatrix(), nullptr};
    Entry& entry = _entries[source->ReferenceId()];
    if (entry.shape && entry.meshes == now.meshes && entry.toWorld == now.toWorld) return true;
    // Whoever still holds the former shape keeps it alive; the cache only lets go of its own
    // share.
    entry = now;
    entry.shape = Prepared<std::shared_ptr<const TriMeshEntry>>::Begin(
        [now, points = _pointsPerUnit, seed = static_cast<uint32_t>(source->ReferenceId())] {
            return TriMeshBuilder(now.meshes, now.toWorld, points, seed).Build();
        });
    return true;
}

std::shared_ptr<const TriMeshEntry> ReferenceCache::TryGetTriMesh(IMeshReferenceSource* reference) {
    return EnsureBuilt(reference) ? _entries[reference->ReferenceId()].shape->Get() : nullptr;
}

}  // namespace quenrel
