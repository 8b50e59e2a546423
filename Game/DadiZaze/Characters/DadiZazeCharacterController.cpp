/*
 * Ties a character's clips to what they cause in the battle. Cast plays the swing and, after a
 * delay, takes a projectile from the pool and sends it off with the caller's onHit. DieAnim and
 * DanceAnim clear _castable for good, after which new casts and hurts are ignored.
 */
#include "Game/DadiZaze/Characters/DadiZazeCharacterController.h"

#include "Game/DadiZaze/Characters/CharacterAnimator.h"
#include "Game/DadiZaze/Characters/DamagePopup.h"
#include "Game/DadiZaze/Characters/ProjectileController.h"

namespace quenrel {

namespace {

using enum CharacterAnimator::Clip;
constexpr Vec3 kOverTheHat{0, 1.8f, 0};

}  // namespace

void DadiZazeCharacterController::OnCreated() {
    if (_projectilePrefab) _projectilePool = std::make_shared<ProjectilePool>(_projectilePrefab);
    _anim = GetNode().Get<CharacterAnimator>();
}

void DadiZazeCharacterController::Cast(Vec3 targetWorldPos, std::function<void()> onHit) {
    if (!_castable || !_projectilePool || !_castPoint) return;
    if (_anim) _anim->Play(SmashAttack);
    auto launch = [this, targetWorldPos, onHit = std::move(onHit)] {
        ProjectileController& projectile = _projectilePool->Take();
        // Read at launch and not at the cast, so the paint leaves from wherever the cast point is
        // by then.
        projectile.GetNode().SetLocalPose(_castPoint->Position());
        projectile.Launch(targetWorldPos, onHit);
    };
    // Bound to the node, so a caster that is destroyed takes its waiting casts along and the
    // captured this is not used afterwards.
    After(_castDelay, std::move(launch)).Unscaled().BoundTo(GetNode());
}

void DadiZazeCharacterController::HurtAnim() {
    if (_castable && _anim) _anim->Play(Hurt);
}

void DadiZazeCharacterController::DieAnim() {
    _castable = false;
    if (_anim) _anim->Play(Die);
}

void DadiZazeCharacterController::DanceAnim() {
    _castable = false;
    if (_anim) _anim->Play(Jump);
}

void DadiZazeCharacterController::ShowDamage(int amount, bool rotate) {
    if (!_damagePopupPrefab) return;
    Node& popup = _damagePopupPrefab->Instantiate(&GetNode());
    popup.SetLocalPose(kOverTheHat, Quat::FromEuler({0, rotate ? 180.0f : 0, 0}));
    if (auto* number = popup.Get<DamagePopup>()) number->Show(amount);
}

}  // namespace quenrel
