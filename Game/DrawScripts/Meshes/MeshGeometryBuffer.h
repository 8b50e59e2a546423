// Turns the centre line of a stroke into a ribbon: pairs of vertices along the line, round at the corners, with a round
// cap at both ends.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Ref.h"
#include "Engine/Graphics/Mesh.h"

namespace quenrel {

class MeshStroke;

class MeshGeometryBuffer {
public:
    struct Look {
        float z = 0;
        float halfWidth = 0;
        Color color;
        float uvScale = 0;  // of the texture along the stroke; 0 when there is none
        bool operator==(const Look&) const = default;
    };

    // `widthMul` has one factor a point, or nothing. The first `unchanged` points are as they were in the last upload
    // to this stroke: only what comes after them is built and handed on, and the ribbon is the same to the last bit.
    void Upload(MeshStroke* stroke, std::span<const Vec2> center, const Look& look,
                std::span<const float> widthMul = {}, size_t unchanged = 0);

private:
    // Where the builder stood when it came to a point.
    struct Progress {
        uint32_t vertices = 0, indices = 0;
        uint32_t left = 0, right = 0;  // the pair that the strip goes on from
        Vec2 pairCenter, pairNormal;   // of that pair
        Vec2 direction{1, 0};          // of the way to this point
        float length = 0;              // of the way so far, rounded corners included
        float side = 1;                // -1 while the left of the strip lies on the right
        float turnSide = 1;            // of the last clear turn
        Vec2 min, max;                 // of the points before this one
    };

    void AddPoint(size_t index);
    void AddCorner(size_t index, Vec2 d0, Vec2 d1, float half);
    bool CanPassOver(size_t index, Vec2 d1) const;
    void AddBend(size_t index, Vec2 d0, Vec2 d1, float half);
    void AddSharpCorner(Vec2 p, Vec2 d0, Vec2 d1, float half);
    void AddPair(Vec2 p, Vec2 normal, float half);
    void AddCap(Vec2 p, Vec2 outward, float half);
    uint32_t AddVertex(Vec2 position, Vec2 uv, Rim rim);
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    void MakeRoom();
    float TextureU() const { return _look.uvScale * _now.length; }

    Look _look;
    Rgba8 _color;
    std::span<const Vec2> _center;  // these two during an upload only
    std::span<const float> _widthMul;
    Progress _now;
    std::vector<Progress> _progress;  // one a point
    std::vector<Vertex> _vertices;
    std::vector<uint32_t> _indices;
    Ref<MeshStroke> _built;      // what the last upload went to, if it can be gone on from
    uint64_t _builtVersion = 0;  // of its mesh
};

}  // namespace quenrel
