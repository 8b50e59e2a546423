#include "Game/Tools/Battles/SpellBattleDisplayForTest.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"
#include "Game/DrawScripts/Strokes/LineRendererFactory.h"

namespace quenrel {

void SpellBattleDisplayForTest::StartDisplay(std::shared_ptr<const SpellBattleTrack> track) {
    StopDisplay();
    if (!track || track->Figures.empty()) return LogWarning("[SpellBattleDisplay] Track empty!");
    _routine = StartRoutine(Replay(std::move(track)));
}

void SpellBattleDisplayForTest::StopDisplay() {
    StopRoutine(_routine);
    DestroyLines();
}

Routine SpellBattleDisplayForTest::Replay(std::shared_ptr<const SpellBattleTrack> track) {
    for (const SpellStroke& figure : track->Figures) {
        LineDataForSave look;
        look.LineWidth = 0.12f;
        look.LineColor = figure.IsValid ? kWhite : Color{1, 0.3f, 0.3f, 1};
        look.SortingLayerName = "Contour";
        for (const SpellStrokeLine& stroke : figure.lines) {
            co_await Seconds{stroke.PauseBeforeMs / 1000 / speedMultiplier};
            _renderers.emplace_back(LineRendererFactory::CreateEmptyLineRenderer(look, &GetNode()));
            co_await DrawStroke(_renderers.back(), stroke);
        }
        co_await Seconds{pauseBetweenFigures / speedMultiplier};
        DestroyLines();
    }
}

// By the clock, since a wait for each point would last a frame at least.
Routine SpellBattleDisplayForTest::DrawStroke(Ref<LineRenderer> line, const SpellStrokeLine& stroke) {
    const std::vector<Vec3>& points = stroke.Points;
    const double start = Time::Now(), seconds = points.size() < 2 ? 0 : stroke.DurationSec / speedMultiplier;
    for (double passed = 0; passed < seconds; passed = Time::Now() - start + kTimeSlack) {
        const auto steps = static_cast<ptrdiff_t>(passed / seconds * static_cast<double>(points.size() - 1));
        line->SetPositions({points.begin(), points.begin() + std::min(steps + 2, std::ssize(points))});
        co_await NextFrame{};
    }
    line->SetPositions(points);
}

void SpellBattleDisplayForTest::DestroyLines() {
    for (const Ref<LineRenderer>& line : std::exchange(_renderers, {})) {
        if (line) line->GetNode().Destroy();
    }
}

}  // namespace quenrel
