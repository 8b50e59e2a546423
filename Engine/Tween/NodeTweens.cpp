// The ready-made tweens: numbers, places, sizes, turns, jumps, shakes.
#include <algorithm>
#include <cmath>
#include <vector>

#include "Engine/Base/Random.h"
#include "Engine/Tween/Tween.h"

namespace quenrel {

namespace {

// From what `get` reads at the start to `to`.
template <class T, class Get, class Set>
Tween From(float seconds, Get get, Set set, T to) {
    // The start is read at the first step and not when the tween is made, so changes made in
    // between count.
    return detail::MakeTween(seconds, [get, set, to, from = T()](float share, bool isFirst) mutable {
        if (isFirst) from = get();
        set(detail::Between(from, to, share));
    });
}

// The way from one angle to another that is no longer than half a turn.
float ShortestWay(float degrees) { return degrees - 360 * std::round(degrees / 360); }

// A swing that takes less than three frames can't be seen.
int VisibleSwings(int wanted, float seconds) {
    // With 10 swings wanted in 0.22 seconds, 4.4 is cut to 4. At least one is left, even if none
    // or fewer are wanted; the inner max also keeps the clamp's bounds in order.
    constexpr float kShortestSwing = 0.05f;
    return std::clamp(static_cast<int>(seconds / kShortestSwing), 1, std::max(1, wanted));
}

// Adds offsets to a value that others may change meanwhile.
class Wobble {
public:
    void Begin(Vec3 value) { _home = _last = value; }
    Vec3 Around(Vec3 value, Vec3 offset) {
        // A value other than the one written last was changed by somebody else, and that change
        // moves the home. With home 5 and 7 written, finding 8 makes the home 6, and an offset of
        // 0 then sets 6.
        if (value != _last) _home += value - _last;
        return _last = _home + offset;
    }

private:
    Vec3 _home, _last;
};

// From each of these offsets to the next, around the value that it finds.
Tween SwingThrough(std::vector<Vec3> ends, float seconds, std::function<Vec3()> get, std::function<void(Vec3)> set) {
    // Needs at least two ends, or `ends.size() - 2` would wrap around. Both callers give one per
    // swing and two more.
    auto show = [=, wobble = Wobble()](float share, bool isFirst) mutable {
        const Vec3 value = get();
        if (isFirst) wobble.Begin(value);
        // Clamped because the share becomes an index. With 4 ends there are 3 swings, and a share
        // of 0.5 gives 1.5: halfway through swing 1.
        const float inSwings = Clamp01(share) * static_cast<float>(ends.size() - 1);
        // A share of 1 would begin a swing after the last; it counts as the end of the last one
        // instead.
        const size_t swing = std::min(static_cast<size_t>(inSwings), ends.size() - 2);
        const float along = SmoothStep(inSwings - static_cast<float>(swing));
        set(wobble.Around(value, detail::Between(ends[swing], ends[swing + 1], along)));
    };
    // Linear, since each swing is already smoothed by itself; another easing would also make the
    // swings differ in length.
    return detail::MakeTween(seconds, show, true).Ease(Easing::Linear);
}

}  // namespace

Tween Animate(float seconds, std::function<float()> get, std::function<void(float)> set, float to) {
    return From(seconds, std::move(get), std::move(set), to);
}

// Here the start is fixed by the caller, so nothing is read and the first step is like the others.
Tween Animate(float seconds, std::function<void(float)> set, float from, float to) {
    return detail::MakeTween(
        seconds, [set = std::move(set), from, to](float share, bool) { set(detail::Between(from, to, share)); });
}

Tween MoveTo(Node& node, Vec3 localPosition, float seconds) {
    const Ref<Node> ref = node;
    return From(
               seconds, [ref] { return ref->LocalPosition(); }, [ref](Vec3 p) { ref->SetLocalPosition(p); },
               localPosition)
        .BoundTo(node);
}

// Start and target are both in the world, and the world position is set anew at each step, so a
// parent that moves meanwhile doesn't shift the target.
Tween MoveToWorld(Node& node, Vec3 position, float seconds) {
    const Ref<Node> ref = node;
    return From(
               seconds, [ref] { return ref->Position(); }, [ref](Vec3 p) { ref->SetPosition(p); }, position)
        .BoundTo(node);
}

Tween ScaleTo(Node& node, Vec3 scale, float seconds) {
    const Ref<Node> ref = node;
    return From(
               seconds, [ref] { return ref->LocalScale(); }, [ref](Vec3 s) { ref->SetLocalScale(s); }, scale)
        .BoundTo(node);
}

Tween ScaleTo(Node& node, float scale, float seconds) { return ScaleTo(node, {scale, scale, scale}, seconds); }

// Goes by the three angles, each on its own, and not by the rotation as a whole. Without
// ShortestWay the angles are taken as they are, so a target of 720 degrees can mean whole turns.
Tween RotateTo(Node& node, Vec3 localDegrees, float seconds, Turn turn) {
    const Ref<Node> ref = node;
    auto show = [=, from = Vec3(), way = Vec3()](float share, bool isFirst) mutable {
        if (isFirst) {
            from = ref->LocalRotation().ToEuler();
            way = localDegrees - from;
            // From 350 to 10 degrees is -340, which becomes -340 + 360 = 20.
            if (turn == Turn::ShortestWay) way = {ShortestWay(way.x), ShortestWay(way.y), ShortestWay(way.z)};
        }
        // At the end the target itself is used, free of rounding; from + way may be a whole turn
        // away from it, as 370 is from 10.
        ref->SetLocalRotation(Quat::FromEuler(share == 1 ? localDegrees : from + way * share));
    };
    return detail::MakeTween(seconds, show).BoundTo(node);
}

Tween JumpTo(Node& node, Vec3 position, float height, int jumps, float seconds) {
    const Ref<Node> ref = node;
    auto show = [=, from = Vec3()](float share, bool isFirst) mutable {
        if (isFirst) from = ref->Position();
        const float inJumps = share * static_cast<float>(std::max(1, jumps));
        // A whole number at a share of 1, so the rest is 0, the lift is gone and the node lands
        // exactly on its target.
        const float inThisOne = inJumps - std::floor(inJumps);
        // A parabola that is 0 at both ends of a jump and reaches the full height in its middle: 4
        // * 0.5 * 0.5 = 1.
        const Vec3 lift{0, 4 * height * inThisOne * (1 - inThisOne), 0};
        ref->SetPosition(detail::Between(from, position, share) + lift);
    };
    return detail::MakeTween(seconds, show).BoundTo(node);
}

Tween Shake(float seconds, std::function<Vec3()> get, std::function<void(Vec3)> set, Vec3 strength, int vibrations,
            float randomDegrees) {
    const int swings = VisibleSwings(vibrations, seconds);
    std::vector<Vec3> ends(static_cast<size_t>(swings) + 2);  // the first and the last ones are at home
    float angle = Random::Range(0.0f, 360.0f);
    for (int i = 1; i <= swings; ++i) {
        const float radians = angle * kDegToRad;
        // With 4 swings the strengths are 1, 0.75, 0.5 and 0.25, and the last way leads home.
        const float fading = 1 - static_cast<float>(i - 1) / static_cast<float>(swings);
        // Depth shares the cosine with x, so the two swing in step.
        ends[static_cast<size_t>(i)] =
            strength * Vec3{std::cos(radians), std::sin(radians), std::cos(radians)} * fading;
        // Roughly to the opposite side each time; the random part keeps the swings off a single
        // line.
        angle += 180 + Random::Range(-randomDegrees, randomDegrees);
    }
    return SwingThrough(std::move(ends), seconds, std::move(get), std::move(set));
}

Tween ShakePosition(Node& node, float seconds, Vec3 strength, int vibrations, float randomDegrees) {
    const Ref<Node> ref = node;
    return Shake(
               seconds, [ref] { return ref->LocalPosition(); }, [ref](Vec3 p) { ref->SetLocalPosition(p); }, strength,
               vibrations, randomDegrees)
        .BoundTo(node);
}

Tween PunchScale(Node& node, Vec3 punch, float seconds, int vibrations, float elasticity) {
    const int swings = VisibleSwings(vibrations, seconds);
    std::vector<Vec3> ends(static_cast<size_t>(swings) + 2);
    for (int i = 0; i < swings; ++i) {
        const float fading = 1 - static_cast<float>(i) / static_cast<float>(swings);
        // Every second swing goes beyond home to the other side, as far as the elasticity allows.
        // With 4 swings and 0.5 they are 1, -0.375, 0.5 and -0.125 of the punch; with 0 the scale
        // only returns home in between.
        ends[static_cast<size_t>(i) + 1] = punch * (i % 2 == 0 ? fading : -fading * Clamp01(elasticity));
    }
    const Ref<Node> ref = node;
    return SwingThrough(
               std::move(ends), seconds, [ref] { return ref->LocalScale(); }, [ref](Vec3 s) { ref->SetLocalScale(s); })
        .BoundTo(node);
}

}  // namespace quenrel
