// Filled shapes to triangles.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

struct Triangles {
    std::vector<Vec3> vertices;
    std::vector<uint32_t> indices;
};

// One closed outline, by the non-zero rule, so it may cross itself. From any thread. The vertices are those of the
// outline, then those where it crosses itself. Nothing for a shape without area, or with a point that isn't finite.
Triangles Tessellate(std::span<const Vec3> outline);

}  // namespace quenrel
