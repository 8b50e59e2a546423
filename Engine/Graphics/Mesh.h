// Triangles to draw.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Base/Math.h"

namespace quenrel {

struct Vertex {
    Vec3 position;
    Vec2 uv;
    Rgba8 color;
};

// Keeps what it was given readable. Buffers only grow, and only what changed since the last drawing is sent on.
class Mesh {
public:
    Mesh();
    ~Mesh();
    Mesh(const Mesh&) = delete;

    void Clear();
    // Replaces everything from this vertex on; the part before it stays as it is.
    void SetVertices(std::span<const Vertex> vertices, size_t from = 0);
    void SetIndices(std::span<const uint32_t> indices, int submesh = 0, size_t from = 0);
    void SetBounds(const Bounds& bounds);  // else they are computed from the vertices when asked for

    std::span<const Vertex> Vertices() const { return _vertices; }
    std::span<const uint32_t> Indices(int submesh = 0) const;
    int SubmeshCount() const { return static_cast<int>(_submeshes.size()); }
    const Bounds& GetBounds() const;
    uint64_t Version() const { return _version; }  // grows with each change

private:
    friend class Device;
    std::vector<Vertex> _vertices;
    std::vector<std::vector<uint32_t>> _submeshes;
    mutable Bounds _bounds;
    mutable bool _boundsKnown = true;
    uint64_t _version = 1;
    struct Buffers;
    std::unique_ptr<Buffers> _buffers;
};

}  // namespace quenrel
