/*
 * Turns the authoring component below a session's node into a plan, copying its parts and taking
 * along the pose of its own node, the frame in which the pivots are given.
 */
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlanResolver.h"

#include "Engine/Scene/Node.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationAuthoring.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"

namespace quenrel {

std::optional<FinalDrawingAnimationPlan> FinalDrawingAnimationPlanResolver::Resolve(GuidedDrawingSession* session) {
    const auto* authoring = session ? session->GetNode().GetBelow<FinalDrawingAnimationAuthoring>() : nullptr;
    if (!authoring || authoring->Parts.empty()) return std::nullopt;
    const Node& spaceRoot = authoring->GetNode();
    // The pose is read at this moment, so a plan doesn't follow a drawing that moves afterwards.
    return FinalDrawingAnimationPlan{spaceRoot.ToWorld(), spaceRoot.Rotation(), authoring->Parts};
}

}  // namespace quenrel
