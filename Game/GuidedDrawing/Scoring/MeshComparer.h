// Scores strokes against shapes to colour in.
#pragma once

#include "Game/GuidedDrawing/Scoring/ISimilarityCalculator.h"
#include "Game/GuidedDrawing/Scoring/ReferenceCache.h"
#include "Game/GuidedDrawing/Scoring/StrokeSampler.h"

namespace quenrel {

class MeshComparer : public ISimilarityCalculator {
public:
    explicit MeshComparer(ReferenceCache* refCache) : _refCache(refCache) {}

    SimilarityMetrics Calculate(const std::vector<std::shared_ptr<DrawnLine>>& drawnLines,
                                IHintReferenceSource* referenceSource) override;
    bool IsLineAcceptableByPoints(const DrawnLine& line, IHintReferenceSource* referenceSource, int minPointCount,
                                  float distanceThreshold, float coverageFractionNeeded) override;

private:
    // What a stroke covers depends on no other stroke. So it is worked out once, and a score costs the same however
    // much has been drawn before.
    struct ScoredStroke {
        std::shared_ptr<DrawnLine> line;
        int pointCount;
        int insideCount;
        std::vector<int> samples;  // those that it covers
    };
    void Add(const std::shared_ptr<DrawnLine>& line);
    void RemoveLast();

    ReferenceCache* _refCache;
    StrokeSampler _sampler;
    std::shared_ptr<const TriMeshEntry> _shape;  // what the rest belongs to
    std::vector<ScoredStroke> _scored;
    std::vector<int> _strokesOver;  // each sample
    int _coveredSamples = 0;
    int _points = 0;
    int _pointsInside = 0;
};

}  // namespace quenrel
