/*
 * Turns short tables of keys into movement. Play chains a tween for each key of the clip, showing
 * the key's drawn pose while the body goes from the stance before to the key's own. Stand sets the
 * body and remembers the stance, so a new clip takes over in mid-movement without a jolt. Enter
 * starts by itself unless another clip is running. Jump repeats until something else is played;
 * the others run once and stay in their last key.
 */
#include "Game/DadiZaze/Characters/CharacterAnimator.h"

#include <span>

namespace quenrel {

namespace {

using Pose = CharacterAnimator::Pose;
using Stance = CharacterAnimator::Stance;
using enum Easing;

// The pose is taken at once, the stance is reached at the end.
struct Key {
    Pose pose;
    float seconds;
    Easing easing;
    // What a key leaves out keeps its default, so {} is the upright stance: on the ground, no
    // lean, height 1.
    Stance stance;
};

// The jump is drawn in the air: 0.3 below the ground its feet touch it.
constexpr Key kEnter[] = {
    {Pose::Jump, 0, Linear, {.height = 0.3f}},
    {Pose::Jump, 0.16f, OutQuad, {.up = 0.6f, .height = 1.1f}},
    {Pose::Jump, 0.12f, InQuad, {.up = -0.3f}},
    {Pose::Rest, 0.07f, OutQuad, {.height = 0.82f}},
    {Pose::Rest, 0.2f, OutBack, {}},
};

// The paint leaves 0.3 s after the start, as the swing ends.
constexpr Key kSmashAttack[] = {
    {Pose::WindUp, 0.25f, OutCubic, {.forward = -0.25f, .lean = -13, .height = 0.84f}},
    {Pose::Attack, 0.05f, OutQuad, {.forward = 0.25f, .up = 0.25f, .lean = 6, .height = 1.1f}},
    {Pose::Attack, 0.1f, InQuad, {.forward = 0.3f, .lean = 3, .height = 0.93f}},
    {Pose::Attack, 0.2f, InOutSine, {.forward = 0.1f, .lean = -4, .height = 1.02f}},
    {Pose::Rest, 0.18f, OutBack, {}},
};

// Knocked back, and then it shakes with giggles.
constexpr Key kHurt[] = {
    {Pose::Hurt, 0.06f, OutCubic, {.forward = -0.3f, .up = 0.25f, .lean = -7, .height = 1.14f}},
    {Pose::Hurt, 0.11f, InQuad, {.forward = -0.35f, .lean = -2, .height = 0.84f}},
    {Pose::Hurt, 0.09f, OutQuad, {.forward = -0.3f, .up = 0.14f, .lean = 4, .height = 1.06f}},
    {Pose::Hurt, 0.09f, InQuad, {.forward = -0.25f, .lean = -2, .height = 0.91f}},
    {Pose::Hurt, 0.09f, OutQuad, {.forward = -0.2f, .up = 0.1f, .lean = 5, .height = 1.04f}},
    {Pose::Hurt, 0.09f, InQuad, {.forward = -0.15f, .height = 0.93f}},
    {Pose::Hurt, 0.09f, OutQuad, {.forward = -0.1f, .up = 0.06f, .lean = 6, .height = 1.02f}},
    {Pose::Rest, 0.2f, OutBack, {}},
};

// Ends in the Die pose and not in Rest, so the character stays that way once the clip is over.
constexpr Key kDie[] = {
    {Pose::Hurt, 0.2f, OutQuad, {.forward = -0.3f, .up = 0.45f, .lean = -6, .height = 1.15f}},
    {Pose::Hurt, 0.2f, InQuad, {.lean = 8, .height = 0.72f}},
    {Pose::Die, 0.1f, OutQuad, {.height = 0.7f}},
    {Pose::Die, 0.8f, OutElastic, {}},
};

// One round takes 1.18 s. It ends below the ground in the Jump pose, and the next round's crouch
// starts from there.
constexpr Key kJump[] = {
    {Pose::Rest, 0.16f, OutQuad, {.height = 0.78f}},
    {Pose::Jump, 0.26f, OutQuad, {.up = 0.9f, .lean = 6, .height = 1.08f}},
    {Pose::Jump, 0.24f, InQuad, {.up = -0.3f}},
    {Pose::Rest, 0.1f, OutQuad, {.height = 0.8f}},
    {Pose::Jump, 0.22f, OutQuad, {.up = 0.5f, .lean = -7, .height = 1.06f}},
    {Pose::Jump, 0.2f, InQuad, {.up = -0.3f}},
};

// Play indexes this by the value of Clip, so both must keep the same order.
constexpr std::span<const Key> kClips[] = {kEnter, kSmashAttack, kHurt, kDie, kJump};

Stance Between(const Stance& a, const Stance& b, float share) {
    return {Lerp(a.forward, b.forward, share), Lerp(a.up, b.up, share), Lerp(a.lean, b.lean, share),
            Lerp(a.height, b.height, share)};
}

}  // namespace

void CharacterAnimator::OnStarted() {
    if (!_playing.IsRunning()) Play(Clip::Enter);
}

void CharacterAnimator::Play(Clip clip) {
    if (!_body || !_picture) return;
    // Stopped first, or two sequences would set the body against each other.
    _playing.Kill();
    _playing = MakeSequence().BoundTo(GetNode());
    Stance from = _stance;
    for (const Key& key : kClips[static_cast<size_t>(clip)]) {
        // Copies from and key, because from changes with the next turn of the loop.
        auto show = [this, from, key](float share) {
            _picture->ShowPose(static_cast<size_t>(key.pose));
            Stand(Between(from, key.stance, share));
        };
        _playing.Append(Animate(key.seconds, show, 0, 1).Ease(key.easing));
        from = key.stance;
    }
    if (clip == Clip::Jump) _playing.OnComplete([this] { Play(Clip::Jump); });
}

// Needs _body, which Play has checked. The body faces left, so forward is negative x; a height of
// 0.8 makes the width 1 + 0.2 * 0.6 = 1.12.
void CharacterAnimator::Stand(const Stance& stance) {
    _stance = stance;
    _body->SetLocalPose({-stance.forward, stance.up, 0}, Quat::AboutZ(stance.lean),
                        {1 + (1 - stance.height) * 0.6f, stance.height, 1});
}

}  // namespace quenrel
