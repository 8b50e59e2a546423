// Where an eraser went.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

class DrawnLine;

struct EraserStrokeData {
    int StepIndex = 0;
    std::string SortingLayerName;
    int SortingOrder = 0;
    int SequenceIndex = 0;
    float Radius = 0;
    std::vector<Vec2> Points;
    int PauseBeforeMs = 0, StartMs = 0, EndMs = 0, DurationMs = 0;
    std::shared_ptr<DrawnLine> VisualLine;

    bool IsValid() const { return !Points.empty() && Radius > 0; }
    // The type is written with its namespace because inside the struct this method's name hides
    // it.
    quenrel::Bounds Bounds() const {
        if (Points.empty()) return quenrel::Bounds::Around({}, {});
        quenrel::Bounds bounds;
        for (const Vec2 point : Points) bounds.Add(Vec3(point));
        // The radius is added on both sides: points (1, 1) and (3, 2) with radius 0.5 span 2 by 1
        // and give 3 by 2.
        const float rim = 2 * std::max(Radius, 0.001f);
        return quenrel::Bounds::Around(bounds.Center(), bounds.Size() + Vec3(rim, rim, 0.01f));
    }
};

}  // namespace quenrel
