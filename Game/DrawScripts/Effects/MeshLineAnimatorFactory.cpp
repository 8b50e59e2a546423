/*
 * Adds at most one effect component to a stroke's node, chosen by the animation type, together
 * with a MovingInk; strokes without a LineMeshRenderer are left alone.
 */
#include "Game/DrawScripts/Effects/MeshLineAnimatorFactory.h"

#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Effects/LightningForkMesh.h"
#include "Game/DrawScripts/Effects/MeshFlickerAnimator.h"
#include "Game/DrawScripts/Effects/MeshPulseWidthTravelAnimator.h"
#include "Game/DrawScripts/Effects/MeshWaveAnimator.h"
#include "Game/DrawScripts/Effects/MeshWobbleAnimator.h"
#include "Game/DrawScripts/Effects/MovingInk.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"

namespace quenrel {

void MeshLineAnimatorFactory::Attach(MeshStroke* stroke, const LineRuntimeSettings& settings) {
    if (!stroke || !stroke->GetNode().Get<LineMeshRenderer>()) return;
    using enum LineAnimationType;
    const LineAnimationType effect = settings.animationType;
    // These two types get no component here, and once MovingInk reports enough, further strokes
    // get none either.
    if (effect == None || effect == TextureFlow || MovingInk::IsEnough()) return;
    Node& node = stroke->GetNode();
    // Added for every type that comes this far, ahead of the effect. Components that exist are
    // kept, so attaching twice doesn't double them.
    node.GetOrAdd<MovingInk>();
    if (effect == PulseWidth) node.GetOrAdd<MeshPulseWidthTravelAnimator>();
    if (effect == WobbleForm) node.GetOrAdd<MeshWobbleAnimator>();
    if (effect == LightningForkLine) node.GetOrAdd<LightningForkMesh>();
    if (effect == Flicker) node.GetOrAdd<MeshFlickerAnimator>();
    if (effect == WaveAnimator) node.GetOrAdd<MeshWaveAnimator>();
}

}  // namespace quenrel
