/*
 * Keeps the strokes of a step in two lists and moves them from the visible one to the deleted one
 * with a reason. The scores don't follow by themselves: after a change to Lines the caller has to
 * ask for CalculateSimilarity again or reset them.
 */
#include "Game/GuidedDrawing/Session/Step.h"

#include "Game/DrawScripts/Effects/MeshLineRemovalAnimator.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/Scoring/ISimilarityCalculator.h"

namespace quenrel {

// Without a host the step still works, with default type, animation and colour. Step 2 has the
// base order 200.
Step::Step(SplineStepHostBase* host, int stepIndex)
    : StepHost(host),
      StepIndex(stepIndex),
      BaseSortingOrder(stepIndex * kSortingOrdersPerStep),
      Type(host ? host->settings.LineType() : LineDrawnType::Sketch),
      AnimationType(host ? host->settings.AnimationType() : LineAnimationType::None),
      FirstColor(host ? host->settings.color : Color()) {}

std::string Step::SortingLayerName() const { return StepHost ? StepHost->settings.SortingLayerName() : ""; }

std::vector<std::shared_ptr<DrawnLine>> Step::GetDrawnLines() const {
    std::vector<std::shared_ptr<DrawnLine>> lines;
    for (const LineData& line : Lines) lines.push_back(line.DrawnLine);
    return lines;
}

float Step::CalculateSimilarity(ISimilarityCalculator* calculator) {
    SimilarityMetrics metrics;
    // When source, calculator or strokes are missing, the default metrics replace the scores of an
    // earlier call.
    if (IHintReferenceSource* source = ReferenceSource(); source && calculator && !Lines.empty()) {
        metrics = calculator->Calculate(GetDrawnLines(), source);
    }
    Similarity = Coverage = metrics.Coverage;
    Error = metrics.Error;
    return Similarity;
}

void Step::ShowLines() {
    int order = BaseSortingOrder;
    for (const LineData& line : Lines) {
        if (Node* object = line.DrawnLine->SceneObject()) object->SetActive(true);
        line.DrawnLine->SetSortingLayerName(SortingLayerName());
        // Counting starts one above the base, so three strokes of step 2 get 201, 202 and 203.
        line.DrawnLine->SetSortingOrder(++order);
    }
}

// Lines must not be empty here, since back() needs an element.
void Step::TakeAwayLast() {
    LineData line = std::move(Lines.back());
    Lines.pop_back();
    line.DeletedBy = DeletionReason::Undo;
    line.DrawnLine->Erase();
    DeletedLines.push_back(std::move(line));
}

void Step::EraseLines() {
    for (const LineData& line : Lines) line.DrawnLine->Erase();
    Lines.clear();
}

// The stroke is filed as deleted but not looked for in Lines; the caller has to take it out there
// first, or it would be in both lists.
void Step::Dissolve(LineData line, DeletionReason reason) {
    line.DeletedBy = reason;
    // Frozen while the scene object is still whole, because the cases below erase it, destroy it
    // or hand it to an animator.
    line.DrawnLine->FreezeSnapshot();
    Node* object = line.DrawnLine->SceneObject();
    switch (line.DrawnLine->Source()) {
        case DrawnLine::SourceType::TileGrid:
            line.DrawnLine->Erase();
            break;
        case DrawnLine::SourceType::MeshStroke:
            if (object) object->GetOrAdd<MeshLineRemovalAnimator>();
            break;
        case DrawnLine::SourceType::EngineLine:
            if (line.DrawnLine->AsEngineLine()) {
                object->GetOrAdd<LineRemovalAnimator>();
            } else if (object) {
                object->Destroy();  // nothing is left to fly apart
            }
            break;
    }
    DeletedLines.push_back(std::move(line));
}

}  // namespace quenrel
