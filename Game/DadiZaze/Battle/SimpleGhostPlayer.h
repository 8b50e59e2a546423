// The opponent: draws the figures of a recorded battle again, at their own pace, and casts each that was completed.
// The recorded world is this node's own space, so the figures appear where it sits and as small as it is.
#pragma once

#include <functional>

#include "Engine/Scene/Template.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"

namespace quenrel {

class DadiZazeCharacterController;
class LineRenderer;

class SimpleGhostPlayer : public Component {
public:
    using OnFigure = std::function<void(const SpellStroke&)>;

    // All figures in their order, then random ones until it is stopped. `onFigure` runs when the paint arrives.
    RoutineHandle Play(std::shared_ptr<const SpellBattleTrack> track, DadiZazeCharacterController* caster,
                       DadiZazeCharacterController* target, OnFigure onFigure);
    void Stop();  // takes its lines along

    FIELDS(_thought, _linePrefab, _lineWidth, _lineMaterial, _sortingLayerName)

private:
    Routine Replay(std::shared_ptr<const SpellBattleTrack> track, Ref<DadiZazeCharacterController> caster,
                   Ref<DadiZazeCharacterController> target, OnFigure onFigure);
    LineRenderer& SpawnLine();

    Ref<Node> _thought;  // around the lines, and gone when there are no more to come
    TemplateRef _linePrefab;
    float _lineWidth = 0.1f;
    std::string _lineMaterial = "Materials/Contour";
    std::string _sortingLayerName = "Contour";

    std::vector<Ref<Node>> _spawnedLines;
    RoutineHandle _playRoutine;
};

}  // namespace quenrel
