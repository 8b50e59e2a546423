#include "Game/DrawScripts/Meshes/MeshGeometryBuffer.h"

#include <bit>

#include "Game/DrawScripts/Meshes/MeshStroke.h"

namespace quenrel {

namespace {

constexpr float kEps = 1e-6f;
constexpr float kStraightDot = 0.99f;       // a corner that turns less than this needs only one pair
constexpr float kBendDot = 0.5f;            // one that turns more is meant to be a corner
constexpr float kTexturedSharpDot = 0.25f;  // a texture would be smeared round one that turns more
constexpr float kLongestStep = 0.05f;       // as drawers make them; simplified lines have no point to spare
constexpr float kMostStepsAtOnce = 4.5f;    // between two pairs
constexpr float kMostSag = 1 / 32.0f;       // of the line from the straight way between two pairs, in steps
constexpr float kPairsPerRad = 7;
constexpr float kClearTurn = 0.001f;  // sine of the turn
constexpr float kSmallestWidthMul = 0.001f;

// The rim of a cap: how far outward and how far to the left. It reaches a step back under the ribbon on both sides.
constexpr size_t kCapSegments = 16;
const std::array<Vec2, kCapSegments + 3> kCapRim = [] {
    std::array<Vec2, kCapSegments + 3> rim;
    for (size_t i = 0; i < rim.size(); ++i) {
        const float angle = ((static_cast<float>(i) - 1) / kCapSegments - 0.5f) * kPi;
        rim[i] = {std::cos(angle), std::sin(angle)};
    }
    return rim;
}();

// The most that one point can add: a half turn, or a pair and a cap.
constexpr size_t kMostPairs = 2 + static_cast<size_t>(kPairsPerRad * kPi);
constexpr size_t kMostVertices = 2 * kMostPairs, kMostIndices = 6 * kMostPairs;
static_assert(kMostVertices > kCapRim.size() + 2 && kMostIndices > 3 * kCapRim.size() + 6);

template <class T>
void Grow(std::vector<T>& items, size_t needed) {
    if (items.size() < needed) items.resize(std::bit_ceil(needed));
}

}  // namespace

void MeshGeometryBuffer::Upload(MeshStroke* stroke, std::span<const Vec2> center, const Look& look,
                                std::span<const float> widthMul, size_t unchanged) {
    if (!stroke) return;
    stroke->EnsureMesh();
    Mesh& mesh = *stroke->Mesh();
    if (center.size() < 2) return stroke->Clear();

    const bool goesOn = _built == stroke && _builtVersion == mesh.Version() && look == _look && widthMul.empty();
    // The corner at the last unchanged point turns towards the first new one.
    const size_t first = goesOn && unchanged > 1 ? std::min(unchanged, _progress.size()) - 1 : 0;
    _look = look;
    _color = Rgba8::From(look.color);
    _center = center;
    _widthMul = widthMul.size() < center.size() ? std::span<const float>{} : widthMul.first(center.size());

    _now = first > 0 ? _progress[first] : Progress{.min = center[0], .max = center[0]};
    _progress.resize(center.size());
    const uint32_t fromVertex = _now.vertices, fromIndex = _now.indices;
    for (size_t i = first; i < center.size(); ++i) AddPoint(i);

    mesh.SetVertices({_vertices.data() + fromVertex, _now.vertices - fromVertex}, fromVertex);
    mesh.SetIndices({_indices.data() + fromIndex, _now.indices - fromIndex}, 0, fromIndex);
    float widest = 1;
    for (const float mul : _widthMul) widest = std::max(widest, mul);
    const Vec2 reach = Vec2{1, 1} * (look.halfWidth * widest);
    mesh.SetBounds({Vec3(_now.min - reach, look.z - 0.005f), Vec3(_now.max + reach, look.z + 0.005f)});
    _built = _widthMul.empty() ? stroke : nullptr;
    _builtVersion = mesh.Version();
}

void MeshGeometryBuffer::AddPoint(size_t index) {
    MakeRoom();
    _progress[index] = _now;
    const Vec2 p = _center[index];
    if (IsFinite(p)) {
        _now.min = {std::min(_now.min.x, p.x), std::min(_now.min.y, p.y)};
        _now.max = {std::max(_now.max.x, p.x), std::max(_now.max.y, p.y)};
    }
    const float widthMul = _widthMul.empty() ? 1 : std::max(kSmallestWidthMul, _widthMul[index]);
    const float half = std::max(_look.halfWidth * widthMul, kEps);
    const Vec2 d0 = _now.direction;
    if (index + 1 == _center.size()) {
        AddPair(p, d0.Perpendicular() * _now.side, half);
        return AddCap(p, d0, half);
    }
    const Vec2 way = _center[index + 1] - p;
    const float length = way.Length();
    const Vec2 d1 = length > kEps ? way / length : d0;
    if (index == 0) {
        AddCap(p, -d1, half);
        AddPair(p, d1.Perpendicular(), half);
    } else {
        AddCorner(index, d0, d1, half);
    }
    _now.direction = d1;
    _now.length += length;
}

void MeshGeometryBuffer::AddCorner(size_t index, Vec2 d0, Vec2 d1, float half) {
    const Vec2 p = _center[index];
    const float cosine = Dot(d0, d1);
    if (cosine > kStraightDot) {
        if (CanPassOver(index, d1)) return;
        AddPair(p, (d0 + d1).Perpendicular() * (_now.side / std::sqrt(2 + 2 * cosine)), half);
    } else if (cosine > kBendDot) {
        AddBend(index, d0, d1, half);
    } else if (_look.uvScale > 0 && cosine < kTexturedSharpDot) {
        AddPair(p, d0.Perpendicular() * _now.side, half);
        if (cosine < 0) _now.side = -_now.side;
    } else {
        AddSharpCorner(p, d0, d1, half);
    }
}

// A calm line needs no pair at each of its points, and what a full page costs is its triangles.
bool MeshGeometryBuffer::CanPassOver(size_t index, Vec2 d1) const {
    if (!_widthMul.empty()) return false;
    const Vec2 chord = _center[index + 1] - _now.pairCenter;
    const float step = std::min(Dot(_center[index + 1] - _center[index], d1), kLongestStep);
    const float sag = (std::abs(Dot(chord, _now.pairNormal)) + std::abs(Cross(chord, d1))) / 8;  // as of an arc
    return Dot(chord, d1) < kMostStepsAtOnce * step && sag < kMostSag * step;
}

// The line takes a curve that begins and ends half way to the neighbours of this point, so that even a wide line that
// is looked at closely shows no facets.
void MeshGeometryBuffer::AddBend(size_t index, Vec2 d0, Vec2 d1, float half) {
    const Vec2 p = _center[index];
    const float reach = std::min(Distance(_center[index - 1], p), Distance(p, _center[index + 1])) / 2;
    const int pairs = static_cast<int>(std::ceil(kPairsPerRad * (d1 - d0).Length()));
    for (int i = 0; i < pairs; ++i) {
        const float t = (static_cast<float>(i) + 0.5f) / static_cast<float>(pairs);
        const Vec2 normal = Lerp(d0, d1, t).Normalized().Perpendicular() * _now.side;
        AddPair(p + (d1 * (t * t) - d0 * ((1 - t) * (1 - t))) * reach, normal, half);
    }
}

// The pair turns from one direction to the other. After an exact about-face it goes round as the last turn did.
void MeshGeometryBuffer::AddSharpCorner(Vec2 p, Vec2 d0, Vec2 d1, float half) {
    const float sine = Cross(d0, d1);
    const bool isClear = std::abs(sine) > kClearTurn;
    if (isClear) _now.turnSide = sine > 0 ? 1 : -1;
    const float angle = isClear ? std::atan2(sine, Dot(d0, d1)) : _now.turnSide * kPi;
    const int steps = static_cast<int>(std::ceil(kPairsPerRad * std::abs(angle)));
    const float step = angle / static_cast<float>(steps);
    const Vec2 turn{std::cos(step), std::sin(step)};
    Vec2 spoke = d0.Perpendicular() * _now.side;
    AddPair(p, spoke, half);
    for (int i = 0; i < steps; ++i) {
        spoke = {spoke.x * turn.x - spoke.y * turn.y, spoke.x * turn.y + spoke.y * turn.x};
        _now.length += half * std::abs(step);
        AddPair(p, spoke, half);
    }
}

// A vertex on each side, joined to the pair before.
void MeshGeometryBuffer::AddPair(Vec2 p, Vec2 normal, float half) {
    const uint32_t left = AddVertex(p + normal * half, {TextureU(), 0}, Rim::Left(normal));
    const uint32_t right = AddVertex(p - normal * half, {TextureU(), 1}, Rim::Right(normal));
    if (_now.left != _now.right) {
        AddTriangle(_now.left, left, _now.right);
        AddTriangle(left, right, _now.right);
    }
    _now.left = left;
    _now.right = right;
    _now.pairCenter = p;
    _now.pairNormal = normal;
}

void MeshGeometryBuffer::AddCap(Vec2 p, Vec2 outward, float half) {
    const Vec2 uv{TextureU(), 0.5f}, toLeft = outward.Perpendicular();
    const uint32_t center = AddVertex(p, uv, {});
    for (const Vec2 step : kCapRim) {
        const Vec2 way = outward * step.x + toLeft * step.y;
        const uint32_t next = AddVertex(p + way * half, uv, Rim::Out(way));
        if (next > center + 1) AddTriangle(center, next - 1, next);
    }
}

uint32_t MeshGeometryBuffer::AddVertex(Vec2 position, Vec2 uv, Rim rim) {
    _vertices[_now.vertices] = {Vec3(position, _look.z), uv, _color, rim};
    return _now.vertices++;
}

void MeshGeometryBuffer::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
    uint32_t* triangle = _indices.data() + _now.indices;
    triangle[0] = a;
    triangle[1] = b;
    triangle[2] = c;
    _now.indices += 3;
}

void MeshGeometryBuffer::MakeRoom() {
    Grow(_vertices, _now.vertices + kMostVertices);
    Grow(_indices, _now.indices + kMostIndices);
}

}  // namespace quenrel
