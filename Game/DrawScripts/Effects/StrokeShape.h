// The shape that a stroke was drawn in, for effects that move its points around it.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

class LineMeshRenderer;

class StrokeShape {
public:
    // False for a stroke of fewer than two points, which has no shape.
    bool Capture(const LineMeshRenderer& line);

    size_t Size() const { return base.size(); }
    std::vector<Vec3> base;     // as it was drawn
    std::vector<Vec3> current;  // where effects have moved it to
    std::vector<Vec3> normals;  // of the drawn line
    std::vector<float> shares;  // of its length, up to each point
    float length = 0;

    // Shows the current points as a smooth curve of as many points, evenly spaced.
    void Show(LineMeshRenderer& line, int subdivisions, size_t maxSamples);

private:
    std::vector<Vec3> _samples, _even;
};

// Writes points into a line and builds it once.
void ShowPoints(LineMeshRenderer& line, std::span<const Vec3> points);

}  // namespace quenrel
