// Picks the scorer for what a step shows, and turns away strokes that have nothing to do with it.
#pragma once

#include "Game/GuidedDrawing/Scoring/LineComparer.h"
#include "Game/GuidedDrawing/Scoring/MeshComparer.h"

namespace quenrel {

class IHapticsService;

class HintSimilarityRouter {
public:
    HintSimilarityRouter(ReferenceCache* refCache, IHapticsService* hapticsService)
        : _meshCalculator(refCache), _hapticsService(hapticsService) {}

    ISimilarityCalculator* GetCalculator(const IHintReferenceSource* source);
    // Whether the stroke may stay. One that may not is felt, too.
    bool ValidateModeration(const DrawnLine& newLine, IHintReferenceSource* source, bool moderationEnabled);

private:
    LineComparer _lineCalculator;
    MeshComparer _meshCalculator;
    IHapticsService* _hapticsService;
};

}  // namespace quenrel
