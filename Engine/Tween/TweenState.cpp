/*
 * Moves a tween or a whole sequence to a given moment and brings it to its end. Step and Complete
 * use MoveTo, which waits out the delay and then either shows a share of the way or lets PlayTo go
 * through a sequence run by run, where PlayRunTo calls MoveTo on the nested tweens. This relies on
 * items being sorted by start and on isPassed being cleared for every new run. Completing and
 * killing both lead to End, which ends the nested tweens before it runs OnEnd.
 */
#include "Engine/Tween/TweenState.h"

#include <algorithm>
#include <utility>

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"

namespace quenrel::detail {

namespace {

void Call(const std::function<void()>& callback) {
    if (!callback) return;
    try {
        callback();
    } catch (...) {
        LogException("A tween's callback failed");
    }
}

}  // namespace

void TweenState::Add(double start, double length, std::shared_ptr<TweenState> tween, std::function<void()> callback) {
    if (hasBegun || isOver) return LogWarning("Something was added to a sequence that had already started");
    lastStart = start + (tween ? tween->delay : 0);
    runSeconds = std::max(runSeconds, start + length);
    if (tween) tween->isNested = true;
    // Goes behind items with the same start, so these play in the order in which they were added.
    const auto after = std::upper_bound(items.begin(), items.end(), start,
                                        [](double time, const Item& item) { return time < item.start; });
    items.insert(after, Item{start, length, std::move(tween), std::move(callback)});
}

void TweenState::Step(double delta) {
    const double to = time + delta, length = Length();
    try {
        // Rounding in the added deltas could leave the time a hair before the end and cost another
        // step, so it snaps there.
        MoveTo(to > length - kTimeSlack ? length : to);
    } catch (...) {
        return Fail();
    }
    if (!isOver && time >= length) Finish();
}

void TweenState::MoveTo(double to) {
    const double from = std::exchange(time, to);
    const bool isFirst = !hasBegun;
    if (isFirst) {
        if (to < delay - kTimeSlack) return;
        hasBegun = true;
        Call(onStart);
        if (isOver) return;
    }
    const double at = NotNegative(to - delay);
    show ? Show(at, isFirst) : PlayTo(at, to >= from);
}

void TweenState::Show(double at, bool isFirst) {
    // The end of the last run still belongs to that run: with 2 runs of 0.4 s, 0.8 gives 2, which
    // is held to run 1 and a share of 1.
    const double lastRun = std::min(std::floor(at / runSeconds), loops - 1);
    float share = static_cast<float>(std::min(at / runSeconds - lastRun, 1.0));
    if (IsBackwards(lastRun)) share = 1 - share;
    show(quenrel::Ease(easing, share, overshoot), isFirst);
}

// Plays everything that lies between, however many runs that are.
void TweenState::PlayTo(double at, bool forwards) {
    auto passAllAnew = [this] {
        for (Item& item : items) item.isPassed = false;
    };
    if (std::exchange(wentForwards, forwards) != forwards) passAllAnew();
    const double lastRun = runSeconds < kShortestRun ? 0 : std::min(std::floor(at / runSeconds), loops - 1);
    while (run != lastRun) {
        PlayRunTo(forwards ? runSeconds : 0, forwards);
        if (isOver) return;
        run += forwards ? 1 : -1;
        passAllAnew();
        // A yoyo goes on from where the run ended; a restart first needs its items back where they
        // began.
        if (loopMode == LoopMode::Restart) PlaceItemsAt(!forwards);
    }
    PlayRunTo(std::min(run > 0 ? at - run * runSeconds : at, runSeconds), forwards);
}

void TweenState::PlayRunTo(double at, bool forwards) {
    // Mirrors the moment: 0.1 s into a backwards run of 0.4 s is the place 0.3, and time going on
    // there means walking back through the items.
    if (IsBackwards(run)) {
        at = runSeconds - at;
        forwards = !forwards;
    }
    for (size_t i = 0; i < items.size() && !isOver; ++i) {
        Item& item = items[forwards ? i : items.size() - 1 - i];
        const double end = item.start + item.length;
        const bool isReached = forwards ? at > item.start - kTimeSlack : at < end + kTimeSlack;
        if (item.isPassed || !isReached) continue;
        if (IsOrphan()) return End(true);  // by something that just ran
        item.isPassed = forwards ? at > end - kTimeSlack : at < item.start + kTimeSlack;
        if (!item.tween) {
            Call(item.callback);
        } else if (!item.tween->isOver) {
            const double itsEnd = forwards ? item.length : 0;
            item.tween->MoveTo(item.isPassed ? itsEnd : std::clamp(at - item.start, 0.0, item.length));
            // MoveTo doesn't finish a nested tween, so its OnComplete is run from here, and only
            // on the way forwards.
            if (item.isPassed && forwards) Call(item.tween->onComplete);
        }
    }
}

// Puts it at one end without playing what lies between, so that the next run finds things as the first one did.
void TweenState::PlaceAt(bool end) {
    time = end ? Length() : 0;
    run = end ? loops - 1 : 0;
    if (!hasBegun) return;
    if (show) {
        Show(NotNegative(time - delay), false);
    } else {
        PlaceItemsAt(end != IsBackwards(run));
    }
}

void TweenState::PlaceItemsAt(bool end) {
    for (size_t i = 0; i < items.size(); ++i) {
        // When two items move the same value, the one placed last wins. On the way to the start
        // that has to be the first item.
        Item& item = items[end ? i : items.size() - 1 - i];
        item.isPassed = false;
        if (item.tween) item.tween->PlaceAt(end);
    }
}

void TweenState::Finish() {
    // Set before OnComplete, so that a Kill or Complete from in there does nothing and OnEnd runs
    // once.
    isOver = true;
    Call(onComplete);
    End(false);
}

void TweenState::Complete() {
    if (isOver) return;
    if (Length() == kEndless || IsOrphan()) return End(true);
    try {
        MoveTo(Length());
    } catch (...) {
        return Fail();
    }
    if (!isOver) Finish();
}

void TweenState::End(bool isKilled) {
    isOver = true;
    for (const Item& item : items) {
        // A tween that was already passed reached its end normally, so it isn't treated as killed,
        // but its OnEnd is still due.
        if (item.tween && !item.tween->isOver) item.tween->End(isKilled && !item.isPassed);
    }
    if (isKilled && comesHome && hasBegun && !IsOrphan()) Call([this] { show(1, false); });
    Call(onEnd);
}

// Its callbacks may hold handles to this very tween, which would keep each other alive.
void TweenState::Forget() {
    // The callbacks die with `old` when this returns. By then the state is blank and over, in case
    // their destruction leads back to it.
    const TweenState old = std::exchange(*this, TweenState());
    isOver = true;
    for (const Item& item : old.items) {
        if (item.tween) item.tween->Forget();
    }
}

void TweenState::Fail() {
    LogException(node ? "A tween of node '" + node->Name() + "' failed" : "A tween failed");
    comesHome = false;  // that would fail again
    if (!isOver) End(true);
}

// Something that it moves was destroyed.
bool TweenState::IsOrphan() const {
    return (isBound && !node) || (hasTarget && !target) ||
           std::any_of(items.begin(), items.end(), [](const Item& i) { return i.tween && i.tween->IsOrphan(); });
}

}  // namespace quenrel::detail
