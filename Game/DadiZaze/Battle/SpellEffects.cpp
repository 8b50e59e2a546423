#include "Game/DadiZaze/Battle/SpellEffects.h"

#include "Engine/Graphics/Renderer.h"
#include "Engine/Tween/Tween.h"
#include "Game/DrawScripts/Effects/MeshLineRemovalAnimator.h"
#include "Game/DrawScripts/Effects/StrokeTint.h"

namespace quenrel {

namespace {

constexpr float kFlyTime = 0.3f, kFlashTime = 0.25f;
constexpr Color kMissed{1, 0, 0, 1};
constexpr float kGlow = 5;

const Material* MaterialOf(const Renderer& renderer) {
    return renderer.Materials().empty() ? nullptr : renderer.Materials().front().get();
}

void Tint(Renderer& renderer, Color color) {
    PropertyBlock properties = renderer.Properties();
    properties.SetColor("_BaseColor", color);
    properties.SetColor("_Color", color);
    if (const Material* material = MaterialOf(renderer); material && material->Has("_EmissionColor")) {
        properties.SetColor("_EmissionColor", {GammaToLinear(color.r) * kGlow, GammaToLinear(color.g) * kGlow,
                                               GammaToLinear(color.b) * kGlow, color.a * kGlow});
    }
    renderer.SetProperties(std::move(properties));
}

}  // namespace

void FlyInto(Node& stroke, Vec3 worldPosition) {
    ScaleTo(stroke, 0, kFlyTime).Ease(Easing::InSine);
    MoveToWorld(stroke, worldPosition, kFlyTime).Ease(Easing::InSine).OnComplete([&stroke] { stroke.Destroy(); });
}

void Dissolve(Node& meshStroke) { meshStroke.GetOrAdd<MeshLineRemovalAnimator>(); }

void FlashAndDissolve(Node& meshStroke) {
    const Ref<Renderer> renderer = meshStroke.Get<Renderer>();
    if (!renderer) return Dissolve(meshStroke);
    const Color own = TintOf(*renderer, TintProperty(MaterialOf(*renderer)));
    Animate(
        kFlashTime, [renderer](Color color) { Tint(*renderer, color); }, own, kMissed)
        .BoundTo(meshStroke)
        .OnComplete([&meshStroke] { Dissolve(meshStroke); });
}

}  // namespace quenrel
