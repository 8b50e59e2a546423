#include "Game/SoloDrawing/Controls/StepDots.h"

namespace quenrel {

void StepDots::Fill(UiMesh& mesh, float) {
    _filledCount = count;
    _filledProgress = Progress();
    const Rect area = Area();
    // The first step is the start of the bar and the last one its end: these need no dot.
    for (int step = 1; step < count - 1; ++step) {
        const float along = static_cast<float>(step) / static_cast<float>(count - 1);
        if (std::abs(along - _filledProgress) * area.width < clearance) continue;
        const Vec2 center{area.x + (Rectangle::IsMirrored() ? 1 - along : along) * area.width, area.Center().y};
        mesh.AddRounded({center.x - radius, center.y - radius, 2 * radius, 2 * radius}, {radius},
                        along < _filledProgress ? kPaper : kInk);
    }
}

}  // namespace quenrel
