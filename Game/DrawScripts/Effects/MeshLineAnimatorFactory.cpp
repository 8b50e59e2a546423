#include "Game/DrawScripts/Effects/MeshLineAnimatorFactory.h"

#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Effects/LightningForkMesh.h"
#include "Game/DrawScripts/Effects/MeshFlickerAnimator.h"
#include "Game/DrawScripts/Effects/MeshPulseWidthTravelAnimator.h"
#include "Game/DrawScripts/Effects/MeshWaveAnimator.h"
#include "Game/DrawScripts/Effects/MeshWobbleAnimator.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"

namespace quenrel {

void MeshLineAnimatorFactory::Attach(MeshStroke* stroke, const LineRuntimeSettings& settings) {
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
        case LineAnimationType::None:
        case LineAnimationType::TextureFlow:
            break;
    }
}

}  // namespace quenrel
