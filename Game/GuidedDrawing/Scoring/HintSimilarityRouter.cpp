/*
 * Picks the similarity calculator that suits a hint's kind of reference, line or mesh, and uses it
 * to accept or refuse a newly drawn line.
 */
#include "Game/GuidedDrawing/Scoring/HintSimilarityRouter.h"

#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/Hints/IHintReferenceSource.h"
#include "Game/Services/Device/IHapticsService.h"

namespace quenrel {

ISimilarityCalculator* HintSimilarityRouter::GetCalculator(const IHintReferenceSource* source) {
    // A null source counts as Unknown and so gets no calculator.
    switch (source ? source->ReferenceKind() : HintReferenceKind::Unknown) {
        case HintReferenceKind::Line:
            return &_lineCalculator;
        case HintReferenceKind::Mesh:
            return &_meshCalculator;
        default:
            return nullptr;
    }
}

bool HintSimilarityRouter::ValidateModeration(const DrawnLine& newLine, IHintReferenceSource* source,
                                              bool moderationEnabled) {
    ISimilarityCalculator* calculator = GetCalculator(source);
    // Without moderation or a matching calculator, every line is accepted and nothing vibrates.
    if (!moderationEnabled || !calculator) return true;
    // GetCalculator returns the address of a member, so comparing pointers tells which set of
    // limits applies.
    const bool fits = calculator == &_lineCalculator
                          ? calculator->IsLineAcceptableByPoints(newLine, source, 8, 0.16f, 0.2f)
                          : calculator->IsLineAcceptableByPoints(newLine, source, 9, 0.075f, 0.15f);
    if (!fits && _hapticsService) _hapticsService->Vibrate();
    return fits;
}

}  // namespace quenrel
