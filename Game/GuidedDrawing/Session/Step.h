// One step of a drawing in progress, with its strokes and how well they fit.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Base/Ref.h"
#include "Game/GuidedDrawing/Hints/SplineStepHostBase.h"
#include "Game/GuidedDrawing/Session/LineData.h"

namespace quenrel {

class ISimilarityCalculator;

class Step {
public:
    static constexpr int kSortingOrdersPerStep = 100;

    Step(SplineStepHostBase* host, int stepIndex);

    const Ref<SplineStepHostBase> StepHost;
    const int StepIndex;
    const int BaseSortingOrder;
    const LineDrawnType Type;
    const LineAnimationType AnimationType;
    const Color FirstColor;  // of its brush, until the player chooses another

    std::vector<LineData> Lines;         // those that are there, in the order they were drawn
    std::vector<LineData> DeletedLines;  // those taken away, each with its reason; they are saved too

    float Similarity = 0;  // what the player's accuracy is made of; the same as Coverage
    float Coverage = 0;
    float Error = 0;

    IHintReferenceSource* ReferenceSource() const { return StepHost ? StepHost->GetReferenceSource() : nullptr; }
    std::string SortingLayerName() const;
    std::vector<std::shared_ptr<DrawnLine>> GetDrawnLines() const;

    // Without strokes there is nothing to cover and no error.
    float CalculateSimilarity(ISimilarityCalculator* calculator);
    void ResetSimilarity() { Similarity = Coverage = Error = 0; }

    void ShowLines();     // on the step's layer, a later one above an earlier one
    void TakeAwayLast();  // at once, because the player wants it
    void EraseLines();    // as if they had never been
    // Keeps the record and lets the visible stroke fly apart.
    void Dissolve(LineData line, DeletionReason reason);
};

}  // namespace quenrel
