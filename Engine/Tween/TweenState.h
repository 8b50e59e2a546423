// What is behind the handle of a tween.
#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <memory>
#include <vector>

#include "Engine/Tween/Tween.h"

namespace quenrel::detail {

inline constexpr double kEndless = std::numeric_limits<double>::infinity();
// No run is shorter, or a loop of nothing would never let the frame end.
inline constexpr double kShortestRun = 0.001;

inline double NotNegative(double seconds) { return seconds > 0 ? seconds : 0; }

// A tween's time goes from 0 to its length: the delay, then its runs. It can be moved to any moment, forwards or, in a
// sequence that plays backwards, back; a sequence moves what is in it.
struct TweenState {
    struct Item {
        double start, length;
        std::shared_ptr<TweenState> tween;  // or a callback, or neither: a pause
        std::function<void()> callback;
        bool isPassed = false;  // in this run
    };

    ShowShare show;           // none for a sequence
    std::vector<Item> items;  // of a sequence, by their start
    double runSeconds = 0;
    double delay = 0;
    double loops = 1;
    LoopMode loopMode = LoopMode::Restart;
    Easing easing = Easing::Default;
    float overshoot = kBackOvershoot;
    bool isUnscaled = false;
    bool comesHome = false;  // ends where it began, also when it is killed
    std::function<void()> onStart, onComplete, onEnd;

    bool isBound = false, endsWhenHidden = false;
    Ref<const Node> node;
    uint32_t timesHidden = 0;
    bool hasTarget = false;
    Ref<const Object> target;

    double time = 0;
    double run = 0;        // the one that a sequence is in
    double lastStart = 0;  // of the item added last
    bool wentForwards = true;
    bool hasBegun = false, isOver = false;
    bool isNested = false;

    double Length() const { return delay + (runSeconds < kShortestRun ? 0 : runSeconds * loops); }
    bool IsBackwards(double inRun) const { return loopMode == LoopMode::Yoyo && std::fmod(inRun, 2) == 1; }

    void Add(double start, double length, std::shared_ptr<TweenState> tween, std::function<void()> callback);

    void Step(double delta);
    void MoveTo(double to);
    void Show(double at, bool isFirst);
    void PlayTo(double at, bool forwards);
    void PlayRunTo(double at, bool forwards);
    void PlaceAt(bool end);
    void PlaceItemsAt(bool end);
    void Finish();
    void Complete();
    void End(bool isKilled);
    void Forget();
    void Fail();

    bool IsOrphan() const;
    bool IsHidden() const {
        return isBound && endsWhenHidden && node && (!node->IsActive() || node->TimesHidden() != timesHidden);
    }
    bool Concerns(const Object* object) const {
        return target == object || node.Get() == object ||
               std::ranges::any_of(items, [&](const Item& item) { return item.tween && item.tween->Concerns(object); });
    }
};

}  // namespace quenrel::detail
