// Things that change over time.
//
//   Animate(0.28f, [this](float v) { _group->SetAlpha(v); }, 0, 1).Ease(Easing::OutQuad).BoundTo(GetNode());
//   MoveTo(node, {0, 120, 0}, 0.45f).Ease(Easing::OutBack, 1.35f);
//   MakeSequence().Append(ScaleTo(node, 1, 0.5f)).AppendInterval(0.2f).AppendCallback([this] { Close(); });
//
// A tween reads its start value when it first runs, after its delay, so chained steps go on from the real state.
// Without a word it eases out-quad, runs once in game time and starts in the next tween step.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "Engine/Base/Color.h"
#include "Engine/Base/Math.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

// The numbers are stored in drawings' animation plans.
enum class Easing {
    Default = 0,  // out-quad
    Linear = 1,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InElastic, OutElastic, InOutElastic,
    InBack, OutBack, InOutBack,
    InBounce, OutBounce, InOutBounce,
};
inline constexpr float kBackOvershoot = 1.70158f;
// t in 0..1. Overshoot counts for the back easings only.
float Ease(Easing easing, float t, float overshoot = kBackOvershoot);

enum class LoopMode { Restart, Yoyo };  // Yoyo: every second run plays backwards, its easing included

namespace detail {
struct TweenState;
}

// A handle; copies mean the same tween, and using one that has ended is harmless.
class Tween {
public:
    Tween() = default;

    Tween& Ease(Easing easing, float overshoot = kBackOvershoot);
    Tween& Ease(std::function<float(float)> curve);
    Tween& Delay(float seconds);
    Tween& Loops(int count, LoopMode mode = LoopMode::Restart);  // -1: endless; 0 counts as 1
    Tween& Unscaled();                                           // real frame time instead of game time
    Tween& BoundTo(const Node& node, bool endsWhenHidden = true);  // killed, not completed, when the node is gone
    Tween& Target(const Object* target);                           // what KillTweens finds it by; BoundTo sets it too
    Tween& Target(std::string_view label);
    Tween& OnStart(std::function<void()> action);
    Tween& OnUpdate(std::function<void()> action);
    Tween& OnComplete(std::function<void()> action);
    Tween& OnEnd(std::function<void()> action);  // completed or killed
    Tween& Pause();
    Tween& Play();
    Tween& Keep();  // stays usable after its end, to be played again with Restart

    bool IsRunning() const;
    void Restart();
    void Complete();  // jumps to the end value and runs OnComplete; ends an endless one where it stands
    void Kill();      // where it stands, without OnComplete

    // --- sequences only --------------------------------------------------------------------------------------------
    Tween& Append(Tween tween);             // after everything so far
    Tween& Join(Tween tween);               // at the start of the last one added, its delay included
    Tween& Insert(float time, Tween tween);
    Tween& AppendInterval(float seconds);
    Tween& AppendCallback(std::function<void()> action);

private:
    friend struct Tweens;
    friend struct detail::TweenState;
    std::shared_ptr<detail::TweenState> _state;
};

Tween MakeSequence();

// From a value read at the start to `to`, or between two given ones.
Tween Animate(float seconds, std::function<float()> get, std::function<void(float)> set, float to);
Tween Animate(float seconds, std::function<void(float)> set, float from, float to);
Tween After(float seconds, std::function<void()> action);  // a delayed call

// All of these are bound to their node.
Tween MoveTo(Node& node, Vec3 localPosition, float seconds);
Tween MoveToWorld(Node& node, Vec3 position, float seconds);
Tween ScaleTo(Node& node, Vec3 scale, float seconds);
Tween ScaleTo(Node& node, float scale, float seconds);
enum class Turn { ShortestWay, Full };  // Full: as many turns as the angles say
Tween RotateTo(Node& node, Vec3 localDegrees, float seconds, Turn turn = Turn::ShortestWay);
Tween JumpTo(Node& node, Vec3 position, float height, int jumps, float seconds);  // world position
// Around the place where it stands, weaker towards the end, and back there exactly.
Tween ShakePosition(Node& node, float seconds, Vec3 strength, int vibrations = 10, float randomDegrees = 90);
Tween PunchScale(Node& node, Vec3 amount, float seconds, int vibrations = 10, float elasticity = 1);

// All tweens of a target. Completing jumps to their ends first and runs their OnComplete. Returns how many there were.
int KillTweens(const Object* target, bool complete = false);
int KillTweens(std::string_view label, bool complete = false);

struct Tweens {
    static void Step(float delta, float unscaledDelta);  // the frame loop's part
    static bool IsIdle();
    static void Reset();
};

}  // namespace quenrel
