/*
 * Moves the node to the origin and takes the move back in the knots; its rotation and scale stay.
 */
#include "Game/Tools/Splines/SplinePositionResetter.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Node.h"
#include "Game/Tools/Splines/Knots.h"

namespace quenrel {

void SplinePositionResetter::ResetTransformAndKeepSplinePositions() {
    Node& node = GetNode();
    auto* splineContainer = node.Get<SplineContainer>();
    if (!splineContainer) return LogError("[SplinePositionResetter] Add a SplineContainer to this object.");
    // Has to be read before the move, as the old place is lost after it.
    const Mat4 before = node.ToWorld();
    node.SetPosition({});
    // A knot goes out to the world by the old matrix and back in by the inverse of the new one, so
    // its place in the world is the same.
    TransformKnots(splineContainer->splines, node.ToWorld().Inverse() * before);
    LogInfo("Трансформ объекта был смещен в (0, 0, 0), и точки сплайна сохранены в мировых координатах.");
}

}  // namespace quenrel
