/*
 * Flies paint along an arc, reports the hit, shows the splash and then puts the projectile away.
 * Launch starts the sequence that ends in Impact, and Impact waits for the splash before Release
 * gives the node back to its pool. Take hands out a kept projectile, or a new one when none is
 * left, so Launch first undoes what an earlier flight left behind.
 */
#include "Game/DadiZaze/Characters/ProjectileController.h"

#include "Engine/Tween/PathTween.h"

namespace quenrel {

namespace {

constexpr size_t kMostKept = 10;

}  // namespace

void ProjectileController::Launch(Vec3 target, std::function<void()> onHit) {
    Node& node = GetNode();
    _seq.Kill();
    _releaseTween.Kill();
    if (_shot) _shot->SetActive(true);
    node.SetLocalScale({});

    // From x = 0 to x = 8 on the ground, with an arc of 1.2, this is (4, 1.2).
    const Vec3 middle = (node.Position() + target) / 2 + Vec3{0, _arcHeight, 0};
    _seq = MakeSequence()
               .Append(ScaleTo(node, 1, _flightTime / 4).Ease(Easing::OutBack))
               .Join(MoveAlong(node, {middle, target}, _flightTime).Ease(_heightCurve));
    if (_spin) _seq.Join(RotateTo(node, {0, 360 * static_cast<float>(_spinTurns), 0}, _flightTime, Turn::Full));
    // onHit may destroy this projectile, so self is checked after it.
    _seq.BoundTo(node).OnComplete([self = Ref<ProjectileController>(this), onHit = std::move(onHit)] {
        if (onHit) onHit();
        if (self) self->Impact();
    });
}

void ProjectileController::Impact() {
    if (_shot) _shot->SetActive(false);
    if (_impact) _impact->Play();
    _releaseTween.Kill();
    _releaseTween = After(_impact ? _impact->Duration() : 0, [this] { Release(); }).Unscaled().BoundTo(GetNode());
}

void ProjectileController::Release() {
    if (const auto pool = _pool.lock()) {
        pool->Return(*this);
    } else {
        GetNode().Destroy();
    }
}

ProjectileController& ProjectilePool::Take() {
    // Kept projectiles can be destroyed from outside; their empty references must go before back()
    // is used.
    std::erase_if(_kept, [](const auto& projectile) { return !projectile; });
    if (_kept.empty()) {
        ProjectileController& fresh = _prefab->Instantiate().GetOrAdd<ProjectileController>();
        // Weak, so a projectile in the air does not keep the pool alive after its caster.
        fresh.Init(weak_from_this());
        return fresh;
    }
    ProjectileController& kept = *_kept.back();
    _kept.pop_back();
    kept.GetNode().SetActive(true);
    return kept;
}

void ProjectilePool::Return(ProjectileController& projectile) {
    if (_kept.size() >= kMostKept) return projectile.GetNode().Destroy();
    projectile.GetNode().SetActive(false);
    _kept.push_back(&projectile);
}

}  // namespace quenrel
