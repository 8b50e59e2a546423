// A smaller form of a drawing, for conversions: only what its lines look like.
#pragma once

#include <string>
#include <vector>

#include "Game/DrawingLibrary/Records/DrawingData.h"

namespace quenrel {

struct SerializableVector3 {
    float x = 0, y = 0, z = 0;
    FIELDS(x, y, z)

    SerializableVector3() = default;
    SerializableVector3(Vec3 v, int decimals);  // rounded, halves to even
    operator Vec3() const { return {x, y, z}; }
};

struct SerializableLineData {
    std::vector<SerializableVector3> Points;
    float LineWidth = 0;
    Color LineColor = kClear;
    std::string SortingLayerName;
    int SortingOrder = 0;
    int StepIndex = 0;
    FIELDS(Points, LineWidth, LineColor, SortingLayerName, SortingOrder, StepIndex)
};

struct SerializableDrawingData {
    std::vector<SerializableLineData> Lines;
    FIELDS(Lines)

    DrawingData ToDrawingData() const;
};

struct DrawingDataExtensions {
    static SerializableDrawingData ToSerializable(const DrawingData& drawing, int decimals);
};

}  // namespace quenrel
