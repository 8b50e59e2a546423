#include "Game/SoloDrawing/StepDots.h"

namespace quenrel {

// The first step is the start of the bar and the last one its end: these need no dot.
int StepDots::Passed() const {
    return _bar ? static_cast<int>(_bar->Value() * static_cast<float>(count - 1) + 0.01f) : 0;
}

void StepDots::Fill(UiMesh& mesh, float) {
    _filledCount = count;
    _filledPassed = Passed();
    const Rect area = Area();
    for (int step = 1; step < count - 1; ++step) {
        const float along = static_cast<float>(step) / static_cast<float>(count - 1);
        const Vec2 center{area.x + along * area.width, area.Center().y};
        mesh.AddRounded({center.x - radius, center.y - radius, 2 * radius, 2 * radius}, {radius},
                        step <= _filledPassed ? kPaper : kInk);
    }
}

}  // namespace quenrel
