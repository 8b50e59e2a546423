/*
 * Draws a short firework as a UI mesh, worked out anew from the elapsed time in each frame.
 * OnStarted chooses where the rockets burst, OnUpdate moves the clock on and removes the firework
 * at its end, and Fill turns the clock into tails and bursts. Sparks aren't stored: their places
 * follow from the rocket and the time alone.
 */
#include "Game/SoloDrawing/Result/Firework.h"

#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Scene/Node.h"
#include "Engine/Tween/Easing.h"

namespace quenrel {

namespace {

constexpr float kGravity = 120;  // canvas units that a spark falls
constexpr int kTail = 5;         // dots behind a rising rocket

void AddDot(UiMesh& mesh, Vec2 center, float radius, Color paint) {
    if (radius < 0.5f) return;
    mesh.AddRounded({center.x - radius, center.y - radius, 2 * radius, 2 * radius}, {radius}, paint);
}

}  // namespace

void Firework::OnStarted() {
    const Node* place = GetNode().Parent();
    const Camera* camera = Camera::Main();
    const Rectangle& sky = *Rectangle::Of(GetNode());
    // Rockets rise from where the parent stands in the world, brought into the sky's own measure.
    // Without a parent or camera they start at the area's lower left corner.
    _ground = place && camera ? sky.ScreenToLocal(camera->WorldToScreen(place->Position())) : Area().Min();
    for (int i = 0; i < rockets; ++i) {
        // Left and right in turn, in the upper part of the sky.
        const float side = i % 2 == 0 ? -1.0f : 1.0f;
        // Left bursts fall between 0.08 and 0.32 of the width, right ones between 0.68 and 0.92,
        // so the middle stays free.
        const Vec2 share{0.5f + side * Random::Range(0.18f, 0.42f), Random::Range(0.62f, 0.88f)};
        _flight.push_back({Area().Min() + Area().Size() * share, Random::Value(), static_cast<size_t>(i)});
    }
}

void Firework::OnUpdate() {
    _time += Time::Delta();
    Changed();
    // The last rocket starts latest: 3 rockets, an interval of 0.5 and 1 s each for rise and burst
    // end at 1 + 1 + 1 = 3 s.
    const float end = interval * static_cast<float>(rockets - 1) + riseSeconds + burstSeconds;
    if (_time > end) (GetNode().Parent() ? *GetNode().Parent() : GetNode()).Destroy();
}

void Firework::Fill(UiMesh& mesh, float) {
    if (paints.empty()) return;
    for (size_t i = 0; i < _flight.size(); ++i) {
        const Rocket& rocket = _flight[i];
        const float time = _time - interval * static_cast<float>(i);
        for (int dot = 0; dot < kTail; ++dot) {
            // A dot trails the one before by 6% of the rise. A rocket that hasn't started has a
            // negative share and is skipped.
            const float share = time / riseSeconds - 0.06f * static_cast<float>(dot);
            if (share <= 0 || share >= 1) continue;
            const Vec2 at = Lerp(_ground, rocket.burst, Ease(Easing::OutQuad, share));
            AddDot(mesh, at, sparkRadius * (1 - 0.16f * static_cast<float>(dot)), paints[rocket.paint % paints.size()]);
        }
        if (time > riseSeconds) AddBurst(mesh, rocket, (time - riseSeconds) / burstSeconds);
    }
}

// Two rings of sparks that fly out quickly, then sink and shrink.
void Firework::AddBurst(UiMesh& mesh, const Rocket& rocket, float share) const {
    if (share >= 1) return;
    const float way = reach * Ease(Easing::OutCubic, share), fall = kGravity * share * share;
    // Full size for the first half, then down to nothing: at a share of 0.75 it is half.
    const float size = sparkRadius * (share < 0.5f ? 1 : 2 * (1 - share));
    for (int spark = 0; spark < sparks; ++spark) {
        const bool isInner = spark % 2 == 1;
        // The rocket's turn is a part of the full circle, so bursts don't look alike.
        const float angle = 2 * kPi * (static_cast<float>(spark) / static_cast<float>(sparks) + rocket.turn);
        const Vec2 out{std::cos(angle), std::sin(angle)};
        // The inner ring takes the next paint; with a single paint both rings look the same.
        const Color paint = paints[(rocket.paint + (isInner ? 1 : 0)) % paints.size()];
        AddDot(mesh, rocket.burst + out * way * (isInner ? 0.55f : 1) - Vec2{0, fall}, size * (isInner ? 0.75f : 1),
               paint);
    }
}

}  // namespace quenrel
