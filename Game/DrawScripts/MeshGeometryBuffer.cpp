/*
 * Builds a flat ribbon with round ends along a center line and uploads it to a stroke's mesh.
 * Upload runs through the points; each adds pairs of vertices left and right of the line, and the
 * first and last add a cap. `_now` holds the running state, such as counts, direction and length,
 * and a copy is kept in `_progress` before each point. The next Upload can thus resume near the
 * end of a line that has only grown, and send just the new vertices and indices.
 */
#include "Game/DrawScripts/MeshGeometryBuffer.h"

#include <bit>

#include "Game/DrawScripts/MeshStroke.h"

namespace quenrel {

namespace {

constexpr float kEps = 1e-6f;
constexpr size_t kCapSegments = 16;
// Cosines of the turn: 0.92 is about 23 degrees, 0.25 about 75.
constexpr float kRoundJoinDot = 0.92f;      // corners that turn more than this are rounded
constexpr float kTexturedSharpDot = 0.25f;  // under a texture the sharpest aren't: it would be smeared round them
constexpr int kJoinMinSeg = 6, kJoinMaxSeg = 20;
constexpr float kJoinSegPerRad = 7;
constexpr float kClearTurn = 0.001f;  // sine of the turn
constexpr float kSmallestWidthMul = 0.001f;
constexpr float kRim = 0.01f;  // beyond the edge, in world units: half a pixel with everything in view

// The most that one point can add: a half turn, and both caps.
constexpr size_t kMostVertices = 2 * (kJoinMaxSeg + 1) + 2 * kCapSegments;
// A corner adds up to 21 pairs of 2 vertices and 6 indices, a cap 16 vertices and 48 indices. That
// makes 74 and 222. Nothing checks the room later on, so these must keep up with AddCorner and
// AddCap.
constexpr size_t kMostIndices = 6 * (kJoinMaxSeg + 1) + 6 * kCapSegments;

// Round the tip of a cap, from its right rim to its left one: how far outward, how far to the left.
const std::array<Vec2, kCapSegments + 1> kCapSteps = [] {
    // Runs from {0, -1} at the right rim over {1, 0} at the tip to {0, 1} at the left rim.
    std::array<Vec2, kCapSegments + 1> steps;
    for (size_t i = 0; i <= kCapSegments; ++i) {
        const float angle = (static_cast<float>(i) / kCapSegments - 0.5f) * kPi;
        steps[i] = {std::cos(angle), std::sin(angle)};
    }
    return steps;
}();

// Grows to a power of two, 74 to 128 for instance, so that long lines seldom reallocate. The size
// is therefore no count of what is used; `_now` has that.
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

    // A different version means that the mesh was changed since the last upload, so its contents
    // can't be built upon.
    const bool goesOn = _built == stroke && _builtVersion == mesh.Version() && look == _look && widthMul.empty();
    // The corner at the last unchanged point turns towards the first new one.
    const size_t first = goesOn && unchanged > 1 ? std::min(unchanged, _progress.size()) - 1 : 0;
    _look = look;
    _color = Rgba8::From(look.color);
    _center = center;
    // Widths that don't reach to the last point are ignored altogether.
    _widthMul = widthMul.size() < center.size() ? std::span<const float>{} : widthMul.first(center.size());

    _now = first > 0 ? _progress[first] : Progress{.min = center[0], .max = center[0]};
    _progress.resize(center.size());
    const uint32_t fromVertex = _now.vertices, fromIndex = _now.indices;
    for (size_t i = first; i < center.size(); ++i) AddPoint(i);

