/*
 * Holds the list of running tweens, steps it, and fills in the handle through which callers set a
 * tween up. Start puts a new state into the list and returns a handle that shares it. Tweens::Step
 * moves on the states that were there when it began, then takes out those that are over or now
 * belong to a sequence. Setters write straight into the shared state, so they work through any
 * copy of the handle, and an empty handle changes nothing.
 */
#include "Engine/Tween/Tween.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Engine/Scene/World.h"
#include "Engine/Tween/TweenState.h"

namespace quenrel {

using detail::kEndless, detail::kShortestRun, detail::NotNegative, detail::TweenState;

namespace {

// In order of creation. What is over leaves the list at the end of a step, when no callback is on the way any more.
std::vector<std::shared_ptr<TweenState>> gRunning;

template <class Action>
void ForEachRunning(Action action) {
    const size_t count = gRunning.size();  // whoever joins has its turn in the next step
    for (size_t i = 0; i < count; ++i) {
        // Refers to the state, not to its slot in the list: the action may start a tween, and the
        // growing list would move its slots.
        TweenState& tween = *gRunning[i];
        if (!tween.isOver && !tween.isNested) action(tween);
    }
}

void EndOrphans() {
    ForEachRunning([](TweenState& tween) {
        if (tween.IsOrphan()) tween.End(true);
    });
}

Tween Start(TweenState&& tween) {
    auto state = std::make_shared<TweenState>(std::move(tween));
    gRunning.push_back(state);
    World::BeforeFreeing = &EndOrphans;
    return Tween(std::move(state));
}

}  // namespace

Tween detail::MakeTween(float seconds, ShowShare show, bool comesHome) {
    TweenState tween;
    tween.show = std::move(show);
    tween.comesHome = comesHome;
    // The comparison is also false for NaN, so that becomes the shortest run, just as 0 and
    // negative lengths do.
    tween.runSeconds = seconds > kShortestRun ? seconds : kShortestRun;
    return Start(std::move(tween));
}

Tween MakeSequence() { return Start({}); }

Tween After(float seconds, std::function<void()> action) {
    return MakeSequence().AppendInterval(seconds).AppendCallback(std::move(action));
}

int KillTweens(const Object* target, bool complete) {
    int count = 0;
    // A tween without a target or node holds null there, so searching for null would match it.
    if (!target) return count;
    ForEachRunning([&](TweenState& tween) {
        if (!tween.Concerns(target)) return;
        ++count;
        complete ? tween.Complete() : tween.End(true);
    });
    return count;
}

void Tweens::Step(float delta, float unscaledDelta) {
    ForEachRunning([=](TweenState& tween) {
        if (tween.IsOrphan() || tween.IsHidden()) {
            tween.End(true);
        } else {
            tween.Step(tween.isUnscaled ? unscaledDelta : delta);
        }
    });
    std::vector<std::shared_ptr<TweenState>> done;
    for (auto& tween : gRunning) {
        // Moving the pointer out leaves a null for the erase below. A nested tween only leaves the
        // list; its sequence still holds and moves it.
        if (tween->isOver || tween->isNested) done.push_back(std::move(tween));
    }
    if (done.empty()) return;
    std::erase(gRunning, nullptr);
    for (const auto& tween : done) {
        // Comes after the list is whole again, since destroying callbacks can destroy whatever
        // they hold.
        if (tween->isOver) tween->Forget();
    }
}

bool Tweens::IsIdle() { return gRunning.empty(); }

void Tweens::Reset() {
    const auto dropped = std::exchange(gRunning, {});
    for (const auto& tween : dropped) tween->Forget();
}

// --- the handle ------------------------------------------------------------------------------------------------------

Tween& Tween::Ease(Easing easing, float overshoot) {
    if (!_state) return *this;
    _state->easing = easing;
    _state->overshoot = overshoot;
    return *this;
}

Tween& Tween::Delay(float seconds) {
    if (_state) _state->delay = NotNegative(seconds);
    return *this;
}

Tween& Tween::Loops(int count, LoopMode mode) {
    if (!_state) return *this;
    _state->loops = count < 0 ? kEndless : std::max(1, count);
    _state->loopMode = mode;
    return *this;
}

Tween& Tween::Unscaled() {
    if (_state) _state->isUnscaled = true;
    return *this;
}

Tween& Tween::BoundTo(const Node& node, bool endsWhenHidden) {
    if (!_state) return *this;
    _state->isBound = true;
    _state->node = node;
    _state->endsWhenHidden = endsWhenHidden;
    // A node that is hidden and shown again between two steps looks active in the next one; only
    // this count gives it away.
    _state->timesHidden = node.TimesHidden();
    return *this;
}

Tween& Tween::Target(const Object* target) {
    if (!_state) return *this;
    // Tells a tween that never had a target from one whose target was destroyed, as `target` is
    // null for both.
    _state->hasTarget = target != nullptr;
    _state->target = target;
    return *this;
}

Tween& Tween::OnStart(std::function<void()> action) {
    if (_state) _state->onStart = std::move(action);
    return *this;
}

Tween& Tween::OnComplete(std::function<void()> action) {
    if (_state) _state->onComplete = std::move(action);
    return *this;
}

Tween& Tween::OnEnd(std::function<void()> action) {
    if (_state) _state->onEnd = std::move(action);
    return *this;
}

bool Tween::IsRunning() const { return _state && !_state->isOver && !_state->IsOrphan() && !_state->IsHidden(); }

void Tween::Complete() {
    if (_state) _state->Complete();
}

void Tween::Kill() {
    // End doesn't look at isOver itself, so without this test a second Kill would run OnEnd again.
    if (_state && !_state->isOver) _state->End(true);
}

// runSeconds is the latest end of all items: after 1 s at 0 and a join that ends at 1.5, the next
// one is appended at 1.5.
Tween& Tween::Append(Tween tween) { return Insert(_state ? _state->runSeconds : 0, std::move(tween)); }

Tween& Tween::Join(Tween tween) { return Insert(_state ? _state->lastStart : 0, std::move(tween)); }

Tween& Tween::Insert(double time, Tween tween) {
    if (!_state || !tween._state || tween._state == _state) return *this;
    // Read before the call, whose arguments have no fixed order and may empty the pointer first.
    // The length is settled here: a delay or loop set on the tween later doesn't shift what
    // follows it.
    const double length = tween._state->Length();
    _state->Add(NotNegative(time), length, std::move(tween._state), nullptr);
    return *this;
}

Tween& Tween::AppendInterval(float seconds) {
    if (_state) _state->Add(_state->runSeconds, NotNegative(seconds), nullptr, nullptr);
    return *this;
}

Tween& Tween::AppendCallback(std::function<void()> action) {
    if (_state) _state->Add(_state->runSeconds, 0, nullptr, std::move(action));
    return *this;
}

}  // namespace quenrel
