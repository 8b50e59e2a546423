/*
 * Picks the component that animates a stroke by the animation type in its settings and puts it on
 * the stroke's own node. It keeps no state, and attaching the same type again finds the component
 * already there.
 */
#include "Game/DrawScripts/MeshLineAnimatorFactory.h"

#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/LightningForkMesh.h"
#include "Game/DrawScripts/LineMeshRenderer.h"
#include "Game/DrawScripts/MeshFlickerAnimator.h"
#include "Game/DrawScripts/MeshPulseWidthTravelAnimator.h"
#include "Game/DrawScripts/MeshStroke.h"
#include "Game/DrawScripts/MeshWaveAnimator.h"
#include "Game/DrawScripts/MeshWobbleAnimator.h"

namespace quenrel {

void MeshLineAnimatorFactory::Attach(MeshStroke* stroke, const LineRuntimeSettings& settings) {
    // The line renderer has to be on the node first: without it nothing is attached.
    if (!stroke || !stroke->GetNode().Get<LineMeshRenderer>()) return;
    Node& node = stroke->GetNode();
    switch (settings.animationType) {
        case LineAnimationType::PulseWidth:
            node.GetOrAdd<MeshPulseWidthTravelAnimator>();
            break;
        case LineAnimationType::WobbleForm:
            node.GetOrAdd<MeshWobbleAnimator>();
            break;
        case LineAnimationType::LightningForkLine:
            node.GetOrAdd<LightningForkMesh>();
            break;
        case LineAnimationType::Flicker:
            node.GetOrAdd<MeshFlickerAnimator>();
            break;
        case LineAnimationType::WaveAnimator:
            node.GetOrAdd<MeshWaveAnimator>();
            break;
        // These types add no component, and one attached for an earlier type stays.
        case LineAnimationType::None:
        case LineAnimationType::TextureFlow:
            break;
    }
}

}  // namespace quenrel
