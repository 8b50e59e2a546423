/*
 * Strings the knots of the listed containers together in list order, tangents included, and closes
 * them into a new spline. Existing children stay, so another run adds another child.
 */
#include "Game/Tools/Splines/SplineMatcher.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

void SplineMatcher::CreateCombinedSpline() {
    if (splineContainers.empty()) return LogError("[SplineMatcher] The list of containers is empty.");
    std::vector<Knot> knots = GatherKnots(splineContainers);
    // Counts knots and not containers, as listed ones may be gone or empty.
    if (knots.size() < 2) return LogError("Недостаточно точек для создания сплайна.");
    Node::Create("CombinedSpline", &GetNode()).Add<SplineContainer>().splines.emplace_back(std::move(knots), true);
    LogInfo("A new closed spline has been created with control points merged.");
}

}  // namespace quenrel
