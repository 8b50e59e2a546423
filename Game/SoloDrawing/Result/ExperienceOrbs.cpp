/*
 * Sends orbs one after another from random points on the drawn lines to the experience counter.
 * Fly sets the total and starts a routine, which after a delay launches one orb per point earned.
 * An orb raises the total when it arrives, not when it rises, so the counter follows what is seen.
 */
#include "Game/SoloDrawing/Result/ExperienceOrbs.h"

#include "Engine/Base/Random.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/SoloDrawing/Result/MultiplayerMainPlayerStatsUI.h"

namespace quenrel {

namespace {

constexpr float kOrbDelay = 1.6f, kOrbInterval = 0.1f, kOrbScale = 0.25f;

Vec3 RandomPointOn(const DrawnLine& line) {
    if (line.PointCount() < 2) return line.PointCount() > 0 ? line.GetPoint(0) : line.Bounds().Center();
    // The upper end is left out: 5 points have the segments 0 to 3, and segment + 1 stays a valid
    // point.
    const int segment = Random::Range(0, line.PointCount() - 1);
    return Lerp(line.GetPoint(segment), line.GetPoint(segment + 1), Random::Value());
}

}  // namespace

void ExperienceOrbs::Fly(std::vector<std::shared_ptr<DrawnLine>> lines, Camera* camera, int earned, int totalBefore) {
    _camera = camera;
    _total = totalBefore;
    // Ends a series that is still launching, or two would run at once.
    Stop();
    _flight = StartRoutine(LaunchAll(std::move(lines), earned));
}

Routine ExperienceOrbs::LaunchAll(std::vector<std::shared_ptr<DrawnLine>> lines, int count) {
    co_await Seconds{kOrbDelay};
    // Checked after the delay, since the scene may have changed during it.
    if (!_orb || !_playerStatsUI || lines.empty() || !_camera) co_return;
    for (int i = 0; i < count; ++i) {
        Launch(RandomPointOn(*lines[static_cast<size_t>(Random::Range(0, static_cast<int>(lines.size())))]));
        co_await Seconds{kOrbInterval};
    }
}

// It flies over the screen, but in the world's measure.
void ExperienceOrbs::Launch(Vec3 from) {
    // Pixels per world unit, by which shake, jump and scatter grow with the view.
    const float unit = 1 / _camera->WorldUnitsPerPixel();
    Node& orb = _orb->Instantiate(&GetNode());
    orb.SetPosition(_camera->WorldToScreen(from));
    orb.SetLocalScale({0, 0, 0});
    ScaleTo(orb, kOrbScale, 0.6f).Ease(Easing::OutBack);
    ShakePosition(orb, 0.3f, Vec3(0.05f, 0.05f) * unit, 6, 100);

    const Vec2 aside{Random::Range(-0.3f, 0.3f) * unit, Random::Range(0.1f, 0.5f) * unit - 5};
    const Vec2 counter = _playerStatsUI->GetExperienceContainerPosition() + aside;
    JumpTo(orb, counter, 0.3f * unit, 1, Random::Range(1.7f, 2.5f)).Ease(Easing::InOutQuad).OnComplete([this, &orb] {
        // Counts arrivals, so the total is right even when a later orb overtakes an earlier one.
        _playerStatsUI->AnimateExperienceGain(++_total);
        MoveToWorld(orb, _playerStatsUI->GetExperienceContainerPosition(), sinkSeconds);
        ScaleTo(orb, 0, sinkSeconds).Ease(Easing::InBack).OnComplete([&orb] { orb.Destroy(); });
    });
}

}  // namespace quenrel
