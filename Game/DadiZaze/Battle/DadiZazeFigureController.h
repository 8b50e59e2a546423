// Judges every stroke by itself against the figure on the sheet: it completes the figure, misses it, or is neither and
// simply goes.
#pragma once

#include "Engine/Base/Event.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"

namespace quenrel {

class DadiZazeCharacterController;
class ISpellEvaluator;
class Node;
class SimpleLineInput;
class SplineStepHost;

class DadiZazeFigureController : public Object {
public:
    static constexpr int EvalSteps = 20;

    // Completed strokes fly to the character.
    DadiZazeFigureController(SimpleLineInput* input, const ISpellEvaluator& evaluator,
                             DadiZazeCharacterController* character, float coverageThresh, float errorThresh,
                             float minCoverageGain);

    Event<const SpellStroke&, float> FigureCompleted;  // with its accuracy
    Event<const SpellStroke&> FigureFailed;

    void SetCurrentHint(SplineStepHost* hint);  // begins a new figure; without one nothing is judged
    void OnStroke(const SpellStrokeLine& line);

private:
    float AccuracyOf(float coverage) const;
    void PullToCharacter(Node& stroke) const;

    const ISpellEvaluator& _evaluator;
    Ref<DadiZazeCharacterController> _character;
    float _coverageThresh, _errorThresh, _minCoverageGain;

    Ref<SplineStepHost> _currentHint;
    int _figureId = 0;
    double _lastStrokeEndTime = 0;
};

}  // namespace quenrel
