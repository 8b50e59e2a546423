// For tests: whether what the player drew has come alive.
#pragma once

#include "Engine/Graphics/Renderer.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"

namespace quenrel {

// Lets 0.3 seconds pass in the loop. Without strokes the answer is false; a stroke added or
// removed meanwhile counts as movement.
inline bool IsPictureMoving(FrameLoop& loop) {
    const auto strokes = [] {
        std::vector<Vec3> places;
        const Node& picture = World::Current().Find<DrawnStepsContainer>()->GetNode();
        for (const Renderer* stroke : picture.GetAllBelow<Renderer>()) {
            // A point away from the node's origin, so that turning or growing on the spot shows as
            // well.
            places.push_back(stroke->GetNode().WorldPoint({1, 1}));
        }
        return places;
    };
    const std::vector<Vec3> before = strokes();
    loop.StepFor(0.3);
    return strokes() != before;
}

}  // namespace quenrel
