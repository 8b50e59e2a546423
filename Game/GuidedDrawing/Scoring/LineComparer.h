// Scores strokes against lines to trace. Every line counts the same, long or short.
#pragma once

#include "Game/GuidedDrawing/Scoring/ISimilarityCalculator.h"
#include "Game/GuidedDrawing/Scoring/StrokeSampler.h"

namespace quenrel {

class LineComparer : public ISimilarityCalculator {
public:
    SimilarityMetrics Calculate(const std::vector<std::shared_ptr<DrawnLine>>& drawnLines,
                                IHintReferenceSource* referenceSource) override;
    bool IsLineAcceptableByPoints(const DrawnLine& line, IHintReferenceSource* referenceSource, int minPointCount,
                                  float distanceThreshold, float coverageFractionNeeded) override;

private:
    StrokeSampler _sampler;
};

}  // namespace quenrel
