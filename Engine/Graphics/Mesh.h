// Triangles to draw.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Base/Math.h"

namespace quenrel {

// Smooth edges. A vertex on the edge of a shape says which way is out, in the mesh's own x and y; the triangle then
// reaches half a pixel farther and fades within that pixel, at any zoom. Vertices inside have none.
//
// A ribbon has an edge on either side: Left(normal) and Right(normal) for the two vertices of a pair, where the normal
// points to the left one. A round cap is a fan around a vertex without a rim, its other vertices Out(direction). It has
// vertices of its own and reaches one step back under the ribbon on both sides: edges that only nearly meet leave
// pinholes. Any convex shape is such a fan too. An edge shows only in triangles with a corner that isn't on it: a shape
// of which every vertex lies on its edge gets a feather around it, a strip between its outline and the same points once
// more, with Feather(direction).
struct Rim {
    int8_t x = 0, y = 0;  // the way out on the screen, 1/127 of a pixel
    int8_t side = 0;      // +127 and -127 are the two edges, 0 is the middle
    int8_t unused = 0;

    constexpr bool operator==(const Rim&) const = default;
    static constexpr Rim Out(Vec2 direction) { return Make(direction, 63, 127); }
    static constexpr Rim Left(Vec2 normal) { return Out(normal); }
    static constexpr Rim Right(Vec2 normal) { return Make(-normal, 63, -127); }
    static constexpr Rim Feather(Vec2 direction) { return Make(direction, 127, 127); }

private:
    static constexpr Rim Make(Vec2 d, float reach, int8_t side) {  // d: of length 1
        return {static_cast<int8_t>(d.x * reach), static_cast<int8_t>(d.y * reach), side, 0};
    }
};

struct Vertex {
    bool operator==(const Vertex&) const = default;
    Vec3 position;
    Vec2 uv;
    Rgba8 color;
    Rim rim;
};

// A buffer of the device, and how much of our array it has.
struct DeviceBuffer {
    unsigned handle = 0;
    size_t capacity = 0, sent = 0;
};

// Keeps what it was given readable. Buffers only grow, and only what changed since the last drawing is sent on.
//
// A mesh that grows while it is seen, as a stroke does, should keep what stays in place at the front of its arrays (the
// cap at the start too) and end with what moves: the screen is then drawn anew only where the tail is.
class Mesh {
public:
    Mesh() = default;
    ~Mesh();
    Mesh(const Mesh&) = delete;

    void Clear();
    // Replaces everything from this vertex on; the part before it stays as it is. From the first one on it is another
    // shape, which may have fewer submeshes: all triangles go.
    void SetVertices(std::span<const Vertex> vertices, size_t from = 0);
    void SetIndices(std::span<const uint32_t> indices, int submesh = 0, size_t from = 0);
    void SetBounds(const Bounds& bounds);  // else they are computed from the vertices when asked for

    std::span<const Vertex> Vertices() const { return _vertices; }
    std::span<const uint32_t> Indices(int submesh = 0) const;
    int SubmeshCount() const;  // up to the last that has triangles
    const Bounds& GetBounds() const;
    bool IsOpaque() const;  // no vertex is see-through
    bool HasSmoothEdges() const;
    std::optional<Rgba8> OnlyColor() const;        // the one that all vertices have
    uint64_t Version() const { return _version; }  // grows with each change, and no two meshes share one

private:
    friend struct Gpu;
    void LookAtVertices() const;
    struct Submesh {
        std::vector<uint32_t> indices;
        mutable DeviceBuffer buffer;
    };

    std::vector<Vertex> _vertices;
    std::vector<Submesh> _submeshes;  // also those that had triangles once, for their buffers
    mutable DeviceBuffer _buffer;
    mutable unsigned _arrays = 0;  // the device's description of the vertices
    mutable Bounds _bounds;
    mutable bool _boundsKnown = true;
    // What the vertices are like, up to the one that was looked at last.
    mutable size_t _lookedAt = 0;
    mutable bool _isOpaque = true, _isOneColor = true, _hasSmoothEdges = false;
    uint64_t _version = 0;
};

}  // namespace quenrel
