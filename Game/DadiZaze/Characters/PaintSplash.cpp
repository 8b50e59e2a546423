#include "Game/DadiZaze/Characters/PaintSplash.h"

#include "Engine/Base/Random.h"
#include "Engine/Tween/Tween.h"

namespace quenrel {

namespace {

constexpr float kFirstDegrees = -25, kFanDegrees = 230;  // in which the drops leave: none straight down
constexpr float kFall = 1.3f;

}  // namespace

void PaintSplash::OnEnabled() {
    if (_blot) _blot->SetLocalScale({});
    for (const Ref<Node>& drop : _drops) drop->SetLocalScale({});
}

void PaintSplash::Play() {
    // The blot is there in the frame of the hit, and soon makes way for the face behind it.
    if (_blot) {
        _blot->SetLocalPose({}, Quat::AboutZ(Random::Range(-25.0f, 25.0f)), {0.7f, 0.7f, 1});
        MakeSequence()
            .Append(ScaleTo(*_blot, 1.1f, _duration * 0.15f))
            .Append(ScaleTo(*_blot, 0, _duration * 0.35f).Ease(Easing::InQuad))
            .BoundTo(GetNode());
    }
    const float apart = kFanDegrees / static_cast<float>(std::max<size_t>(_drops.size(), 1));
    float degrees = kFirstDegrees;
    for (const Ref<Node>& drop : _drops) {
        Throw(*drop, degrees + Random::Range(0.0f, apart));
        degrees += apart;
    }
}

void PaintSplash::Throw(Node& drop, float degrees) const {
    const Vec3 way = Quat::AboutZ(degrees) * Vec3{_reach * Random::Range(0.6f, 1.0f), 0, 0};
    auto fly = [&drop, way, size = Random::Range(0.6f, 1.1f)](float t) {
        const float scale = size * (1 - t * t * t);
        drop.SetLocalPose(way * Ease(Easing::OutCubic, t) - Vec3{0, kFall * t * t, 0}, {}, {scale, scale, 1});
    };
    Animate(_duration, fly, 0, 1).Ease(Easing::Linear).BoundTo(drop);
}

}  // namespace quenrel
