#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "Engine/Scene/Template.h"
#include "Engine/Tween/Tween.h"
#include "Game/DadiZaze/Characters/PaintSplash.h"

namespace quenrel {

class ProjectilePool;

// Paint in the air.
class ProjectileController : public Component {
public:
    void Init(std::weak_ptr<ProjectilePool> pool) { _pool = std::move(pool); }
    void Launch(Vec3 target, std::function<void()> onHit);  // from where it is
    void Impact();  // splashes, then goes back to its pool; without one it is destroyed

    FIELDS(_flightTime, _heightCurve, _arcHeight, _spin, _spinTurns, _shot, _impact)

private:
    void Release();

    float _flightTime = 0.45f;
    Easing _heightCurve = Easing::InOutSine;
    float _arcHeight = 1.2f;
    bool _spin = true;
    int _spinTurns = 2;
    Ref<Node> _shot;  // what flies; the splash takes its place
    Ref<PaintSplash> _impact;
    Tween _seq, _releaseTween;
    std::weak_ptr<ProjectilePool> _pool;
};

// Keeps some projectiles that have landed, hidden, for the next casts.
class ProjectilePool : public std::enable_shared_from_this<ProjectilePool> {
public:
    explicit ProjectilePool(TemplateRef prefab) : _prefab(std::move(prefab)) {}
    ProjectileController& Take();
    void Return(ProjectileController& projectile);

private:
    TemplateRef _prefab;
    std::vector<Ref<ProjectileController>> _kept;
};

}  // namespace quenrel
