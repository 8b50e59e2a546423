/*
 * Works on the container of its own node, which GetTargetContainer looks up for each call; without
 * one the error is logged and nothing changes. Both merges add to the splines that are there, and
 * the sources keep theirs.
 */
#include "Game/Tools/Splines/SplineMerger.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

void SplineMerger::MergeSplinesAsSeparate() {
    SplineContainer* target = GetTargetContainer();
    if (!target) return;
    // Inserting a vector's own elements into it would read from memory that its growth may have
    // moved. A target that is its own source ends up with its splines twice.
    std::vector<Spline> merged = target->splines;  // it may be among the sources
    for (const Ref<SplineContainer>& source : sourceContainers) {
        if (source) merged.insert(merged.end(), source->splines.begin(), source->splines.end());
    }
    target->splines = std::move(merged);
    LogInfo("All source splines merged as separate splines into the target container.");
}

void SplineMerger::MergeAllIntoSingleSpline() {
    SplineContainer* target = GetTargetContainer();
    if (!target) return;
    // The knots are gathered in full before the new spline is added, so here too the target may be
    // a source.
    target->splines.emplace_back(GatherKnots(sourceContainers), false);
    LogInfo("All source splines merged into a single spline in the target container.");
}

void SplineMerger::RoundAllKnots() {
    SplineContainer* target = GetTargetContainer();
    if (!target) return;
    // Written as a negation so that NaN is turned away as well.
    if (!(roundStep > 0)) return LogWarning("roundStep must be > 0.");
    // Halves go to the even step in the default rounding mode: with a step of 0.5, 0.25 becomes 0
    // and 0.75 becomes 1.
    const auto round = [this](float v) { return roundStep * std::nearbyint(v / roundStep); };
    ChangeKnots(target->splines, [&](Knot& knot) {
        knot.position = {round(knot.position.x), round(knot.position.y), round(knot.position.z)};
    });
    LogInfo(fmt::format("All knots rounded to nearest {} units.", roundStep));
}

SplineContainer* SplineMerger::GetTargetContainer() const {
    auto* target = GetNode().Get<SplineContainer>();
    if (!target) LogError("[SplineMerger] This object has no SplineContainer.");
    return target;
}

}  // namespace quenrel
