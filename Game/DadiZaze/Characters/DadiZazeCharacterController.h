// One of the two who battle. Its templates are DadiZaze/Prefabs/Mage and Archer for the player, RivalMage and
// RivalArcher for the other side; they face each other by themselves.
#pragma once

#include <functional>
#include <memory>

#include "Engine/Scene/Template.h"

namespace quenrel {

class CharacterAnimator;
class ProjectilePool;

class DadiZazeCharacterController : public Component {
public:
    Node* CastPoint() const { return _castPoint.Get(); }  // the tip of the brush, or the bow

    // Winds up and throws; `onHit` runs when the paint arrives. Once it has died or dances it refuses, but a cast that
    // it has begun still lands.
    void Cast(Vec3 targetWorldPos, std::function<void()> onHit);
    void HurtAnim();
    void DieAnim();
    void DanceAnim();
    // `rotate` is for the player's side, which is turned half round.
    void ShowDamage(int amount, bool rotate);

    FIELDS(_projectilePrefab, _castPoint, _castDelay, _damagePopupPrefab)
    void OnCreated() override;

private:
    TemplateRef _projectilePrefab;
    Ref<Node> _castPoint;
    float _castDelay = 0.3f;
    TemplateRef _damagePopupPrefab;
    Ref<CharacterAnimator> _anim;
    bool _castable = true;
    std::shared_ptr<ProjectilePool> _projectilePool;
};

}  // namespace quenrel
