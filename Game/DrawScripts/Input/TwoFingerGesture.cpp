/*
 * Compares two fingers with where they were about a sixtieth of a second earlier and returns how
 * their center, distance and angle changed. Follow measures, Judge decides which mode a movement
 * speaks for, and AskFor lets the mode change only after several such votes in a row. Mode and
 * votes carry over from call to call, even when other fingers take over, until Clear forgets them.
 */
#include "Game/DrawScripts/Input/TwoFingerGesture.h"

#include "Engine/Base/Time.h"

namespace quenrel {

namespace {

using Mode = TwoFingerGestureMode;

constexpr float kPanContinueThresholdPx = 0.2f;
constexpr float kTransformPanThresholdPx = 0.6f;
constexpr float kTransformPinchThresholdPx = 0.12f;
constexpr float kTransformRotateThresholdDeg = 0.6f;
constexpr float kStrongPanThresholdPx = 0.6f;
constexpr float kStrongPinchThresholdPx = 1.75f;
constexpr float kStrongRotateThresholdDeg = 1.2f;
constexpr float kPanToTransformPanMaxPx = 0.9f;  // a faster pan never turns into a transform
constexpr float kPanReturnRotateMaxDeg = 0.45f;
constexpr float kPanReturnPinchMaxPx = 0.45f;
constexpr int kTimesToSwitch = 3;
constexpr double kJudgedASecond = 60;

}  // namespace

TwoFingerGesture::Change TwoFingerGesture::Follow(const Touch& first, const Touch& second) {
    // Ordered by id, so that swapped arguments neither look like a new pair nor turn the angle by
    // 180 degrees.
    const auto& [a, b] = first.id < second.id ? std::tie(first, second) : std::tie(second, first);
    const Fingers now{a.id, b.id, a.position, b.position, Time::UnscaledNow()};
    const bool areNew = now.idA != _judged.idA || now.idB != _judged.idB;
    const double due = (now.time - _judged.time) * kJudgedASecond;
    // At 120 frames a second `due` is 0.5, then 1, so every second frame is judged. Waiting loses
    // nothing: `_judged` stays put, and the next difference covers both frames.
    if (!areNew && due < 0.75) return {};  // frames are never quite even
    const Fingers old = std::exchange(_judged, now);
    if (areNew) return {};

    const Vec2 between = now.b - now.a, oldBetween = old.b - old.a;
    const Change change{.oldCenter = (old.a + old.b) / 2,
                        .center = (now.a + now.b) / 2,
                        .pinch = oldBetween.Length() - between.Length(),
                        .rotate = SignedAngle(oldBetween, between)};
    // A frame of a thirtieth has `due` 2: a center that moved 1 px is judged twice as 0.5 px. The
    // thresholds see the share, the caller gets the whole change.
    const int times = std::max(RoundHalfEven(due), 1);
    const float share = 1 / static_cast<float>(times);
    const Movement movement{.pan = Distance(change.center, change.oldCenter) * share,
                            .pinch = std::abs(change.pinch) * share,
                            .rotate = std::abs(change.rotate) * share};
    for (int i = 0; i < times; ++i) Judge(movement);
    const bool transforms = _mode == Mode::Transform;
    const bool pans = movement.pan >= (transforms ? kTransformPanThresholdPx : kPanContinueThresholdPx);
    // Equal centers mean no pan.
    return {.oldCenter = pans ? change.oldCenter : change.center,
            .center = change.center,
            .pinch = transforms && movement.pinch >= kTransformPinchThresholdPx ? change.pinch : 0,
            .rotate = transforms && movement.rotate >= kTransformRotateThresholdDeg ? change.rotate : 0};
}

// The limits leave a gap: with little pinch, a rotation of 0.8 degrees is too much for a clean pan
// and too little to be strong, so either mode stays. Staying is asked for as well, because that
// wipes the votes for the other mode.
void TwoFingerGesture::Judge(const Movement& m) {
    const bool strong = m.rotate >= kStrongRotateThresholdDeg || m.pinch >= kStrongPinchThresholdPx;
    const bool cleanPan =
        m.pan >= kStrongPanThresholdPx && m.rotate <= kPanReturnRotateMaxDeg && m.pinch <= kPanReturnPinchMaxPx;
    switch (_mode) {
        case Mode::Transform:
            AskFor(cleanPan ? Mode::Pan : Mode::Transform);
            break;
        case Mode::Pan:
            AskFor(strong && m.pan <= kPanToTransformPanMaxPx ? Mode::Transform : Mode::Pan);
            break;
        case Mode::None:
            if (strong && !cleanPan) {
                _mode = Mode::Transform;
            } else if (m.pan >= kStrongPanThresholdPx) {
                _mode = Mode::Pan;
            }
            break;
    }
}

void TwoFingerGesture::AskFor(Mode mode) {
    if (mode == _mode) {
        _candidate = Mode::None;
        _timesAsked = 0;
        return;
    }
    // A different candidate starts again at 1. A single frame of 50 ms casts three votes and can
    // switch by itself.
    _timesAsked = mode == _candidate ? _timesAsked + 1 : 1;
    _candidate = mode;
    if (_timesAsked < kTimesToSwitch) return;
    _mode = mode;
    _candidate = Mode::None;
    _timesAsked = 0;
}

}  // namespace quenrel
