// Things that change over time.
//
//   Animate(0.28f, [this](float v) { _group->alpha = v; }, 0, 1).Ease(Easing::OutQuad).BoundTo(GetNode());
//   MoveTo(node, {0, 120, 0}, 0.45f).Ease(Easing::OutBack, 1.35f);
//   MakeSequence().Append(ScaleTo(node, 1, 0.5f)).AppendInterval(0.2f).AppendCallback([this] { Close(); });
//
// A tween reads its start value when it first runs, after its delay, so chained steps go on from the real state.
// Without a word it eases out-quad, runs once in game time and starts in the next tween step. Its callbacks may start,
// end and destroy anything, itself included. One that fails is logged, and ends its tween when it would fail in every
// frame again.
#pragma once

#include <functional>
#include <memory>
#include <type_traits>

#include "Engine/Base/Color.h"
#include "Engine/Base/Math.h"
#include "Engine/Scene/Node.h"
#include "Engine/Tween/Easing.h"

namespace quenrel {

enum class LoopMode { Restart, Yoyo };  // Yoyo: every second run plays backwards, its easing included

namespace detail {
struct TweenState;
}

// A handle; copies mean the same tween, and using one that has ended is harmless.
class Tween {
public:
    Tween() = default;

    Tween& Ease(Easing easing, float overshoot = kBackOvershoot);  // not for sequences: their tweens ease
    Tween& Delay(float seconds);
    Tween& Loops(int count, LoopMode mode = LoopMode::Restart);  // -1: endless; 0 counts as 1
    Tween& Unscaled();                                           // real frame time instead of game time
    // Killed, not completed, when the node is gone. A tween in a sequence ends the whole sequence when its node is
    // destroyed, and doesn't mind a hidden one.
    Tween& BoundTo(const Node& node, bool endsWhenHidden = true);
    // What KillTweens finds it by, besides the node that it is bound to. It ends with this, too.
    Tween& Target(const Object* target);
    Tween& OnStart(std::function<void()> action);  // after its delay
    Tween& OnComplete(std::function<void()> action);
    Tween& OnEnd(std::function<void()> action);  // completed or killed; for one in a sequence, when that is over

    bool IsRunning() const;  // or waiting for its delay
    void Complete();         // jumps to the end value and runs OnComplete; an endless one is killed
    void Kill();             // where it stands, without OnComplete; shakes go back to where they began

    // --- sequences only --------------------------------------------------------------------------------------------
    // Set the tweens up before you add them, and add them before the sequence starts.
    Tween& Append(Tween tween);  // after everything so far
    Tween& Join(Tween tween);    // at the start of the last one added, its delay included
    Tween& Insert(double time, Tween tween);
    Tween& AppendInterval(float seconds);
    Tween& AppendCallback(std::function<void()> action);

    explicit Tween(std::shared_ptr<detail::TweenState> state) : _state(std::move(state)) {}

private:
    std::shared_ptr<detail::TweenState> _state;
};

// An empty sequence completes in the next tween step.
Tween MakeSequence();
Tween After(float seconds, std::function<void()> action);  // a delayed call

namespace detail {

// Shows the tween at a share of its way, which easings may take beyond 0..1. The first call reads the start value.
using ShowShare = std::function<void(float share, bool isFirst)>;
// One that comes home ends where it began, also when it is killed.
Tween MakeTween(float seconds, ShowShare show, bool comesHome = false);

template <class T>
T Between(const T& from, const T& to, float share) {
    return share == 1 ? to : Lerp(from, to, share);  // ends exactly there
}

}  // namespace detail

// From a value read at the start to `to`, or between two given ones. Numbers, vectors and colours.
template <class T>
    requires(!std::is_arithmetic_v<T>)
Tween Animate(float seconds, std::type_identity_t<std::function<T()>> get,
              std::type_identity_t<std::function<void(T)>> set, T to) {
    return detail::MakeTween(
        seconds, [get = std::move(get), set = std::move(set), from = T(), to](float share, bool isFirst) mutable {
            if (isFirst) from = get();
            set(detail::Between(from, to, share));
        });
}
template <class T>
    requires(!std::is_arithmetic_v<T>)
Tween Animate(float seconds, std::type_identity_t<std::function<void(T)>> set, T from, std::type_identity_t<T> to) {
    return detail::MakeTween(
        seconds, [set = std::move(set), from, to](float share, bool) { set(detail::Between(from, to, share)); });
}
Tween Animate(float seconds, std::function<float()> get, std::function<void(float)> set, float to);
Tween Animate(float seconds, std::function<void(float)> set, float from, float to);

// Swings about the value that it finds, weaker towards the end, and back there exactly; whatever else moves the value
// meanwhile still counts. The directions alternate, up to `randomDegrees` off. Swings too quick to be seen are left
// out.
Tween Shake(float seconds, std::function<Vec3()> get, std::function<void(Vec3)> set, Vec3 strength, int vibrations = 10,
            float randomDegrees = 90);

// --- nodes: all of these are bound to theirs -------------------------------------------------------------------------
Tween MoveTo(Node& node, Vec3 localPosition, float seconds);
Tween MoveToWorld(Node& node, Vec3 position, float seconds);
Tween ScaleTo(Node& node, Vec3 scale, float seconds);
Tween ScaleTo(Node& node, float scale, float seconds);
enum class Turn { ShortestWay, Full };  // Full: as many turns as the angles say
Tween RotateTo(Node& node, Vec3 localDegrees, float seconds, Turn turn = Turn::ShortestWay);
Tween JumpTo(Node& node, Vec3 position, float height, int jumps, float seconds);  // world position
Tween ShakePosition(Node& node, float seconds, Vec3 strength, int vibrations = 10, float randomDegrees = 90);
// Springs out by `punch` and swings back to the scale that it finds, like a shake along one line. The elasticity, 0..1,
// is how far it swings to the other side.
Tween PunchScale(Node& node, Vec3 punch, float seconds, int vibrations = 10, float elasticity = 1);

// All tweens of a target, and the sequences that contain one. Completing jumps to their ends first and runs their
// OnComplete. Returns how many there were.
int KillTweens(const Object* target, bool complete = false);

struct Tweens {
    static void Step(float delta, float unscaledDelta);  // the frame loop's part
    static bool IsIdle();
    static void Reset();
};

}  // namespace quenrel
