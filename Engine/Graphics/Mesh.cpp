/*
 * Holds a mesh's vertices and its indices by submesh, and remembers how much of each list has been
 * sent to the device. Changing a list from some place on lowers that mark to there, so what lies
 * before needn't be sent again. Each change also takes a new version. Bounds and the facts about
 * colours and edges are worked out when first asked for and kept until vertices change.
 */
#include "Engine/Graphics/Mesh.h"

#include "Engine/Graphics/Painting/Gpu.h"

namespace quenrel {

namespace {

// One count for all meshes, so that no two changes get the same number, even on different meshes.
uint64_t gVersions = 0;

}  // namespace

Mesh::~Mesh() { Gpu::Forget(*this); }

void Mesh::Clear() { SetVertices({}); }

// Keeps the first `from` vertices and puts the new ones behind: 10 vertices, from 8 and 3 new ones
// make 11, of which at most 8 count as sent. A `from` past the end appends.
void Mesh::SetVertices(std::span<const Vertex> vertices, size_t from) {
    from = std::min(from, _vertices.size());
    if (from == 0) {
        for (Submesh& submesh : _submeshes) {
            // Old indices could point past the new vertices. So when starting over, vertices are
            // set first and indices after them.
            submesh.indices.clear();
            submesh.buffer.sent = 0;
        }
    }
    _vertices.resize(from);
    _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
    _buffer.sent = std::min(_buffer.sent, from);
    _boundsKnown = false;
    _lookedAt = std::min(_lookedAt, from);
    _version = ++gVersions;
}

void Mesh::SetIndices(std::span<const uint32_t> indices, int submesh, size_t from) {
    // Submeshes skipped on the way are made empty: setting number 2 on a new mesh makes three.
    if (static_cast<size_t>(submesh) >= _submeshes.size()) _submeshes.resize(static_cast<size_t>(submesh) + 1);
    Submesh& target = _submeshes[static_cast<size_t>(submesh)];
    from = std::min(from, target.indices.size());
    target.indices.resize(from);
    target.indices.insert(target.indices.end(), indices.begin(), indices.end());
    target.buffer.sent = std::min(target.buffer.sent, from);
    _version = ++gVersions;
}

// Holds only until the next SetVertices, after which the bounds are measured again.
void Mesh::SetBounds(const Bounds& bounds) {
    _bounds = bounds;
    _boundsKnown = true;
}

// Empty submeshes count unless they are at the end: with 6, 0, 3 and 0 indices the answer is 3.
int Mesh::SubmeshCount() const {
    size_t count = _submeshes.size();
    while (count > 0 && _submeshes[count - 1].indices.empty()) --count;
    return static_cast<int>(count);
}

std::span<const uint32_t> Mesh::Indices(int submesh) const {
    if (static_cast<size_t>(submesh) >= _submeshes.size()) return {};
    return _submeshes[static_cast<size_t>(submesh)].indices;
}

// One see-through vertex is enough, even if it has been replaced since: the mesh then only takes the longer way.
void Mesh::LookAtVertices() const {
    if (_lookedAt == 0) {
        _isOpaque = _isOneColor = true;
        _hasSmoothEdges = false;
    }
    // Goes on where the last look ended, so appending costs only the new vertices. Vertex 0 is a
    // fixed measure for the colour, since replacing it starts the look over.
    for (; _lookedAt < _vertices.size(); ++_lookedAt) {
        _isOpaque &= _vertices[_lookedAt].color.a == 255;
        _isOneColor &= _vertices[_lookedAt].color == _vertices[0].color;
        _hasSmoothEdges |= _vertices[_lookedAt].rim.side != 0;
    }
}

bool Mesh::IsOpaque() const {
    LookAtVertices();
    return _isOpaque;
}

bool Mesh::HasSmoothEdges() const {
    LookAtVertices();
    return _hasSmoothEdges;
}

std::optional<Rgba8> Mesh::OnlyColor() const {
    LookAtVertices();
    // An empty mesh passes as one colour but has none to give.
    return _isOneColor && !_vertices.empty() ? std::optional(_vertices[0].color) : std::nullopt;
}

const Bounds& Mesh::GetBounds() const {
    if (!_boundsKnown) {
        _bounds = {};
        for (const Vertex& vertex : _vertices) _bounds.Add(vertex.position);
        _boundsKnown = true;
    }
    return _bounds;
}

}  // namespace quenrel
