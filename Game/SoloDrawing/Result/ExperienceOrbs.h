#pragma once

#include "Engine/Graphics/Camera.h"
#include "Engine/Scene/Template.h"

namespace quenrel {

class DrawnLine;
class MultiplayerMainPlayerStatsUI;

// The experience that a drawing earned rises from its strokes, one orb a point, and flies to the counter of the stats.
class ExperienceOrbs : public Component {
public:
    float sinkSeconds = 0.25f;  // into the counter, once an orb is there
    FIELDS(sinkSeconds, _playerStatsUI, _orb)

    // Begins after a moment, when the counter has dropped in. Every orb that arrives adds one to the total.
    void Fly(std::vector<std::shared_ptr<DrawnLine>> lines, Camera* camera, int earned, int totalBefore);
    void Stop() { StopRoutine(_flight); }  // no more rise; those on their way still arrive

private:
    Routine LaunchAll(std::vector<std::shared_ptr<DrawnLine>> lines, int count);
    void Launch(Vec3 from);

    Ref<MultiplayerMainPlayerStatsUI> _playerStatsUI;
    TemplateRef _orb;
    Ref<Camera> _camera;
    int _total = 0;
    RoutineHandle _flight;
};

}  // namespace quenrel
