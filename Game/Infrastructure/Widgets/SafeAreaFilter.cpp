#include "Game/Infrastructure/Widgets/SafeAreaFilter.h"

namespace quenrel {

void SafeAreaFilter::ApplyNow() {
    const Rect safeArea = Screen::SafeArea();
    const Vec2 screen = Screen::Size();
    if (safeArea == _lastSafeArea && screen == _lastScreen) return;
    _lastSafeArea = safeArea;
    _lastScreen = screen;

    Rectangle* target = Target();
    if (!target) return;
    const float width = std::max(screen.x, 1.0f);
    const float height = std::max(screen.y, 1.0f);
    const bool fullHeight = neverApplyTopBottom || (landscapeOnlyLeftRight && screen.x >= screen.y);
    target->SetAnchors({safeArea.x / width, fullHeight ? 0 : safeArea.y / height},
                       {safeArea.Max().x / width, fullHeight ? 1 : safeArea.Max().y / height});
    target->SetOffsets({0, 0}, {0, 0});
}

void SafeAreaFilter::ForceRefresh() {
    if (!IsActive() || !Target()) return;
    StopRoutine(_refresh);
    _refresh = StartRoutine([](SafeAreaFilter* self) -> Routine {
        co_await NextFrame{};
        co_await NextFrame{};
        self->ApplyNow();
        self->Target()->RebuildLayout();
    }(this));
}

}  // namespace quenrel