    mesh.SetVertices({_vertices.data() + fromVertex, _now.vertices - fromVertex}, fromVertex);
    mesh.SetIndices({_indices.data() + fromIndex, _now.indices - fromIndex}, 0, fromIndex);
    float widest = 1;
    for (const float mul : _widthMul) widest = std::max(widest, mul);
    // `min` and `max` enclose only the center line, so they are widened by its broadest half
    // width.
    const Vec2 reach = Vec2{1, 1} * (look.halfWidth * widest);
    mesh.SetBounds({Vec3(_now.min - reach, look.z - 0.005f), Vec3(_now.max + reach, look.z + 0.005f)});
    stroke->SetCenterCount(static_cast<int>(center.size()));
    // A line with widths of its own is never continued: the next upload starts from scratch.
    _built = _widthMul.empty() ? stroke : nullptr;
    // Read after the writes above, so that they don't pass for somebody else's change.
    _builtVersion = mesh.Version();
}

void MeshGeometryBuffer::AddPoint(size_t index) {
    MakeRoom();
    // Saved before the point adds anything, so that going back to it undoes the whole point.
    _progress[index] = _now;
    const Vec2 p = _center[index];
    // An infinite point would stretch the bounds without end.
    if (IsFinite(p)) {
        _now.min = {std::min(_now.min.x, p.x), std::min(_now.min.y, p.y)};
        _now.max = {std::max(_now.max.x, p.x), std::max(_now.max.y, p.y)};
    }
    const float widthMul = _widthMul.empty() ? 1 : std::max(kSmallestWidthMul, _widthMul[index]);
    // Never zero, since the rim is divided by it.
    const float half = std::max(_look.halfWidth * widthMul, kEps);
    const Vec2 d0 = _now.direction;
    if (index + 1 == _center.size()) {
        AddPair(p, d0.Perpendicular() * (half * _now.side), half);
        AddCap(p, d0, half, false);
        return;
    }
    const Vec2 way = _center[index + 1] - p;
    const float length = way.Length();
    // Two points on the same spot have no direction between them. The previous one holds, and the
    // corner counts as straight.
    const Vec2 d1 = length > kEps ? way / length : d0;
    if (index == 0) {
        AddPair(p, d1.Perpendicular() * half, half);
        AddCap(p, -d1, half, true);
    } else {
        AddCorner(p, d0, d1, half);
    }
    _now.direction = d1;
    _now.length += length;
}

void MeshGeometryBuffer::AddCorner(Vec2 p, Vec2 d0, Vec2 d1, float half) {
    const Vec2 toLeft = d0.Perpendicular() * (half * _now.side);
    const float cosine = Dot(d0, d1), sine = Cross(d0, d1);
    if (cosine > kRoundJoinDot) {
        const Vec2 miter = d0.Perpendicular() + d1.Perpendicular();
        // The sum of both normals, scaled so that the ribbon keeps its width through the bend. The
        // pair gets longer by sqrt(2 / (1 + cosine)), at the limit of 0.92 only 2 percent.
        return AddPair(p, miter * (half * _now.side / (1 + cosine)), half);
    }
    if (_look.uvScale > 0 && cosine < kTexturedSharpDot) {
        AddPair(p, toLeft, half);
        // When the line turns back, its left becomes the other side. Going from (1, 0) to (-1, 0),
        // the flipped sign keeps each edge where it was, so the ribbon doesn't cross itself.
        if (cosine < 0) _now.side = -_now.side;
        return;
    }
    // The pair turns from one direction to the other. After an exact about-face it goes round as the last turn did.
    if (std::abs(sine) > kClearTurn) _now.turnSide = sine > 0 ? 1 : -1;
    // In an about-face the sine is nearly 0 and its sign is chance, which would make atan2 jump
    // between the two ways round.
    const float angle = std::abs(sine) > kClearTurn ? std::atan2(sine, cosine) : _now.turnSide * kPi;
    // 90 degrees give 11 segments; 180 would give 22 and are held at 20.
    const int segments =
        std::clamp(static_cast<int>(std::ceil(kJoinSegPerRad * std::abs(angle))), kJoinMinSeg, kJoinMaxSeg);
    const Vec2 turn{std::cos(angle / static_cast<float>(segments)), std::sin(angle / static_cast<float>(segments))};
    const float arc = half * std::abs(angle) / static_cast<float>(segments);
    Vec2 spoke = toLeft;
    AddPair(p, spoke, half);
    for (int i = 0; i < segments; ++i) {
        spoke = {spoke.x * turn.x - spoke.y * turn.y, spoke.x * turn.y + spoke.y * turn.x};
        // The center stands still in a corner, but the length goes on by the arc of the edge.
        _now.length += arc;
        AddPair(p, spoke, half);
    }
}

// A vertex on each side, joined to the pair before.
void MeshGeometryBuffer::AddPair(Vec2 p, Vec2 toLeft, float half) {
    // With a half width of 0.05 the reach is 1.2 and the second coordinate runs from -0.1 to 1.1.
    // The true edges thus stay at 0 and 1, and the rim lies outside them.
    const float reach = _look.uvScale > 0 ? 1 : 1 + kRim / half;
    const uint32_t left = AddVertex(p + toLeft * reach, {TextureU(), 0.5f - 0.5f * reach});
    const uint32_t right = AddVertex(p - toLeft * reach, {TextureU(), 0.5f + 0.5f * reach});
    // The first pair of a line has none before it to join.
    if (_now.indices > 0) {
        AddTriangle(_now.left, left, _now.right);
        AddTriangle(left, right, _now.right);
    }
    _now.left = left;
    _now.right = right;
}

// A fan from the newest pair's right vertex round the tip to its left one.
void MeshGeometryBuffer::AddCap(Vec2 p, Vec2 outward, float half, bool isStart) {
    const bool isTextured = _look.uvScale > 0;
    const float reach = isTextured ? 1 : 1 + kRim / half;
    const Vec2 along = outward * (half * reach);
    // The start cap points backward, so its outward is reversed to get the same left as its pair.
    const Vec2 toLeft = (isStart ? -outward : outward).Perpendicular() * (half * reach * _now.side);
    const uint32_t center = AddVertex(p, {TextureU(), 0.5f});
    uint32_t last = _now.right;
    for (size_t i = 1; i <= kCapSegments; ++i) {
        const Vec2 step = kCapSteps[i];
        const Vec2 uv = isTextured ? Vec2{TextureU(), 0.5f} : Vec2{step.x * reach, 0.5f - 0.5f * step.y * reach};
        // The last step reuses the pair's left vertex, which closes the cap without a seam.
        const uint32_t next = i == kCapSegments ? _now.left : AddVertex(p + along * step.x + toLeft * step.y, uv);
        // Seen from the line, the start cap is a mirror image, so its triangles are listed the
        // other way round to face the same way.
        isStart ? AddTriangle(center, next, last) : AddTriangle(center, last, next);
        last = next;
    }
}

// The index counts from the start of the whole mesh, so new triangles can join vertices that were
// uploaded earlier.
uint32_t MeshGeometryBuffer::AddVertex(Vec2 position, Vec2 uv) {
    _vertices[_now.vertices] = {Vec3(position, _look.z), uv, _color};
    return _now.vertices++;
}

void MeshGeometryBuffer::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
    uint32_t* triangle = _indices.data() + _now.indices;
    triangle[0] = a;
    triangle[1] = b;
    triangle[2] = c;
    _now.indices += 3;
}

// Growing may move the storage, so Upload takes its pointers only after the last point.
void MeshGeometryBuffer::MakeRoom() {
    Grow(_vertices, _now.vertices + kMostVertices);
    Grow(_indices, _now.indices + kMostIndices);
}

}  // namespace quenrel
