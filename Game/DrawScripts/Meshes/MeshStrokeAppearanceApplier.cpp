#include "Game/DrawScripts/Meshes/MeshStrokeAppearanceApplier.h"

#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Meshes/StampMaterialQualityResolver.h"

namespace quenrel {

namespace {

constexpr float kNeonShine = 5;

}  // namespace

void MeshStrokeAppearanceApplier::Apply(MeshStroke* stroke, const LineRuntimeSettings& settings, int sortingOrder) {
    if (!stroke) return;
    stroke->EnsureMesh();
    MeshRenderer& renderer = *stroke->Renderer();
    // The layers of a layered stamp have materials of their own, which its LineMeshRenderer sets.
    if (!settings.useLayeredStamp) {
        renderer.SetMaterial(StampMaterialQualityResolver::Resolve(settings.lineMaterial, settings.lineType));
    }
    renderer.SetSortingLayer(settings.sortingLayerName);
    renderer.SetSortingOrder(sortingOrder);
    SetColor(renderer, settings.lineColor, LineDrawnTypeUtility::IsNeon(settings.lineType));
    stroke->GetNode().SetLocalRotation({});
    stroke->GetNode().SetLocalScale({1, 1, 1});
}

void MeshStrokeAppearanceApplier::SetColor(Renderer& renderer, Color color, bool neon) {
    PropertyBlock properties = renderer.Properties();
    for (const std::string_view property : {"_BaseColor", "_Color", "_TintColor"}) {
        properties.SetColor(property, kWhite);
    }
    if (neon) {
        properties.SetColor(
            "_EmissionColor",
            Color{GammaToLinear(color.r), GammaToLinear(color.g), GammaToLinear(color.b), color.a} * kNeonShine);
    }
    renderer.SetProperties(std::move(properties));
}

}  // namespace quenrel
