#include "Game/DadiZaze/Battle/DadiZazeFigureController.h"

#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Game/DadiZaze/Battle/SimpleLineInput.h"
#include "Game/DadiZaze/Battle/SpellEffects.h"
#include "Game/DadiZaze/Characters/DadiZazeCharacterController.h"
#include "Game/DadiZaze/Rules/DotCoverageEvaluator.h"
#include "Game/DrawScripts/Effects/MeshWobbleAnimator.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"

namespace quenrel {

namespace {
constexpr float kPerfectCoverage = 0.95f;
}

DadiZazeFigureController::DadiZazeFigureController(SimpleLineInput* input, const ISpellEvaluator& evaluator,
                                                   DadiZazeCharacterController* character, float coverageThresh,
                                                   float errorThresh, float minCoverageGain)
    : _evaluator(evaluator),
      _character(character),
      _coverageThresh(Clamp01(coverageThresh)),
      _errorThresh(Clamp01(errorThresh)),
      _minCoverageGain(Clamp01(minCoverageGain)) {
    if (input) input->StrokeCompleted.Subscribe(this, &DadiZazeFigureController::OnStroke);
}

void DadiZazeFigureController::SetCurrentHint(SplineStepHost* hint) {
    _currentHint = hint;
    _lastStrokeEndTime = Time::Now();
    ++_figureId;
}

void DadiZazeFigureController::OnStroke(const SpellStrokeLine& line) {
    const SplineContainer* splines = _currentHint ? _currentHint->GetReferenceSplines() : nullptr;
    if (!splines) return;
    Node* stroke = line.Renderer ? &line.Renderer->GetNode() : nullptr;
    if (line.Points.size() < 2) {  // a tap
        if (stroke) Dissolve(*stroke);
        return;
    }

    SpellStroke figure{.FigureId = _figureId, .lines = {line}};
    const double pause = Time::Now() - std::exchange(_lastStrokeEndTime, Time::Now()) - line.DurationSec;
    figure.lines.front().PauseBeforeMs = static_cast<float>(RoundHalfEven(std::max(0.0, pause) * 1000));

    const float coverage = _evaluator.EvaluateAccuracy(line.Points, splines, EvalSteps);
    if (1 - coverage > _errorThresh) {
        if (stroke) FlashAndDissolve(*stroke);
        FigureFailed.Raise(figure);
    } else if (coverage >= _minCoverageGain && coverage >= _coverageThresh &&
               _evaluator.ShareOnFigure(line.Points, splines, EvalSteps) >= _coverageThresh) {
        figure.IsValid = true;
        figure.Accuracy = AccuracyOf(coverage);
        if (stroke) PullToCharacter(*stroke);
        FigureCompleted.Raise(figure, figure.Accuracy);
    } else if (stroke) {
        Dissolve(*stroke);
    }
}

float DadiZazeFigureController::AccuracyOf(float coverage) const {
    if (_coverageThresh == kPerfectCoverage) return 0;
    return Clamp01((coverage - _coverageThresh) / (kPerfectCoverage - _coverageThresh));
}

void DadiZazeFigureController::PullToCharacter(Node& stroke) const {
    if (!_character || !_character->CastPoint()) return;
    stroke.GetOrAdd<MeshWobbleAnimator>();
    FlyInto(stroke, _character->CastPoint()->Position());
}

}  // namespace quenrel
