// How paint that was wet as one stroke dries on paper.
#pragma once

#include <GLES3/gl3.h>

#include "Engine/Base/Math.h"

namespace quenrel {

struct Drying {
    GLuint grain = 0;  // how high the paper is
    uint64_t grainVersion = 0;
    float grainSize = 1;    // of that picture, in the mesh's units
    float tooth = 0;        // how white light strokes leave the valleys
    float granulation = 0;  // how much less paint stays on the hills
    float opacity = 1;
    float shore = 0;  // how much of it gathers at the edge
    bool operator==(const Drying&) const = default;
};

// Draws a sheet of wet paint onto the target, placed like any picture. `toClip` is what it was painted with: the paper
// lies still under it.
void Dry(GLuint sheet, const Mat4& placement, const Drying& drying, const Mat4& toClip);

}  // namespace quenrel
