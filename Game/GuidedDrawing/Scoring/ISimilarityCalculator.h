// How well strokes fit what they should follow or fill.
#pragma once

#include <memory>
#include <vector>

namespace quenrel {

class DrawnLine;
class IHintReferenceSource;

struct SimilarityMetrics {
    float Coverage = 0;  // 0..1, how much of the reference the strokes cover
    float Error = 0;     // 0..1, how much of the strokes has nothing to do with it
    bool operator==(const SimilarityMetrics&) const = default;
};

class ISimilarityCalculator {
public:
    virtual ~ISimilarityCalculator() = default;
    virtual SimilarityMetrics Calculate(const std::vector<std::shared_ptr<DrawnLine>>& drawnLines,
                                        IHintReferenceSource* referenceSource) = 0;
    // Whether at least this part of a stroke's points is that near to the reference. Shorter strokes always pass.
    virtual bool IsLineAcceptableByPoints(const DrawnLine& line, IHintReferenceSource* referenceSource,
                                          int minPointCount, float distanceThreshold, float coverageFractionNeeded) = 0;
};

}  // namespace quenrel
