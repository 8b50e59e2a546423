// Triangles to draw.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Base/Math.h"

namespace quenrel {

// Smooth edges. A vertex on the edge of a shape says which way is out, in the mesh's own x and y; the triangle then
// reaches half a pixel farther and fades within that pixel, at any zoom. Vertices inside have none.
//
// A ribbon has an edge on either side: Left(normal) and Right(normal) for the two vertices of a pair, where the normal
// points to the left one. A round cap is a fan around a vertex without a rim, its other vertices Out(direction): the two
// where it meets the ribbon too, so they are vertices of their own. So is any convex shape. An edge shows only in
// triangles with a corner that isn't on it: a shape of which every vertex lies on its edge gets a Feather around it, a
// strip between the outline and the same points again, with Feather(direction).
struct Rim {
    int8_t x = 0, y = 0;  // the way out on the screen, 1/127 of a pixel
    int8_t side = 0;      // +127 and -127 are the two edges, 0 is the middle

    constexpr bool operator==(const Rim&) const = default;
    static constexpr Rim Out(Vec2 direction) { return Make(direction, 63, 127); }
    static constexpr Rim Left(Vec2 normal) { return Out(normal); }
    static constexpr Rim Right(Vec2 normal) { return Make(-normal, 63, -127); }
    static constexpr Rim Feather(Vec2 direction) { return Make(direction, 127, 127); }

private:
    static constexpr Rim Make(Vec2 d, float reach, int8_t side) {  // d: of length 1
        return {static_cast<int8_t>(d.x * reach), static_cast<int8_t>(d.y * reach), side};
    }
};

struct Vertex {
    Vec3 position;
    Vec2 uv;
    Rgba8 color;
    Rim rim;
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
