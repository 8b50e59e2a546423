// Replays a battle's track as plain lines, figure after figure: white when it was completed, reddish when it failed.
#pragma once

#include "Engine/Graphics/Renderer.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"

namespace quenrel {

class SpellBattleDisplayForTest : public Component {
public:
    float speedMultiplier = 1;
    float pauseBetweenFigures = 1;  // seconds
    FIELDS(speedMultiplier, pauseBetweenFigures)

    void StartDisplay(std::shared_ptr<const SpellBattleTrack> track);  // in place of the one on show
    void StopDisplay();
    void SetSpeed(float m) { speedMultiplier = std::max(0.1f, m); }

    void OnDestroyed() override { StopDisplay(); }

private:
    Routine Replay(std::shared_ptr<const SpellBattleTrack> track);
    Routine DrawStroke(Ref<LineRenderer> line, const SpellStrokeLine& stroke);
    void DestroyLines();

    std::vector<Ref<LineRenderer>> _renderers;
    RoutineHandle _routine;
};

}  // namespace quenrel
